#pragma once
#include <memory>
#include <vector>

#include "board/grid/ColumnManager.h"
#include "engine/base/OrderedMap.h"
#include "foundation/enums/BoardState.h"
#include "foundation/managers/Singleton.h"

class APoolable;

// Plays a level on the board: the one place that everything on the board asks and tells. It stands on the columns.
class BoardManager : public Singleton<BoardManager> {
 public:
  // Set by the template of the game's scene.
  Ref<Object> boardElementContainer;

  std::vector<std::unique_ptr<ColumnManager>> columnManagers;  // from the left
  std::vector<int> TopBoardCellIndexes;                        // by column, the highest row with an active cell or -1
  std::vector<std::vector<int>> BigPieceLocations;
  ::BoardState BoardState = ::BoardState::None;
  std::vector<PieceType> PlacedBoosterColorBlasterTypes;
  bool IsVirtualTutorialLinkPlaying = false;
  bool IsContinueWithExtraMoveUsed = false;
  bool IsSkipActionTaken = false;
  bool AreAllColumnsStabilized = true;

  // Levels.
  void PreCreateLevel() {}
  void CreateLevel(Level& level, bool isRetry);
  void ResetColumnManagers();
  void UpdateBoardCellLevelBasedParams();
  void AssignToParentTransform(APoolable& poolable);
  void ChangeBoardState(::BoardState newBoardState, float actionInvokeDelay = 0);

  // Falling. Shift lets everything fall that can, fills the columns from above, and looks whether all is at rest.
  void Shift();
  void CancelShift();
  void FillExtras();
  void UpdateAllColumns();  // each frame
  void UpdateAllColumnsStabilizedState();
  void CheckForAllColumnsStabilization();
  void CheckAllColumnsStabilizationForBonusLevelEarlyQuit() {}
  void IncreaseNumberOfWaitingMissionPieceAtBottom() { ++_numberOfWaitingMissionPieceAtBottom; }
  void DecreaseNumberOfWaitingMissionPieceAtBottom() { --_numberOfWaitingMissionPieceAtBottom; }

  // Turns: how many actions of each are still under way. The last one to end finishes it.
  Engine::OrderedMap<int, int> TurnIdDict;
  void AddTurnId(int turnId);
  void RemoveTurnId(int turnId);

  // The link that is being drawn; none as yet.
  void CancelLink(bool /*shouldShift*/) {}
  void CalculateLinkableBoardCells(bool /*isCalledFromLinking*/) {}
  bool IsLinkStackEmpty() const { return true; }
  bool IsPieceTypeInLinkStack(PieceType /*pieceType*/) const { return false; }
  bool IsInBoardLinkControllerLinkStack(const Piece& /*piece*/) const { return false; }

  // Teleports, and birds that have come down.
  bool CanTeleportPiece(const Piece& /*piece*/) const { return true; }
  bool IsBoardAtLowestPlace(const BoardCell& boardCell) const;
  BoardCell* FindAndGetAnyNavigationBoardCellSuitableOutPointWithId(int navigationPairId) const;

  void OnCreated() override;
  void OnFrame() override;

 private:
  void RunShift();
  void ShiftRow(int row);
  void ShiftCell(BoardCell& boardCell);
  void RaiseShiftCount(int column, int other);
  void OnBoardCellIsFreeForNavigation(const Ref<BoardCell>& freedBoardCell);

  std::vector<int> _shiftCellCounts;  // by column: how many pieces have begun to fall in this pass
  bool _isShifting = false;
  bool _isShiftOwed = false;
  int _numberOfWaitingMissionPieceAtBottom = 0;
  bool _currentLevelHasNavigationItem = false;

  BOOST_DESCRIBE_CLASS(BoardManager, (Component), (boardElementContainer), (), ())
};
