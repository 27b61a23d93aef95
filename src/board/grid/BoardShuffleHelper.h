#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/base/OrderedMap.h"

namespace Game::Common {

// Moves the basic pieces about when nothing can be linked, so that afterwards something can.
class BoardShuffleHelper {
 public:
  using PiecesByType = Engine::OrderedMap<PieceType, std::vector<Ref<Piece>>>;

  // `onComplete` is called once, when the last piece has arrived.
  static void ShuffleBoard(bool isForceShuffle, const Action<>& onStart, const Action<>& onComplete);

  static BoardCells GetSuitableBoardCellsForShuffle(const BoardCells& boardCells, int targetBoardCellCount);
  static PiecesByType GetPieceTypePieceListDictionary(const BoardCells& boardCells);
  static PieceType GetRandomHighestValuePieceTypeInDictionary(const PiecesByType& dictionary);
  static bool FindConversionCandidates(BoardCells& basics);
};

}  // namespace Game::Common

using Game::Common::BoardShuffleHelper;
