#pragma once
#include <deque>
#include <memory>
#include <vector>

#include "board/grid/BoardCell.h"
#include "foundation/enums/ItemTypes.h"

namespace Game::HintSystem {

// A link and the special piece that its length makes.
struct SpecialTypedLink {
  BoardCells Cells;
  PieceType SpecialPieceType = PieceType::None;
};

// Searches the board for the longest links. A colour group is a set of touching pieces of one colour. A control group,
// where one is given, limits the cells that a link may use. A blob is a link long enough for a colour blaster together
// with the cells that can be reached from its ends.
class HintUtils {
 public:
  // Extends `tempResult` by the cell in every possible way. The longest links go to `bestResult`, the last one found
  // first. The first link that is long enough for a colour blaster fills the blob and stops the search.
  static void FindLongestLinkableBoardCellList(int recursionIterationCounter, int maxAllowedLength,
                                               BoardCell& controlBoardCell, const BoardCells& tempResult,
                                               std::deque<BoardCells>& bestResult,
                                               BoardCells& colorBlasterLinkBoardCells, bool forceRecalculateNeighbours,
                                               bool& shouldStopIteration, const BoardCells* existenceCheckList);

  // For each colour group, the links that make its best special piece. Empties the candidates.
  static std::vector<SpecialTypedLink> FindUniqueLongestLinkablesList(BoardCells& candidateBoardCells,
                                                                      bool forceRecalculateNeighbours,
                                                                      const BoardCells* controlGroup);

  // One link for each colour group, the best first. Empties the candidates.
  static std::vector<BoardCells> GetHinkLinkListBoardCellsUsingCandidateBoardCells(
      int maxLinkCount, int minLinkLength, BoardCells& candidateBoardCells, bool checkExistenceCountInCandidates);

  // RocketHorizontal stands for any rocket and ColorBlasterRed for any colour blaster.
  static PieceType GetSpecialPieceTypeForLength(int count);
  static int GetShortestSpecialLinkLength();  // the largest int when links make nothing

  static int GetOccurrenceCountInOtherList(const BoardCells& firstList, const BoardCells* otherList);
  static bool DoesBoardCellHasTwoNeighbourInList(const BoardCell& controlBoardCell, const BoardCells& boardCells);

  // A pooled empty list, valid until the next ReleaseAllBoardCellList.
  static BoardCells& GetNewBoardCellList();
  static void ReleaseAllBoardCellList();

 private:
  static inline std::vector<std::unique_ptr<BoardCells>> BoardCellListPoolInUse;
  static inline std::deque<std::unique_ptr<BoardCells>> BoardCellListPoolFree;
};

}  // namespace Game::HintSystem
