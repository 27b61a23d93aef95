#include "app/debug/ErrorReport.h"

#include "board/grid/LinkRules.h"
#include "board/pieces/Piece.h"
#include "foundation/config/RemoteConfigs.h"

namespace {

std::vector<Vec2Int> LocationsOf(const BoardCells& cells) {
  std::vector<Vec2Int> locations;
  for (const auto& cell : cells) locations.push_back(cell->Location());
  return locations;
}

template <class List, class Entry>
void Write(List& list, Entry entry) {
  if (RemoteConfigs::IsReportingActive && !ErrorReport::IsActiveTest) list.push_back(std::move(entry));
}

}  // namespace

int ErrorReport::TakeGeneratedSpecialPieceId() {
  auto& recorded = ErrorReportJson.generatedSpecialPieceIds;
  if (!IsActiveTest || recorded.empty()) return -1;
  const PieceType first = recorded.front();
  recorded.erase(recorded.begin());
  return static_cast<int>(first);
}

void ErrorReport::CreatedLevel() {
  ErrorReportJson = {};
  ErrorReportJson.minSpecialPieceCount = BoardUtils::GetMinimumSpecialPieceRequirement();
}

void ErrorReport::AddLinkFrame(float time, LinkMethod methodType, std::optional<Vec2> mouse) {
  LinkFrame frame{time, methodType, {}, {}};
  if (mouse) {
    frame.x = static_cast<int>(mouse->x);
    frame.y = static_cast<int>(mouse->y);
  }
  Write(ErrorReportJson.linkFrames, frame);
}

void ErrorReport::AddGeneratedSpecialPieceId(PieceType pieceType) {
  Write(ErrorReportJson.generatedSpecialPieceIds, pieceType);
}

void ErrorReport::AddPieceChange(Vec2Int location, PieceType specialPieceId) {
  Write(ErrorReportJson.pieceChanges, PieceChange{location.x, location.y, specialPieceId});
}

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
