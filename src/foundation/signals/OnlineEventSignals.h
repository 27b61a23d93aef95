/*
 * Gives every message about the win streak, the races and the team events a type of its own, so
 * that the type alone selects the instance that Signals::Get returns. The structs add no members:
 * the template arguments of ASignal fix what a dispatch passes and what a listener must accept.
 * Requests, data updates and timer ticks all travel this way, and Dispatch runs the listeners
 * before it returns. Enums and popup properties are only declared here, so senders and listeners
 * include the full definitions themselves.
 */
#pragma once
#include <memory>

#include "foundation/signals/Signals.h"

class TeamEventInfoPopupProperties;
// The fixed underlying type lets the enums be used as payloads without their enumerators. It must
// stay the same as in the full definition, or the two declarations conflict.
enum class BadgeRaceInfoPopupType : int;
enum class LevelRaceEventUserStatus : int;
enum class LevelRaceInfoPopupType : int;
enum class StreakVoyageEventUserStatus : int;
enum class TeamBattleEventState : int;
enum class TeamProgressiveEventState : int;
enum class WinstreakEventInfoPopupType : int;

// Races and team events. Their timers count whole seconds.
struct RequestShowWinstreakEventPopup : ASignal<bool> {};  // shouldOpenLevelStartPopup
// shouldOpenLevelStartPopup, winstreakEventInfoPopupType
struct RequestShowWinstreakEventInfoPopup : ASignal<bool, WinstreakEventInfoPopupType> {};
struct RequestShowWinstreakEventTutorialPopup : ASignal<bool> {};  // shouldOpenEventPopup
// Without a payload, this can also be reached by name through AddListenerToHash, as
// "WinstreakEventDataUpdated", once its instance exists.
struct WinstreakEventDataUpdated : ASignal<> {};
struct WinstreakJoinRequested : ASignal<> {};
struct WinstreakUserScoreChanged : ASignal<> {};
// oldStatus, newStatus
struct WinstreakUserStateChanged : ASignal<StreakVoyageEventUserStatus, StreakVoyageEventUserStatus> {};
struct WinstreakEventTimer : ASignal<int> {};                            // seconds
struct RequestWinstreakEventFloatingButtonRankUpdate : ASignal<int> {};  // rank
struct RequestShowLevelRaceEventPopup : ASignal<bool> {};                // shouldOpenLevelStartPopup
// shouldOpenLevelStartPopup, levelRaceInfoPopupType
struct RequestShowLevelRaceEventInfoPopup : ASignal<bool, LevelRaceInfoPopupType> {};
struct RequestShowLevelRaceEventTutorialPopup : ASignal<bool> {};  // shouldOpenEventPopup
struct LevelRaceEventDataUpdated : ASignal<> {};
struct LevelRaceJoinRequested : ASignal<> {};
struct LevelRaceUserScoreChanged : ASignal<> {};
// oldStatus, newStatus
struct LevelRaceUserStateChanged : ASignal<LevelRaceEventUserStatus, LevelRaceEventUserStatus> {};
struct LevelRaceEventTimer : ASignal<int> {};  // seconds
struct RequestShowBadgeRaceEventPopup : ASignal<> {};
struct RequestShowBadgeRaceEventInfoPopup : ASignal<BadgeRaceInfoPopupType> {};
struct BadgeRaceEventDataUpdated : ASignal<> {};
struct RequestFetchBadgeRaceEventLeaderboard : ASignal<> {};
// Dispatch only hands onComplete on and never runs it, so completion depends on a listener calling
// it.
struct RequestShowBadgeRaceButtonMultiplierAnim : ASignal<bool, int, Action<>> {};  // isSuccess, id, onComplete
struct RequestSendTeamBattleEventFirstClick : ASignal<> {};
struct TeamBattleEventStateUpdated : ASignal<TeamBattleEventState> {};  // newState
struct TeamBattleEventTimer : ASignal<int> {};                          // seconds
struct RequestShowTeamBattleInfoPopup : ASignal<std::shared_ptr<TeamEventInfoPopupProperties>> {};
struct RequestShowTeamBattlePopup : ASignal<> {};
struct TeamProgressiveEventStateUpdated : ASignal<TeamProgressiveEventState> {};  // newState
struct TeamProgressiveEventTimer : ASignal<int> {};                               // seconds
struct RequestShowTeamProgressiveEventPopup : ASignal<> {};
struct RequestShowTeamProgressiveEventInfoPopup : ASignal<std::shared_ptr<TeamEventInfoPopupProperties>> {};
