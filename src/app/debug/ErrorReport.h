#pragma once
#include <vector>

#include "board/grid/BoardCell.h"

// Writes down what was left to chance in a level, so that the level can be played again as it was.
class ErrorReport {
 public:
  template <class T>
  using OnePerShuffle = std::vector<std::vector<T>>;
  // A replay takes the first entries out.
  struct Json {
    OnePerShuffle<Vec2Int> boardCellsSameColorForShuffle;
    OnePerShuffle<PieceType> basicTypesForShuffle;
    OnePerShuffle<Vec2Int> pieceLocationForShuffle;
    OnePerShuffle<Vec2Int> nonCaptBoardCellsShuffle;
  };

  static inline bool IsActiveTest = false;  // a report is being replayed
  static inline Json ErrorReportJson;

  // These write only while reporting is switched on.
  static void AddBoardCellLocationsSameColorForShuffle(const BoardCells& boardCells);
  static void AddBasicPieceTypesForShuffle(const std::vector<PieceType>& pieceTypes);
  static void AddPieceLocationForShuffle(const std::vector<Ref<Piece>>& pieces);
  static void AddNonCaptureBoardCellsShuffle(const BoardCells& boardCells);
};
