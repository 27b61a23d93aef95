#include "board/play/BoardManager.h"

#include "app/game/GameManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/Level.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/signals/BoardSignals.h"

ENGINE_COMPONENT(BoardManager);

void BoardManager::OnCreated() {
  Singleton::OnCreated();
  if (!IsInstance()) return;
  Signals::Get<ColumnStabilized>().AddListener(this, &BoardManager::CheckForAllColumnsStabilization);
  Signals::Get<BoardCellIsFreeForNavigation>().AddListener(this, &BoardManager::OnBoardCellIsFreeForNavigation);
}

void BoardManager::OnFrame() {
  if (GameManager::CurrentGameState == GameState::Gameplay) UpdateAllColumns();
}

void BoardManager::CreateLevel(Level& level, bool) {
  ChangeBoardState(::BoardState::NotInBoardPlay);
  _numberOfWaitingMissionPieceAtBottom = 0;
  TurnIdDict.clear();
  PlacedBoosterColorBlasterTypes.clear();
  IsContinueWithExtraMoveUsed = IsSkipActionTaken = false;
  AreAllColumnsStabilized = true;

  TopBoardCellIndexes.assign(static_cast<std::size_t>(level.boardSize.x), -1);
  for (const auto& cell : level.boardCellMetas)
    if (int& top = TopBoardCellIndexes[static_cast<std::size_t>(cell->location.x)]; cell->isActive)
      top = std::max(top, cell->location.y);

  ResetColumnManagers();
  for (int x = 0; x < level.boardSize.x; ++x) {
    columnManagers.push_back(std::make_unique<ColumnManager>());
    columnManagers.back()->CreateBoardCells(x, level);
  }
  _shiftCellCounts.assign(columnManagers.size(), 0);
  for (const auto& column : columnManagers) column->Init();
  _currentLevelHasNavigationItem = std::any_of(columnManagers.begin(), columnManagers.end(),
                                               [](const auto& column) { return column->HasOutPointNavigation(); });

  BoardUtils::OnLevelStart();
  BoardUtils::SetMinAndMaxActiveBoardCellIndexes();
  UpdateBoardCellLevelBasedParams();
  level.UpdateItemsWithMissionTargetList();
  level.SetCustomMissionCounts();
  BigPieceLocations = BoardUtils::GetBigPiecesOnBoard();
  level.AddListeners();
  ChangeBoardState(::BoardState::UserControl);
}

void BoardManager::ResetColumnManagers() {
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  for (const auto& column : columnManagers) column->ResetColumnManager();
  columnManagers.clear();
}

void BoardManager::UpdateBoardCellLevelBasedParams() {
  for (const auto& column : columnManagers)
    for (const auto& cell : column->BoardCells()) {
      cell->ForcePriorityUpdateForInitialize();
      cell->UpdatePositionOnUILayer();
    }
}

void BoardManager::AssignToParentTransform(APoolable& poolable) {
  if (boardElementContainer) poolable.GetObject().SetParent(boardElementContainer.Get());
}

void BoardManager::ChangeBoardState(::BoardState newBoardState, float) {
  const ::BoardState old = std::exchange(BoardState, newBoardState);
  if (old != newBoardState) Signals::Get<BoardStateChanged>().Dispatch(old, newBoardState);
}

void BoardManager::AddTurnId(int turnId) {
  if (turnId != -1) ++TurnIdDict[turnId];
}

void BoardManager::RemoveTurnId(int turnId) {
  if (turnId == -1) return;
  const auto turn = TurnIdDict.find(turnId);
  if (turn == TurnIdDict.end()) {
    Log::Error("TurnId : {} is already finished !", turnId);
  } else if (--turn->second == 0) {
    Signals::Get<OnTurnFinished>().Dispatch(turnId);
    TurnIdDict.erase(turnId);
  }
}

bool BoardManager::IsBoardAtLowestPlace(const BoardCell& boardCell) const {
  const Vec2Int at = boardCell.Location();
  return at.y == columnManagers[static_cast<std::size_t>(at.x)]->GetLowestActiveBoardCellIndex();
}

BoardCell* BoardManager::FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(int navigationPairId) const {
  for (const auto& column : columnManagers)
    for (int row = 0; row < column->BoardCellCount(); ++row) {
      BoardCell& cell = column->GetBoardCell(row);
      if (cell.IsInitiated && !cell.Cell && cell.GetNavigationPairId() == navigationPairId &&
          cell.IsNavigationOutPoint())
        return &cell;
    }
  return nullptr;
}

void BoardManager::OnBoardCellIsFreeForNavigation(const Ref<BoardCell>& freedBoardCell) {
  if (!_currentLevelHasNavigationItem) return;
  for (const auto& column : columnManagers)
    for (const auto& cell : column->BoardCells())
      if (freedBoardCell && !freedBoardCell->Cell) cell->HandleBoardCellIsFreeForNavigation(*freedBoardCell);
}
