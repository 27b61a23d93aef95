/*
 * Keeps one record that is filled while a level is played and read back while it is replayed.
 * PrepareReplay stores a report with its level, TakeReplayedLevel switches to replaying, and the
 * Begin methods then seed the random generator from that record or from a new seed. The Add
 * methods append to the record's lists and the Take methods remove entries from the front of the
 * same lists, so a replay has to ask in the order in which the entries were added.
 */
#include "board/replay/ErrorReport.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/level/Level.h"
#include "board/level/LevelJson.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "engine/data/Json.h"
#include "foundation/config/RemoteConfigs.h"
#include "player/GlobalSaveData.h"

bool ErrorReport::IsActiveTest = false;
// Either the recording of the current level or the report that is being replayed; the two never
// need to exist together because IsRecording is false during a replay.
ErrorReport::Json ErrorReport::ErrorReportJson;

namespace {

// BeginBoard copies this and leaves it filled, so a further board of the same level would start
// from the same values.
ErrorReport::SetUp createdSetUp;  // of the level that was created last; its board is built later
// Set between PrepareReplay and TakeReplayedLevel, and null otherwise.
std::shared_ptr<Level> replayedLevel;
Vec2 replayedBoardOrigin;
// The seed that the next EndChoice will use. BeginMove sets it anew, so it doesn't depend on how
// many choices the move before had.
std::uint64_t nextChoiceSeed = 0;

// Returns the new seed, which is never 0.
int SeedAnew() {
  // The range starts at 1 because a boardSeed of 0 tells EndChoice that there is neither a
  // recording nor a replay.
  const int seed = Engine::Random().Range(1, 1'000'000'000);
  Engine::Random().Seed(static_cast<std::uint64_t>(seed));
  return seed;
}

Vec2 ScreenPositionOf(Vec2Int cell) {
  const Ref<Engine::Camera>& camera = BoardManager::Instance()->boardCamera;
  return camera ? Vec2(camera->WorldToScreen(BoardUtils::GetWorldPositionFromLocation(cell))) : Vec2();
}

float CellSizeOnScreen() { return ScreenPositionOf({1, 0}).x - ScreenPositionOf({0, 0}).x; }

// Keeps the order of the cells, on which a replay of the list may depend.
std::vector<Vec2Int> LocationsOf(const BoardCells& cells) {
  std::vector<Vec2Int> locations;
  for (const auto& cell : cells) locations.push_back(cell->Location());
  return locations;
}

// Drops the entry when nothing is being recorded. The caller has built it by then, so arguments
// such as LocationsOf are computed in either case.
template <class List, class Entry>
void Write(List& list, Entry entry) {
  if (ErrorReport::IsRecording()) list.push_back(std::move(entry));
}

template <class T>
std::optional<T> TakeRecorded(std::vector<T>& recorded) {
  if (!ErrorReport::IsActiveTest || recorded.empty()) return std::nullopt;
  // Copied, because the erase destroys the element.
  const T first = recorded.front();
  recorded.erase(recorded.begin());
  return first;
}

}  // namespace

int ErrorReport::TakeGeneratedSpecialPieceId() {
  const std::optional<PieceType> type = TakeRecorded(ErrorReportJson.generatedSpecialPieceIds);
  return type ? static_cast<int>(*type) : -1;
}

std::optional<Vec2Int> ErrorReport::TakePropellerTargetBoardCell() {
  return TakeRecorded(ErrorReportJson.propellerTargetBoardCells);
}

bool ErrorReport::TakePropellerTargetFollowsPiece() {
  // An empty optional is not equal to 1, so a list that has run out gives false.
  return TakeRecorded(ErrorReportJson.propellerTargetFollowsPiece) == 1;
}

bool ErrorReport::TakePropellerTargetRefusal() { return TakeRecorded(ErrorReportJson.propellerTargetRefusals) == 1; }

std::optional<Vec2Int> ErrorReport::TakeInvaderTargetBoardCell() {
  return TakeRecorded(ErrorReportJson.invaderTargetBoardCells);
}

// Looks at the front entry alone and leaves it in place until its link count is reached. An entry
// with linkCount 3 stays when 2 is passed, is taken at 3 or more, and holds back those behind it
// until then.
std::optional<Vec2Int> ErrorReport::TakePropellerChange(int linkCount) {
  auto& changes = ErrorReportJson.propellerChangeInfos;
  if (!IsActiveTest || changes.empty() || changes.front().linkCount > linkCount) return std::nullopt;
  const PropellerChangeInfo change = *TakeRecorded(changes);
  return Vec2Int(change.x, change.y);
}

std::optional<int> ErrorReport::TakeContinue() { return TakeRecorded(ErrorReportJson.continueMoveCounts); }

// Removes nothing: the caller counts the pieces of a column itself and passes the index. The
// column must be 0 or more, as only its upper end is compared.
std::optional<ErrorReport::GeneratedPiece> ErrorReport::GetGeneratedPiece(int column, std::size_t index) {
  const auto& columns = ErrorReportJson.generatedPiecesList;
  if (!IsActiveTest || column >= std::ssize(columns) || index >= columns[column].size()) return std::nullopt;
  return columns[column][index];
}

Vec2 ErrorReport::ToCurrentScreen(Vec2 recordedPosition) {
  const Json& report = ErrorReportJson;
  // Without a recorded cell size there is no scale to divide by, so the position is used as it is.
  if (report.cellSize <= 0) return recordedPosition;
  const float scale = CellSizeOnScreen() / report.cellSize;
  // Measures the position from the recorded origin, scales it and adds it to the origin of this
  // screen. With a recorded origin of (100, 200) and cells of 50, the point (150, 200) is one cell
  // to the right; with an origin of (200, 400) and cells of 100 it becomes (300, 400).
  return replayedBoardOrigin + (recordedPosition - report.boardOrigin) * scale;
}

bool ErrorReport::IsRecording() { return RemoteConfigs::IsReportingActive && !IsActiveTest; }

void ErrorReport::PrepareReplay(Json report) {
  LevelJson levelJson;
  std::string error;
  if (!Engine::ReadJson(report.setUp.levelText, levelJson, error))
    throw std::runtime_error("its level is unreadable: " + error);
  levelJson.tutorialMetas.reset();  // they wait for taps that are not recorded
  std::shared_ptr<Level> level = LevelJson::DeserializeLevelFromLevelJson(levelJson);
  if (level->IsConnectItems()) throw std::runtime_error("the trails of a connect-items level are not recorded");
  // Assigned after the last check, so a report that is refused with an exception leaves the
  // current record and any prepared level untouched.
  replayedLevel = std::move(level);
  ErrorReportJson = std::move(report);
}

std::shared_ptr<Level> ErrorReport::TakeReplayedLevel() {
  // Must be read before the exchange below empties the pointer. The next call finds null and so
  // ends the replay.
  IsActiveTest = replayedLevel != nullptr;
  return std::exchange(replayedLevel, nullptr);
}

void ErrorReport::BeginLevelCreation(const std::string& levelId, const LevelJson* levelJson) {
  // Emptied first, so that a level without JSON doesn't inherit the set-up of the level before it.
  createdSetUp = {};
  if (IsActiveTest) Engine::Random().Seed(static_cast<std::uint64_t>(ErrorReportJson.setUp.levelSeed));
  if (!IsRecording() || !levelJson) return;
  createdSetUp = {.levelId = levelId,
                  .levelText = Engine::WriteJson(*levelJson),
                  .levelSeed = SeedAnew(),
                  .playerLevel = GlobalSaveData::_level,
                  .winStreak = GlobalSaveData::_boosterWinStreakCount,
                  .loseStreak = GlobalSaveData::_loseStreakCount};
}

void ErrorReport::BeginBoard(Level& level) {
  // Stays valid when ErrorReportJson is assigned below, since that overwrites the same object in
  // place.
  SetUp& setUp = ErrorReportJson.setUp;
  if (IsActiveTest) {
    Engine::Random().Seed(static_cast<std::uint64_t>(setUp.boardSeed));
    // The count comes from the report, so it is limited to what a level may have.
    level.SetRemainingMoveCount(level.maxMoveCount = std::min(setUp.moveCount, Level::MostMoves));
    return;
  }
  // Cleared even when recording is off: the boardSeed is then 0, and EndChoice leaves the
  // generator alone.
  ErrorReportJson = {};
  if (!IsRecording()) return;
  setUp = createdSetUp;
  setUp.boardSeed = SeedAnew();
  setUp.moveCount = level.maxMoveCount;
}

// Has to follow BeginBoard, whose boardSeed is the base of the seeds that BeginMove sets.
void ErrorReport::CreatedLevel() {
  BeginMove(0);
  if (IsActiveTest) {
    replayedBoardOrigin = ScreenPositionOf({0, 0});
    return;
  }
  Json& report = ErrorReportJson;
  // Starts the record over but carries along what was gathered while the board was built: the
  // set-up, the frame lengths and the generated pieces. The new value is complete before it is
  // assigned, so it can take these from the old one.
  report = {.setUp = std::move(report.setUp),
            .boardOrigin = ScreenPositionOf({0, 0}),
            .cellSize = CellSizeOnScreen(),
            .frameLengths = std::move(report.frameLengths),
            .minSpecialPieceCount = BoardUtils::GetMinimumSpecialPieceRequirement(),
            .generatedPiecesList = std::move(report.generatedPiecesList)};
}

void ErrorReport::BeginMove(int linkCount) {
  constexpr std::uint64_t seedsPerMove = 1'000'000;
  // Gives each move its own range of a million seeds. With a boardSeed of 42, move 0 uses 1000042,
  // 1000043 and so on, and move 1 starts at 2000042. An extra choice in one move thus doesn't
  // disturb the next.
  nextChoiceSeed = static_cast<std::uint64_t>(ErrorReportJson.setUp.boardSeed) + seedsPerMove * (linkCount + 1);
  EndChoice();
}

void ErrorReport::EndChoice() {
  if (ErrorReportJson.setUp.boardSeed != 0) Engine::Random().Seed(nextChoiceSeed++);
}

void ErrorReport::AddFrameLength(float seconds) {
  constexpr std::size_t mostFrames = 200'000;  // about an hour; a level may be left open for days
  // Frames beyond the limit are not kept; a replay that gets that far goes on with its own frame
  // lengths.
  if (ErrorReportJson.frameLengths.size() < mostFrames) Write(ErrorReportJson.frameLengths, seconds);
}

void ErrorReport::AddBooster(Vec2Int location, PieceType type, bool isWinStreak) {
  const BoardManager& board = *BoardManager::Instance();
  // Counts the continues recorded so far, so AddContinue must come before the boosters that the
  // continue brings. Those of the first continue then carry 1.
  const int continueCount = static_cast<int>(ErrorReportJson.continueMoveCounts.size());
  Write(ErrorReportJson.setUp.boosters,
        Booster{location, type, isWinStreak, board.LinkCount, continueCount, board.Replay.LevelTime()});
}

void ErrorReport::AddGeneratedPiece(int column, int id, int health) {
  if (!IsRecording()) return;
  auto& columns = ErrorReportJson.generatedPiecesList;
  // Columns appear when they are first needed. Column 4 in a list of two columns makes it five
  // long, with columns 2 and 3 empty.
  if (column >= std::ssize(columns)) columns.resize(static_cast<std::size_t>(column) + 1);
  columns[static_cast<std::size_t>(column)].push_back({id, health});
}

void ErrorReport::AddLinkFrame(float time, LinkMethod methodType, std::optional<Vec2> mouse) {
  // The board's state is stored so that a replay can tell a link that was drawn while pieces were
  // shifting.
  LinkFrame frame{time, methodType, {}, {}, BoardManager::Instance()->BoardState};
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

void ErrorReport::AddPropellerTargetBoardCell(int x, int y, bool followsPiece) {
  // Both lists get one entry for each target, so a replay that takes a target must also take its
  // flag, or the two drift apart.
  Write(ErrorReportJson.propellerTargetFollowsPiece, int{followsPiece});
  Write(ErrorReportJson.propellerTargetBoardCells, Vec2Int(x, y));
}

void ErrorReport::AddPropellerTargetRefusal(bool isRefused) {
  // An accepted search is written as 0 too; otherwise a replay couldn't tell which of the searches
  // was refused.
  Write(ErrorReportJson.propellerTargetRefusals, int{isRefused});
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
