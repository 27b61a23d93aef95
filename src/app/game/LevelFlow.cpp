/*
 * Carries a level from its start to a win, a loss or an interruption, and changes streaks, lives,
 * rewards and event progress on the way. Start clears a saved flag once the board exists, and a
 * win or an ended level sets it again. If it is still clear at the next start of the game, the
 * level was cut off and is settled as a loss. The order inside each step matters, because the
 * level number, the streaks and the current level are read by some calls and changed by others.
 */
#include "app/game/LevelFlow.h"

#include "analytics/TallymetricEventHelper.h"
#include "app/debug/DebugOptions.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/specials/propeller/PropellerConfiguration.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "events/framework/EventSystemController.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "ui/framework/BasicWindowProperties.h"

namespace {

// Needs a level that was created before. The reference is to the level that the manager holds now,
// so it must be fetched again after CreateLevel.
Level& CurrentLevel() { return *LevelManager::Instance()->CurrentLevel(); }

// Records whether each event is active at the start, so that one that begins or ends during the
// level does not change the flag.
void SetActiveEventsOnLevelCreated() {
  if (const auto& planes = TriplePlaneEventManager::Instance())
    planes->HasLevelStartedWithActiveEvent = planes->GetIsActive();
  if (const auto& blasters = DoubleColorBlasterEventManager::Instance())
    blasters->HasLevelStartedWithActiveEvent = blasters->GetIsActive();
}

// Replaying the same level for debugging adds no event progress, but the save is still requested.
void NotifyEvents(bool isSuccess, const std::string& levelId, int number) {
  if (!DebugOptions::replaySameLevel) PlayerEventProgression::OnLevelFinished(isSuccess, levelId, number);
  SaveManager::SaveClassAtFrameEnd<PlayerEventSaveData>();
}

// Takes one life unless the level began with unlimited lives. What counts is the state at the
// start, so lives that run out during the level still protect it. Saving is left to the callers.
void LoseLife(const DiffInfo& diffInfo) {
  if (!PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth())
    Signals::Get<RequestDecreasePlayerHealth>().Dispatch(1, diffInfo, true);
}

void CheckForPossiblePopups() {
  for (const auto& [screen, properties] :
       EventSystemController::IsAnyEventWillShowUIAfterGameFailPanelAndBeforeMenuShown())
    Signals::Get<RequestShowPopup>().Dispatch(screen, properties);
}

}  // namespace

bool LevelFlow::IsConnectLevel() { return CurrentLevel().IsConnectItems(); }

// An empty id keeps the level that is already created. The finished flag is written only after the
// board is built, so an exception in CreateLevel leaves its old value.
void LevelFlow::Start(const std::string& levelId, bool isRetry) {
  if (!levelId.empty()) LevelManager::Instance()->CreateLevel(levelId);
  SetActiveEventsOnLevelCreated();
  PropellerConfiguration::InitWithConfiguration();
  BoardManager::Instance()->CreateLevel(CurrentLevel(), isRetry);
  // A board that could not be built must not cost a life, and a connect-items level never does.
  GlobalSaveData::_isGameplayFinished = IsConnectLevel();
  // Kept for the next start of the game, which compares it with the player's level to see whether
  // the level was won elsewhere.
  GlobalSaveData::LastStartedLevel = GlobalSaveData::_level;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  // With full lives the saved cooldown start is old, and would give back at once the life that a crash costs.
  Signals::Get<RequestSetHealthLastGained>().Dispatch(TimeManager::GetUtcTime());
  Signals::Get<LevelLoaded>().Dispatch();
}

