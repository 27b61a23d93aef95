/*
 * Handles level endings that leave the ordinary path. Continuing adds moves, turns free cells into
 * reward boosters one after another and then gives control back. A bonus level left early
 * completes once its columns are stable, and a connect-items level has its own loss and win, the
 * win paying gold at once and announcing itself after the celebration delay. Most of the steps are
 * delayed calls tied to this object, and the board's state shows which phase is running.
 */
#include "board/play/VariantEndings.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/base/Random.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

using Game::EventSystem::ProgressiveEvent::EventRewardType;
using SpecialsUtils::CallLater;

namespace {

// A rocket gets a random direction; a reward without a case of its own becomes a horizontal
// rocket.
PieceType PieceForReward(EventRewardType reward) {
  switch (reward) {
    case EventRewardType::RocketBooster:
      return Engine::Random().Range(0, 2) == 0 ? PieceType::RocketVertical : PieceType::RocketHorizontal;
    case EventRewardType::BombBooster: return PieceType::Bomb;
    case EventRewardType::ColorBlasterBooster: return PieceType::ColorBlasterGreen;
    default: return PieceType::RocketHorizontal;
  }
}

}  // namespace

void VariantEndings::ContinueWithExtraMove(int extraMoveCount, const std::vector<EventRewardType>& eventRewardTypes,
                                           const DiffInfo& diffInfo) {
  _board.IsContinueWithExtraMoveUsed = true;
  TallymetricEventHelper::BuyExtraMove(extraMoveCount);
  ErrorReport::AddContinue(extraMoveCount);
  LevelManager::Instance()->CurrentLevel()->ChangeRemainingMoveCount(extraMoveCount, &diffInfo, true);
  Signals::Get<MoveCountUpdated>().Dispatch(extraMoveCount);
  // Nothing has to be placed, so play resumes in this same call.
  if (eventRewardTypes.empty()) return ResumePlay();

  const BoardCells cells = _board.Boosters.GetShuffledFreeCells();
  // Five rewards and three free cells give a count of 3, and the last two rewards are not placed.
  const std::size_t count = std::min(cells.size(), eventRewardTypes.size());
  if (count == 0) return ResumePlay();
  // This state lasts until the reward marked as last has been placed, so that one must always
  // report back.
  _board.ChangeBoardState(BoardState::BoosterDistribution);
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  for (std::size_t i = 0; i < count; ++i) {
    // Captures copies, because the local list of cells is gone by the time the delayed call runs.
    const auto place = [this, cell = cells[i], type = PieceForReward(eventRewardTypes[i]), isLast = i + 1 == count] {
      PlaceReward(*cell, type, isLast);
    };
    // With an initial delay of 0.5 and a gap of 0.2, the third reward is placed after 0.9 seconds.
    const float delay =
        constants.boosterDistInitialDelay + static_cast<float>(i) * constants.boosterDistDelayBetweenBoosters;
    CallLater(delay, Action<>(this, place));
  }
}

void VariantEndings::PlaceReward(const BoardCell& boardCell, PieceType type, bool isLast) {
  const auto onPlaced = [this, isLast] {
    Signals::Get<RequestUpdateHint>().Dispatch();
    if (!isLast) return;
    CallLater(ConstantsManager::ParticleConstants().boosterDistDelayBetweenBoosters,
              Action<>(this, &VariantEndings::ResumePlay));
  };
  Piece* piece = boardCell.Piece();
  // The cell may have lost its piece during the delay. The reward is skipped but still counts as
  // placed; otherwise a skipped last one would leave the board in BoosterDistribution.
  if (!piece) return onPlaced();
  piece->PieceTypeIsChangedByBoosters(false);
  piece->ChangeToSpecialPieceTypeWithAnimation(type, {.IsFromBooster = true}, Action<>(this, onPlaced));
}

