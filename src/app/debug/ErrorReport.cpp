#include "app/debug/ErrorReport.h"

#include "app/config/RemoteConfigs.h"
#include "board/pieces/Piece.h"

namespace {

std::vector<Vec2Int> LocationsOf(const BoardCells& cells) {
  std::vector<Vec2Int> locations;
  for (const auto& cell : cells) locations.push_back(cell->Location());
  return locations;
}

template <class List, class Entry>
void Write(List& list, Entry entry) {
  if (RemoteConfigs::IsReportingActive) list.push_back(std::move(entry));
}

}  // namespace

void ErrorReport::AddBoardCellLocationsSameColorForShuffle(const BoardCells& boardCells) {
  Write(ErrorReportJson.boardCellsSameColorForShuffle, LocationsOf(boardCells));
}

void ErrorReport::AddBasicPieceTypesForShuffle(const std::vector<PieceType>& pieceTypes) {
  Write(ErrorReportJson.basicTypesForShuffle, pieceTypes);
}

void ErrorReport::AddPieceLocationForShuffle(const std::vector<Ref<Piece>>& pieces) {
  std::vector<Vec2Int> locations;
  for (const auto& piece : pieces) locations.push_back(piece->Location);
  Write(ErrorReportJson.pieceLocationForShuffle, std::move(locations));
}

void ErrorReport::AddNonCaptureBoardCellsShuffle(const BoardCells& boardCells) {
  Write(ErrorReportJson.nonCaptBoardCellsShuffle, LocationsOf(boardCells));
}