void LevelFlow::Won() {
  const SaveTransaction transaction;  // an event's rewards are written at once, but never without its progress
  const Level& level = CurrentLevel();
  // Read before IncrementLevel. After a win on level 12 the player is on 13, while the rewards and
  // the events still name 12.
  const int number = GlobalSaveData::_level;
  const DiffInfo diffInfo{DiffReason::level_end, DiffReasonAction::complete_level, level.id, number};
  LevelManager::SetLastWonLevelDifficulty(level.difficulty);
  // Both events are sent while the level number and the streaks are still those of the level just
  // won.
  TallymetricEventHelper::SendKnotwellData(level, ResultStatus::Complete);
  TallymetricEventHelper::SendLevelEvent(ProgressType::Finish);

  Level::ConsecutiveLevelFailBonusMoveCounter = 0;
  GlobalSaveData::IncreaseWinStreakCount();
  GlobalSaveData::_loseStreakCount = 0;
  GlobalSaveData::_isGameplayFinished = true;
  GlobalSaveData::IncrementLevel();

  Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
  Signals::Get<RequestCollectGold>().Dispatch(LevelManager::LastWonLevelGoldGain(), diffInfo, true);
  Signals::Get<RequestStarWidgetUseHistory>().Dispatch();
  Signals::Get<RequestCollectStar>().Dispatch(LevelManager::LastWonLevelStarGain(), diffInfo, true);
  NotifyEvents(true, level.id, number);
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

// Leaves lives and streaks alone, which Lost handles, and does not raise the level number.
void LevelFlow::Over() {
  GlobalSaveData::_isGameplayFinished = true;
  GlobalSaveData::_isPlayingCurrentLevelFirstTime = false;
  NotifyEvents(false, CurrentLevel().id, GlobalSaveData::_level);
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

// The reason is built first, because CreateLevel further down replaces the level whose id it
// names. Quitting is reported as not complete instead of failed, but costs the same.
void LevelFlow::Lost(bool isPlayerQuitted) {
  const DiffInfo diffInfo{DiffReason::level_end, DiffReasonAction::level_fail, CurrentLevel().id,
                          GlobalSaveData::_level};
  TallymetricEventHelper::SendKnotwellData(CurrentLevel(),
                                           isPlayerQuitted ? ResultStatus::NotComplete : ResultStatus::Fail);
  TallymetricEventHelper::SendLevelEvent(ProgressType::Fail);
  // An exception in one of these steps must not skip the others.
  Engine::Guarded([] { Signals::Get<LevelFinished>().Dispatch(false); });
  // Comes after LevelFinished, so its listeners still see the old win streak, and before
  // CreateLevel, whose choice of level depends on the streaks.
  GlobalSaveData::ResetWinStreakCount();
  ++GlobalSaveData::_loseStreakCount;
  // Restarts the wait for the next life from now, before the life is taken.
  if (!PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth())
    Signals::Get<RequestSetHealthLastGained>().Dispatch(TimeManager::GetUtcTime());
  Engine::Guarded([&] { LoseLife(diffInfo); });
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  SaveManager::SaveClassAtFrameEnd<PlayerHealthSaveData>();

  Engine::Guarded([] { LevelManager::Instance()->CreateLevel(); });
  BoardManager::Instance()->ResetColumnManagers();
  Level::MoveGoldPurchaseCount = 0;
  CheckForPossiblePopups();
}

void LevelFlow::TakeActionIfGameIsClosedOrCrashedOnGameplay() {
  // The flag is false only if a level was started and neither won nor ended.
  if (GlobalSaveData::_isGameplayFinished) return;
  // Set before anything else, so that one interruption is not counted again at the next start.
  GlobalSaveData::_isGameplayFinished = true;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  // With unlimited lives at the start, neither a life nor the win streak is lost.
  if (PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth()) return;
  SaveManager::SaveClassAtFrameEnd<PlayerHealthSaveData>();
  LoseLife({DiffReason::game_close, DiffReasonAction::game_close_on_gameplay});
  const int started = GlobalSaveData::LastStartedLevel;         // 0: by an older build
  // If level 12 was started and the player is now on 13, the life is gone but the win streak
  // stays. With 12 and 12, or with 0, the streak is reset too.
  if (started > 0 && GlobalSaveData::_level > started) return;  // another device has won it since
  GlobalSaveData::ResetWinStreakCount();
  Signals::Get<GameIsClosedOrCrashedOnGameplay>().Dispatch();
}
