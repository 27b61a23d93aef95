#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/base/OrderedMap.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common {

// Moves the basic pieces about when nothing can be linked, so that afterwards something can.
class BoardShuffleHelper {
 public:
  using PiecesByType = Engine::OrderedMap<PieceType, std::vector<Ref<Piece>>>;

  // `onComplete` is called once, when the last piece has arrived.
  static void ShuffleBoard(bool isForceShuffle, const Action<>& onStart, const Action<>& onComplete);

  // A path of so many cells, each a neighbour of the one before; empty when there is none. The two steps of the search
  // give whether the path is complete, and leave it as it was if not.
  static BoardCells GetSuitableBoardCellsForShuffle(const BoardCells& boardCells, int targetBoardCellCount);
  static bool CheckAndContinueNeighbourMergeBoardCells(BoardCell& controlBoardCell, const BoardCells& mustBeInList,
                                                       BoardCells& result, int targetBoardCellCount);
  static bool FindNeighbourForMergeBoardCells(const BoardCell& controlBoardCell, const BoardCells& mustBeInList,
                                              BoardCells& result, int targetBoardCellCount);
  static BoardCell* TryFindBoardCellFromCenterAndDirection(Vec2Int location, Direction direction);

  static PiecesByType GetPieceTypePieceListDictionary(const BoardCells& boardCells);
  static PieceType GetRandomHighestValuePieceTypeInDictionary(const PiecesByType& dictionary);
  static bool FindConversionCandidates(BoardCells& basics);
};

}  // namespace Game::Common

using Game::Common::BoardShuffleHelper;
