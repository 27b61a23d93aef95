/*
 * Finds out whether anything on the board still moves and, once nothing does, what comes next.
 * CheckForAllColumnsStabilization recomputes the settled flag and, in the Shifting state, hands
 * over to ChooseNextStep. This ends the level, places delayed boosters or goes on to
 * TryGeneratingPropeller, which enters the final state through GiveControl. A shuffle needed
 * outside UserControl is only noted in IsShuffleRequested, and RunPostponedWork sees to it when
 * the player's turn begins. Calls to BeginEffect and EndEffect must be paired, because an
 * unmatched BeginEffect keeps the board unsettled until Reset.
 */
#include "board/play/BoardSettling.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardAudit.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/BoardShuffleHelper.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "guidance/tutorials/TutorialManager.h"

void BoardSettling::BeginEffect() {
  ++_runningEffectCount;
  _board.AreAllColumnsStabilized = false;
}

void BoardSettling::EndEffect() {
  // The count drops before the shift, so that a check caused by the shift no longer sees this
  // effect.
  --_runningEffectCount;
  _board.Shift();
  // A shift does not check in this state, and if nothing falls no column reports either.
  if (_board.BoardState == BoardState::MissionCompletedPieceConversion) CheckForAllColumnsStabilization();
}

// Columns alone are not enough: a flying propeller, rocket or bomb can still change cells that
// look stable at the moment.
void BoardSettling::UpdateAllColumnsStabilizedState() {
  const auto& columns = _board.columnManagers;
  _board.AreAllColumnsStabilized =
      _runningEffectCount == 0 && !PoolManager::IsAnyPropellerAnimatorActive() && !PoolManager::IsAnyRocketActive() &&
      !ParticleManager::IsAnyBombActive() && !PoolManager::IsAnyPropellerProjectileActive() &&
      !PoolManager::IsAnyPropellerPropellerSpineActive() && NumberOfWaitingMissionPieceAtBottom <= 0 &&
      std::all_of(columns.begin(), columns.end(), [](const auto& column) { return column->AreBoardCellsStabilized(); });
}

void BoardSettling::CheckForAllColumnsStabilization() {
  // Outside gameplay even the settled flag stays as it was.
  if (GameStatus::CurrentGameState != GameState::Gameplay) return;
  UpdateAllColumnsStabilizedState();
  if (!_board.AreAllColumnsStabilized) return;
  BoardAudit::Run();
  for (const auto& column : _board.columnManagers) column->StraightenPieces();
  // Cleared before the signal, so its listeners already find the wait over.
  _board.ShouldWaitStabilizationAfterSpecialPieceAction = false;
  Signals::Get<AllColumnsAreStabilized>().Dispatch();

  // The state is read after the signal, so a change made by a listener decides which branch runs.
  if (_board.BoardState == BoardState::Shifting)
    ChooseNextStep();
  else if (_board.BoardState == BoardState::MissionCompletedPieceConversion)
    _board.End.ConversionHasSettled();
}

// The win is tested before the moves: a player who completes the last mission with the last move
// has 0 moves left and still wins.
void BoardSettling::ChooseNextStep() {
  const LevelManager& levels = *LevelManager::Instance();
  Level& level = *levels.CurrentLevel();
  // A bonus level does not consult the missions; its completed flag is taken as it stands.
  if (!level.IsBonus()) {
    const bool isAllDone = !levels.HasOpenMission();
    if (isAllDone && levels.IsMissionCompleteBlocked()) return;  // an item is still spawning mission targets
    level.SetIsAllMissionsCompleted(isAllDone);
  }
  if (level.IsAllMissionsCompleted()) return _board.End.MissionComplete(BoardUtils::GetAllSpecialPieceCountInBoard());

  const int moves = level.RemainingMoveCount();
  // Even with no moves left the due propellers come first, and OutOfMove is entered only after
  // them.
  if (moves <= 0)
    return TryGeneratingPropeller(BoardSettings::GetTesterMoveActiveStatus() ? BoardState::UserControl
                                                                             : BoardState::OutOfMove);

  _board.Replay.PlaceRecordedBoosters();  // those that were delayed until after the first move
  const bool areBoostersDelayed = _board.Boosters.AreAnyDelayed();
  // With a maxMoveCount of 20 this holds at 19 remaining moves, that is, after the first move.
  if (areBoostersDelayed && moves + 1 == level.maxMoveCount) return _board.Boosters.OnColumnsStabilizedAfterFirstMove();
  // A special piece gives the player something to do, so a board without links is stuck only if it
  // has no special piece either. The stuck case skips the IsActive test and the
  // PropellerGeneration state below.
  const bool isStuck = !AreThereAnyMergableBasicPieces() && BoardUtils::GetAllSpecialPieceCountInBoard() == 0;
  if (isStuck && !areBoostersDelayed) return TryGeneratingPropeller(BoardState::UserControl);
  if (!_board.IsActive) return;

  const bool isMissionPieceWaiting = NumberOfWaitingMissionPieceAtBottom > 0;
  if (ErrorReport::IsActiveTest) {
    if (_board.Propellers.CheckGeneratePropellerInErrorReport()) return;
  } else if (PropellerSpawnController::CanGeneratePropeller() && !isMissionPieceWaiting) {
    _board.ChangeBoardState(BoardState::PropellerGeneration);
    if (TutorialManager::IsRunning()) return;  // the tutorial's button continues from here
  }
  if (!isMissionPieceWaiting) TryGeneratingPropeller(BoardState::UserControl);
}

