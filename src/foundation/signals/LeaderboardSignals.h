/*
 * Declares the messages about ranks, leaderboard panels and the social login as empty types, with
 * their values given as ASignal arguments. Types with equal arguments stay distinct messages. Some
 * of them are declared inside the namespaces of their panels and have to be qualified elsewhere.
 */
#pragma once
#include <string>

#include "foundation/signals/Signals.h"

enum class LeaderboardMode : int;

// Leaderboards, the endless league and the social network.
struct PlayerTeamNewRank : ASignal<LeaderboardMode, int> {};                      // leaderboardMode, rank
// Has the same arguments as PlayerTeamNewRank, so only the type tells the player's own rank from
// the team's.
struct PlayerNewRank : ASignal<LeaderboardMode, int> {};                          // leaderboardMode, rank
struct RequestChangeLeaderboardLoadingPanelVisibleState : ASignal<bool> {};       // isVisible
// The callback takes a bool, so the outcome can be handed back to the sender without a second
// signal.
struct LeaderboardViewTeamInfoRequested : ASignal<std::string, Action<bool>> {};  // teamID, onComplete
struct UpdateFacebookRelatedLeaderboards : ASignal<bool> {};                      // success
struct LeaderboardFriendsFetched : ASignal<> {};
struct RequestWeeklyInfoTutorialPopup : ASignal<> {};
struct RequestLeaderboardPanelUpdate : ASignal<> {};
struct RequestShowEndlessLeagueLeaderboardPopup : ASignal<> {};
struct EndlessLeagueDataFetched : ASignal<> {};
struct EndlessLeagueFinished : ASignal<> {};
struct RequestShowEndlessLeagueUnlockPopup : ASignal<> {};
struct LoggedOutFromFacebook : ASignal<> {};
// success, source, messageTranslationKey
struct RequestFacebookLoginStatusPopup : ASignal<bool, std::string, std::string> {};
namespace Game::Leaderboard::LeaderboardPanel {
struct LeaderboardWeeklyEnded : ASignal<> {};
struct LeaderboardConnectionStatusUpdated : ASignal<bool> {};  // status
struct LeaderboardUsernameRequested : ASignal<> {};
}  // namespace Game::Leaderboard::LeaderboardPanel
namespace UI::Panels::Leaderboard {
// The integer does not show its unit, so sender and receiver must agree on it.
struct UpdateWeeklyLeaderboardTabButtonTimer : ASignal<int> {};  // time
}  // namespace UI::Panels::Leaderboard