void VariantEndings::ResumePlay() {
  _board.IsActive = true;
  _board.ChangeBoardState(BoardState::UserControl);
}

// Does nothing until a call finds the columns stable, so it has to be called again while pieces
// are still moving. The mission ending additionally needs the Options state and all missions
// completed.
void VariantEndings::CheckAllColumnsStabilizationForBonusLevelEarlyQuit() {
  if (GameStatus::CurrentGameState != GameState::Gameplay) return;
  _board.Settling.UpdateAllColumnsStabilizedState();
  if (!_board.AreAllColumnsStabilized) return;
  _board.ShouldWaitStabilizationAfterSpecialPieceAction = false;
  if (_board.BoardState == BoardState::Options && LevelManager::Instance()->CurrentLevel()->IsAllMissionsCompleted())
    _board.End.MissionComplete(BoardUtils::GetAllSpecialPieceCountInBoard());
}

void VariantEndings::SwitchToOutOfMove() {
  // Written to the field directly, so the change that follows starts from Shifting whatever the
  // state was before.
  _board.BoardState = BoardState::Shifting;
  _board.ChangeBoardState(BoardState::OutOfMove);
}

void VariantEndings::SwitchToSuccess() {
  // Set directly, without going through ChangeBoardState; MissionCompleted follows later, in
  // AnnounceConnectLevelWin.
  _board.BoardState = BoardState::Shifting;
  const float delay = _board.End.BeginCelebration();

  Level& level = *LevelManager::Instance()->CurrentLevel();
  const int gold = ConnectItemsGameModeRemoteSettings::ConnectLevelGoldReward;
  level.SetLevelEndingGoldAmount(gold);
  LevelManager::SetLastWonLevelGoldGain(gold);
  // This ending pays gold and no stars, and the zero overwrites the gain of an earlier win.
  LevelManager::SetLastWonLevelStarGain(0);
  Signals::Get<RequestGoldWidgetUseHistory>().Dispatch();
  Signals::Get<RequestCollectGold>().Dispatch(
      gold, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level, level.id, GlobalSaveData::_level}, true);
  // Only the announcement waits for the delay; the lines below run now, so the finished flag is
  // set before the celebration ends.
  CallLater(delay, Action<>(this, &VariantEndings::AnnounceConnectLevelWin));

  GlobalSaveData::_isGameplayFinished = true;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  LevelManager::SetLastWonLevelDifficulty(level.difficulty);
  Signals::Get<ConnectItemGameModeLevelFinished>().Dispatch();
}

void VariantEndings::AnnounceConnectLevelWin() {
  _board.ChangeBoardState(BoardState::MissionCompleted);
  CallLater(LevelEnd::CelebrationDuration, Action<>(this, [this] {
              Log::Info("IsSkipActionTaken : {}", _board.IsSkipActionTaken);
              // Read when the celebration time is over, not when it starts, so a skip made in
              // between keeps this from changing the state.
              if (!_board.IsSkipActionTaken) _board.ChangeBoardState(BoardState::GameSuccess);
            }));
}

void VariantEndings::OnConnectItemGameModeCrossMarkRequested(Vec3 position, float displayDuration) {
  if (!_board.crossMarkContainer) return;
  _board.crossMarkContainer->GetTransform().SetPosition(position);
  _board.crossMarkContainer->SetActive(true);
  // Counted instead of killed, since a delayed call cannot be killed in the frame in which it is due.
  const auto hide = [this, request = ++_crossMarkRequestCount] {
    // If a second request arrives while the first is running, the count is 2 and the first
    // callback, which holds 1, does nothing. The mark then stays for the second request's full
    // duration.
    if (request == _crossMarkRequestCount) HideCrossMark();
  };
  Game::Common::Utils::DelayedCall(displayDuration, Action<>(this, hide));
}

void VariantEndings::HideCrossMark() {
  if (_board.crossMarkContainer) _board.crossMarkContainer->SetActive(false);
}
