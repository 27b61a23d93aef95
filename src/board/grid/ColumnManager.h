#pragma once
#include <memory>
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/items/Shared.h"

class Level;
class Piece;
struct PieceMeta;

// One column of the board: its cells, those above the board where new pieces wait, and the pieces that fall in it.
class ColumnManager : public Tracked {
 public:
  const std::vector<std::unique_ptr<BoardCell>>& BoardCells() const { return _boardCells; }  // from the bottom up
  int BoardCellCount() const { return _boardCellCount; }                                     // the visible cells
  int ExtraCellCount() const { return _extraCellCount; }  // the cells above the board
  int ColumnIndex() const { return _columnIndex; }
  bool HasOutPointNavigation() const { return _hasOutPointNavigation; }
  BoardCell& GetBoardCell(int row) const { return *_boardCells.at(static_cast<std::size_t>(row)); }

  void CreateBoardCells(int columnIndex, const Level& level);
  void Init();
  void ResetColumnManager();

  // Falling. Shift returns false when there is nowhere to fall to.
  bool Shift(BoardCell& boardCell, int shiftCellCount);
  void CancelShift();
  // In each frame all columns first list their moving pieces, so that a piece that changes columns moves only once.
  void PrepareUpdate();
  void Update();
  void PlaceAndCheckAddNewPieceToTop(Piece& piece, BoardCell& boardCell, bool makeLastPieceControl);
  bool AreBoardCellsStabilized() const;
  void StraightenPieces();  // once the whole board is at rest

  // New pieces. FillFromTop spawns as many missing pieces as fit above the board, and the rest later. Both functions
  // return whether anything was spawned.
  int GetPossibleEmptyBoardCellCount() const;
  int GetLastEmptyBoardCellIndex() const;
  bool SpawnPieceToBoardCell(int row);
  bool FillFromTop();
  // Retries teleports: an exit pulls a piece when it becomes free, but the entrance may have been busy then.
  void CallPiecesToFreeExits();

  int GetLowestActiveBoardCellIndex() const;  // 0 when there is none
  ::BoardCells GetHighestPropellerPriorityBoardCellList() const;
  ::BoardCells GetSpecialPiecesBoardCells() const;

 private:
  int TopRow() const { return _boardCellCount + _extraCellCount - 1; }
  BoardCell* FindLandingCell(const BoardCell& source, Vec2Int size) const;
  void StartFalling(Piece& piece, BoardCell& landing, float delay);
  void SpawnWhatIsOwed();
  void Settle(Piece& piece);
  void Land(Piece& piece);

  int _boardCellCount = 0;
  int _extraCellCount = 0;
  int _columnIndex = 0;
  bool _hasOutPointNavigation = false;
  std::vector<std::unique_ptr<BoardCell>> _boardCells;
  std::vector<Ref<Piece>> _movingPieces;  // in the order in which they began to fall
  std::vector<Ref<Piece>> _duePieces;     // pieces that still have to move in this frame
  Shared<PieceMeta> _nextPiece;           // already chosen, waiting for room
  int _nextPieceHealth = -1;
  bool _isSpawnOwed = false;
};
