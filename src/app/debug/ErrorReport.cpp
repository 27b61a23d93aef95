/*
 * Keeps the chance results of a level in one static report and gives them back in a replay. The
 * Add functions append through Write, and the Take functions remove from the front through
 * TakeRecorded, so a replay gets the entries in the order they were written. IsActiveTest decides
 * the direction: while it is set, nothing is appended, and without it nothing is taken.
 */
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
  // A replay reads from these same lists, so appending during one would feed its own results back
  // to it.
  if (RemoteConfigs::IsReportingActive && !ErrorReport::IsActiveTest) list.push_back(std::move(entry));
}

// Removes and returns the oldest entry: from 4, 7, 9 it gives 4 and leaves 7, 9. Outside a replay
// the list is left as it is, even if it has entries.
template <class T>
std::optional<T> TakeRecorded(std::vector<T>& recorded) {
  if (!ErrorReport::IsActiveTest || recorded.empty()) return std::nullopt;
  // Has to be a copy, because erase moves the later entries forward over the first.
  const T first = recorded.front();
  recorded.erase(recorded.begin());
  return first;
}

}  // namespace

int ErrorReport::TakeGeneratedSpecialPieceId() {
  const std::optional<PieceType> type = TakeRecorded(ErrorReportJson.generatedSpecialPieceIds);
  // -1 stands for no recorded type, so callers have to test for it before casting back to
  // PieceType.
  return type ? static_cast<int>(*type) : -1;
}

std::optional<Vec2Int> ErrorReport::TakePropellerTargetBoardCell() {
  return TakeRecorded(ErrorReportJson.propellerTargetBoardCells);
}

std::optional<Vec2Int> ErrorReport::TakeInvaderTargetBoardCell() {
  return TakeRecorded(ErrorReportJson.invaderTargetBoardCells);
}

void ErrorReport::CreatedLevel() {
  // Clears the report directly, not through Write, so this happens whatever the switches say.
  // Entries put in before this call are gone after it.
  ErrorReportJson = {};
  ErrorReportJson.minSpecialPieceCount = BoardUtils::GetMinimumSpecialPieceRequirement();
}

void ErrorReport::AddLinkFrame(float time, LinkMethod methodType, std::optional<Vec2> mouse) {
  LinkFrame frame{time, methodType, {}, {}};
  // Without a mouse position x and y stay empty, which differs from a position of 0, 0. The casts
  // drop the fraction, so 12.9 becomes 12.
  if (mouse) {
    frame.x = static_cast<int>(mouse->x);
    frame.y = static_cast<int>(mouse->y);
  }
  Write(ErrorReportJson.linkFrames, frame);
}

void ErrorReport::AddSuperPowerFrame(float time, SuperPowerMethod methodType, std::optional<SuperPowerType> type) {
  Write(ErrorReportJson.superPowerFrames, SuperPowerFrame{time, methodType, type});
}

void ErrorReport::AddPropellerChangeInfo(int x, int y, int linkCount) {
  Write(ErrorReportJson.propellerChangeInfos, PropellerChangeInfo{x, y, linkCount});
}

void ErrorReport::AddPropellerTargetBoardCell(int x, int y) {
  Write(ErrorReportJson.propellerTargetBoardCells, Vec2Int(x, y));
}

void ErrorReport::AddInvaderTargetBoardCell(int x, int y) {
  Write(ErrorReportJson.invaderTargetBoardCells, Vec2Int(x, y));
}

void ErrorReport::AddContinue(int extraMoveCount) { Write(ErrorReportJson.continueMoveCounts, extraMoveCount); }

void ErrorReport::AddGeneratedSpecialPieceId(PieceType pieceType) {
  Write(ErrorReportJson.generatedSpecialPieceIds, pieceType);
}

void ErrorReport::AddPieceChange(Vec2Int location, PieceType specialPieceId) {
  Write(ErrorReportJson.pieceChanges, PieceChange{location.x, location.y, specialPieceId});
}

void ErrorReport::AddBoardCellLocationsSameColorForShuffle(const BoardCells& boardCells) {
  // Adds one inner list per call, even an empty one, so the position in the outer list tells which
  // call it came from. The other shuffle lists work the same way.
  Write(ErrorReportJson.boardCellsSameColorForShuffle, LocationsOf(boardCells));
}

void ErrorReport::AddBasicPieceTypesForShuffle(const std::vector<PieceType>& pieceTypes) {
  Write(ErrorReportJson.basicTypesForShuffle, pieceTypes);
}

void ErrorReport::AddPieceLocationForShuffle(const std::vector<Ref<Piece>>& pieces) {
  std::vector<Vec2Int> locations;
  // Stores the location as it is now; a reference to the piece would show where it has moved to
  // later.
  for (const auto& piece : pieces) locations.push_back(piece->Location);
  Write(ErrorReportJson.pieceLocationForShuffle, std::move(locations));
}

void ErrorReport::AddNonCaptureBoardCellsShuffle(const BoardCells& boardCells) {
  Write(ErrorReportJson.nonCaptBoardCellsShuffle, LocationsOf(boardCells));
}
