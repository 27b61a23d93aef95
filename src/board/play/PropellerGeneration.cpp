#include "board/play/PropellerGeneration.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSearches.h"
#include "board/hints/HintManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/LevelEnd.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"

BoardCell* PropellerGeneration::CanGeneratePropeller() const {
  // A replay does not spend the points; it generates the recorded propellers instead, with the same flight, because
  // curtains go on opening meanwhile.
  if (ErrorReport::IsActiveTest || !PropellerSpawnController::CanGeneratePropeller()) return nullptr;
  BoardCells longestLink = HintManager::GetLongestLink(false);
  std::vector<Vec2Int> ignoredLocations;
  return BoardUtils::GetBoardCellForPropellerGeneration(longestLink, ignoredLocations);
}

bool PropellerGeneration::TryGenerate(const Action<>& onGenerated) {
  if (_pendingBoardCell) return true;
  // Replays the propellers that came at the level's start or end, or after its last move.
  if (const std::optional<Vec2Int> recorded = ErrorReport::TakePropellerChange(_board.LinkCount))
    if (BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(*recorded)) {
      GeneratePropellerWithCallback(*cell, onGenerated);
      return true;
    }
  BoardCell* cell = CanGeneratePropeller();
  if (cell) GeneratePropellerWithCallback(*cell, onGenerated);
  return cell != nullptr;
}

void PropellerGeneration::TryGeneratingPropellerOnLevelEnd(const Action<>& onComplete) {
  const auto next = [this, onComplete] {
    if (_board.IsSkipActionTaken) return onComplete();
    TryGeneratingPropellerOnLevelEnd(onComplete);
  };
  if (!TryGenerate({this, next})) onComplete();
}

void PropellerGeneration::GeneratePropellerWithCallback(BoardCell& boardCell, const Action<>& onComplete) {
  const Action<> callback(&boardCell, [onComplete] {
    Signals::Get<RequestUpdateHint>().Dispatch();
    onComplete();
  });
  _pendingBoardCell = boardCell;
  _isAnimationRequestAccepted = false;
  Signals::Get<PlayPropellerGenerationAnimation>().Dispatch(boardCell, callback);
  if (!_isAnimationRequestAccepted) Signals::Get<PropellerGenerationAnimationFinished>().Dispatch(boardCell, callback);
}

void PropellerGeneration::OnPropellerGenerationAnimationFinished(const Ref<BoardCell>& boardCell,
                                                                 const Action<>& onComplete) {
  if (!boardCell) return;  // its level has ended during the flight
  PropellerSpawnController::SpendPropellerPoints(false);
  ErrorReport::AddPropellerChangeInfo(boardCell->Location().x, boardCell->Location().y, _board.LinkCount);
  ConvertToPropeller(*boardCell, onComplete);
}

void PropellerGeneration::ConvertToPropeller(BoardCell& boardCell, const Action<>& onComplete) {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  const auto finish = [this, level, onComplete] {
    _pendingBoardCell = nullptr;
    // If the converted piece was the last one of the missions, the level is won instead of going on or being lost.
    if (!level->IsAllMissionsCompleted() || LevelEnd::HasBegun(_board.BoardState)) onComplete();
    if (level->IsAllMissionsCompleted()) _board.Shift();
  };
  Piece* piece = boardCell.Piece();
  if (!piece) return finish();

  const bool countsForMission = level->IsPieceInNotCompletedMission(piece->GetPieceType());
  piece->PieceTypeIsChangedByPropeller();
  piece->ChangeToSpecialPieceTypeWithAnimation(PieceType::Propeller, {});
  boardCell.PriorityCalculationNeeded();
  Signals::Get<SpecialPieceCreated>().Dispatch(PieceType::Propeller, piece);
  if (!countsForMission) return finish();
  // The missions count the old piece only when it has shrunk away.
  SpecialsUtils::CallLater(SpecialsUtils::Timings().pieceConversionScaleDownDurationForCb, &boardCell, finish);
}

void PropellerGeneration::OnPropellerTutorialContinueClicked(Vec2Int requestedLocation) {
  BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(requestedLocation);
  if (!cell) return _board.Settling.TryGeneratingPropeller(BoardState::UserControl);
  const auto onGenerated = [this] {
    if (_board.BoardState != BoardState::BoosterDistribution) TallymetricEventHelper::CreatePlane();
    _board.Settling.TryGeneratingPropeller(BoardState::UserControl);
  };
  GeneratePropellerWithCallback(*cell, {this, onGenerated});
}

bool PropellerGeneration::CheckGeneratePropellerInErrorReport() {
  if (_pendingBoardCell) return true;
  auto& recorded = ErrorReport::ErrorReportJson.propellerChangeInfos;
  if (recorded.empty() || recorded.front().linkCount != _board.LinkCount ||
      _board.Settling.NumberOfWaitingMissionPieceAtBottom > 0) {
    // The new propeller may have taken the last link away, so the turn begins as in normal play, with a shuffle.
    if (_board.BoardState == BoardState::PropellerGeneration)
      _board.Settling.TryGeneratingPropeller(BoardState::UserControl);
    return false;
  }
  _board.ChangeBoardState(BoardState::PropellerGeneration);
  BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({recorded.front().x, recorded.front().y});
  recorded.erase(recorded.begin());
  if (!cell) return CheckGeneratePropellerInErrorReport();
  GeneratePropellerWithCallback(*cell, {this, [this] { CheckGeneratePropellerInErrorReport(); }});
  return true;
}
