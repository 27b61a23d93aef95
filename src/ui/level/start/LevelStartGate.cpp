/*
 * Picks what happens before a level starts from a set of plain inputs, and separately tells which
 * levels are hint levels. Decide is a chain in which the first match wins, so moving a check
 * changes the outcome. The checks after the start popup for unfinished normal levels concern the
 * league alone.
 */
#include "ui/level/start/LevelStartGate.h"

#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"

namespace {

bool CannotJoinYet(const EndlessLeagueData& league, int playerLevel) {
  using Status = EndlessLeagueStatus;
  using User = EndlessLeaguePlayerStatus;
  if (league.leagueStatus == Status::waitingForResult) return true;
  // While time remains, the player is not held back here, whatever the user status says.
  if (league.leagueRemainingTime != 0) return false;
  return (playerLevel >= league.leagueMinLevel && league.userStatus == User::levelNotEnough) ||
         (league.leagueStatus == Status::available && league.userStatus == User::notJoined);
}

}  // namespace

LevelStartGate::Outcome LevelStartGate::Decide() const {
  using enum Outcome;
  if (HasFinishedNormalLevels && !HasLeagueAnswered && IsOnline) return WaitForLeagueData;
  if (MustShowLeaderboard) return LeagueLeaderboard;
  if (MustCompleteScenes) return CompleteScenesFirst;
  if (HasJoinedLeague && !HasEnteredLeagueScene) return EnterLeague;
  if (IsLeagueFinishedButOffline) return InternetNeeded;
  if (!HasFinishedNormalLevels) return StartPopup;

  if (!League) return FetchLeague;
  if (!League->minGameVersion.empty()) {
    const auto installed = Engine::ParseVersion(AppVersion), needed = Engine::ParseVersion(League->minGameVersion);
    if (!installed || !needed) return UnreadableVersion;
    // With 100 levels installed, a league from level 101 passes and one from 102 asks for an
    // update.
    if (*installed < *needed || LevelCount + 1 < League->leagueMinLevel) return UpdateNeeded;
  }
  if (IsInLeague) return StartPopup;
  if (CannotJoinYet(*League, PlayerLevel)) return WaitForResults;
  return HasTriedRecovery ? LeagueError : RecoverLeague;
}

bool IsHintLevel(int level) {
  const int rate = RemoteConfigs::HintLoadingScreenImpressionRate;
  // With active level 20 and rate 5, levels 21, 26 and 31 match; rate 0 leaves just 21. The wide
  // type keeps the subtraction from overflowing.
  const long long sinceFirst = static_cast<long long>(level) - RemoteConfigs::HintLoadingScreenActiveLevel - 1;
  if (level >= RemoteConfigs::HintLoadingScreenLevelLimit || rate == -1 || sinceFirst < 0) return false;
  return rate == 0 ? sinceFirst == 0 : sinceFirst % rate == 0;
}
