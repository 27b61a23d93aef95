#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/base/OrderedMap.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common {

// Shuffles the basic pieces when no link is possible, so that afterwards one is.
class BoardShuffleHelper {
 public:
  using PiecesByType = Engine::OrderedMap<PieceType, std::vector<Ref<Piece>>>;

  // `onComplete` is called once, when the last piece has arrived.
  static void ShuffleBoard(bool isForceShuffle, const Action<>& onStart, const Action<>& onComplete);

  // Returns a path of that many neighbouring cells, or an empty list. The two steps of the search return whether the
  // path is complete, and leave it unchanged if it is not.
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