void BoardSettling::TryGeneratingPropeller(BoardState finalStateAfterGeneration) {
  const auto onGenerated = [this, finalStateAfterGeneration] {
    if (_board.BoardState != BoardState::BoosterDistribution) TallymetricEventHelper::CreatePlane();
    if (_board.BoardState == BoardState::Shifting) {
      // In this state the player may have begun a move meanwhile; the board decides again when that has settled.
      UpdateAllColumnsStabilizedState();
      if (!_board.AreAllColumnsStabilized) return;
    }
    TryGeneratingPropeller(finalStateAfterGeneration);
  };
  // True means that onGenerated will continue. If two propellers come one after the other, this
  // call returns true twice and then false, and only the third round reaches the lines below.
  if (_board.Propellers.TryGenerate(Action<>(this, onGenerated))) return;
  if (!AreThereAnyMergableBasicPieces()) {
    // AllTransitions lets Shuffle follow only UserControl. From another state the request is left
    // for later, and the final state is entered first.
    if (_board.BoardState == BoardState::UserControl) return Shuffle(finalStateAfterGeneration);
    _board.IsShuffleRequested = true;
  }
  GiveControl(finalStateAfterGeneration);
}

void BoardSettling::GiveControl(BoardState finalState) {
  // When the replay continues by itself, the board stays in its current state and no panel delay
  // is sent.
  if (finalState == BoardState::OutOfMove && _board.Replay.ContinueAsRecorded()) return;
  _board.ChangeBoardState(finalState);
  Signals::Get<SetOutOfMovePanelDelay>().Dispatch(0.5f);
}

void BoardSettling::Shuffle(BoardState finalState) {
  // A link that the player has begun would not match the pieces after the shuffle.
  if (!_board.IsLinkStackEmpty()) _board.CancelLink(false);
  _board.ChangeBoardState(BoardState::Shuffle);
  const auto onShuffled = [this, finalState] {
    Signals::Get<RequestUpdateHint>().Dispatch();
    // Must be cleared before GiveControl, because entering UserControl runs RunPostponedWork,
    // which reads the request.
    _board.IsShuffleRequested = false;
    GiveControl(finalState);
  };
  Game::Common::BoardShuffleHelper::ShuffleBoard(false, {}, Action<>(this, onShuffled));
}

// Tests the board again, since it may have gained a link after the request was made. The request
// is dropped in either case.
void BoardSettling::ForceShuffleInUserControl() {
  if (!AreThereAnyMergableBasicPieces()) Shuffle(BoardState::UserControl);
  _board.IsShuffleRequested = false;
}

void BoardSettling::RunPostponedWork() {
  // A booster may have replaced the last piece of the missions, and only settling notices the win.
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  // The exchange comes first in the condition, so the postponed mark is cleared even when a
  // completed level alone would cause the shift.
  if (std::exchange(_board.Gravity.IsShiftPostponed, false) || (level && level->IsAllMissionsCompleted()))
    _board.Shift();  // the need for a shuffle is checked again after settling
  else if (_board.IsShuffleRequested)
    ForceShuffleInUserControl();
}

// Three connected pieces always form a link. A larger group may be star-shaped and have no path that is long enough.
bool BoardSettling::AreThereAnyMergableBasicPieces() const {
  const int length = RemoteConfigs::MinAcceptedBasicPieceLinkCount;
  // With a length of 3, a group of three is enough and no path is searched. With a length of 4, a
  // centre with three arms that do not touch has four cells, but its longest path covers three, so
  // the search has to decide.
  const auto canBegin = [length](BoardCell& cell) {
    const Piece* piece = cell.Piece();
    if (!piece || !piece->IsLinkable()) return false;
    BoardCells group{cell};
    LinkHighlight::FindBasicLinkableBoardCells(cell, group);
    if (static_cast<int>(group.size()) < length) return false;
    return length <= 3 || !BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(cell, length).empty();
  };
  const auto& columns = _board.columnManagers;
  // The index is unsigned, so the test comes before the decrement: 8 columns give 7 down to 0, and
  // no columns give no round.
  for (std::size_t x = columns.size(); x-- > 0;)
    for (int row = 0; row < columns[x]->BoardCellCount(); ++row)
      if (canBegin(columns[x]->GetBoardCell(row))) return true;
  return false;
}
