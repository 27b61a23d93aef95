/*
 * Rearranges the basic pieces so that a chosen path of neighbouring cells ends up holding a single
 * colour, which guarantees a link. ShuffleBoard first finds the path, then MovePieces picks the
 * colour, fills the path with it and spreads the other pieces over the remaining cells. If no path
 * exists, a basic piece may become a bomb instead. Random choices are written to ErrorReport;
 * during an active test they are read back from there, so the order in which they are made has to
 * stay the same in both modes.
 */
#include "board/grid/BoardShuffleHelper.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/base/Random.h"
#include "engine/objects/Routine.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"

namespace Game::Common {

namespace {

using Pieces = std::vector<Ref<Piece>>;

constexpr float MoveDuration = 0.8f;

// Control returns when the last piece has arrived and at least a second has passed, unless the level has changed.
Engine::Task<> CompleteAfter(Pieces moved, Action<> onComplete, int levelId) {
  // Unscaled time keeps this second the same length whatever the game speed. For an empty list, as
  // after a conversion to a bomb, it is the whole wait.
  co_await Engine::UnscaledSeconds(1);
  // Missing and pooled pieces count as arrived. Otherwise a surplus piece that MoveRest returned
  // to the pool could hold up the completion forever.
  const auto isUnderWay = [](const Ref<Piece>& piece) { return piece && !piece->IsInPool && !piece->CurrentBoardCell; };
  while (std::any_of(moved.begin(), moved.end(), isUnderWay)) co_await Engine::NextFrame();
  if (LevelManager::LevelUniqueId == levelId) onComplete();
}

// The level id is read now and compared after the wait, so a shuffle begun in one level can't
// complete in the next. The coroutine takes its parameters by value because it outlives the
// caller's list and callback.
void CompleteLater(Pieces moved, const Action<>& onComplete) {
  BoardManager::Instance()->StartRoutine(CompleteAfter(std::move(moved), onComplete, LevelManager::LevelUniqueId));
}

// Each call consumes one recorded entry, so successive shuffles of a replay get successive
// entries. Once the record is used up, the result is empty.
template <class T>
std::vector<T> TakeFirst(ErrorReport::OnePerShuffle<T>& recorded) {
  if (recorded.empty()) return {};
  std::vector<T> first = std::move(recorded.front());
  recorded.erase(recorded.begin());
  return first;
}

// Locations without a cell are dropped, so the result can be shorter than the input and its
// indices need not match.
BoardCells CellsAt(const std::vector<Vec2Int>& locations) {
  BoardCells cells;
  for (const Vec2Int location : locations)
    if (BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location)) cells.emplace_back(cell);
  return cells;
}

// A replay skips the search and takes the recorded path. Only paths that were found are recorded,
// so a failed attempt adds no entry.
BoardCells ChooseGroup(const BoardCells& boardCells, int count) {
  if (ErrorReport::IsActiveTest) return CellsAt(TakeFirst(ErrorReport::ErrorReportJson.boardCellsSameColorForShuffle));
  BoardCells group = BoardShuffleHelper::GetSuitableBoardCellsForShuffle(boardCells, count);
  if (!group.empty()) ErrorReport::AddBoardCellLocationsSameColorForShuffle(group);
  return group;
}

std::vector<PieceType> ColorsWith(const BoardShuffleHelper::PiecesByType& colors, std::size_t count) {
  std::vector<PieceType> types;
  for (const auto& [type, pieces] : colors)
    if (pieces.size() >= count) types.push_back(type);
  return types;
}

// Without enough pieces of one colour, just enough pieces are repainted in the most frequent colour.
PieceType RepaintWhatIsMissing(const BoardCells& boardCells, const BoardShuffleHelper::PiecesByType& colors,
                               std::size_t count) {
  const PieceType color = BoardShuffleHelper::GetRandomHighestValuePieceTypeInDictionary(colors);
  BoardCells others = boardCells;
  std::erase_if(others, [color](const Ref<BoardCell>& cell) { return cell->Piece()->GetPieceType() == color; });
  Shuffle(others);
  // This can't wrap below zero, because the caller gets here only when every colour has fewer than
  // `count` pieces. With a path of 5 and 3 pieces of the top colour, 2 others are repainted.
  const std::size_t missing = count - colors.at(color).size();
  for (std::size_t i = 0; i < missing && i < others.size(); ++i)
    others[i]->Piece()->ChangePieceType(color, false, true);
  return color;
}

// May repaint pieces, so it has to run before the pieces are sorted by colour. The repainting also
// happens in a replay, even if the recorded colour then wins.
PieceType ChooseColor(const BoardCells& boardCells, std::size_t count) {
  const auto colors = BoardShuffleHelper::GetPieceTypePieceListDictionary(boardCells);
  std::vector<PieceType> types = ColorsWith(colors, count);
  if (types.empty()) types = {RepaintWhatIsMissing(boardCells, colors, count)};
  if (ErrorReport::IsActiveTest) {
    const auto recorded = TakeFirst(ErrorReport::ErrorReportJson.basicTypesForShuffle);
    if (!recorded.empty()) return recorded.front();
  }
  Shuffle(types);
  // The list is recorded after shuffling, so its front is the colour used here and the one a
  // replay reads.
  ErrorReport::AddBasicPieceTypesForShuffle(types);
  return types.front();
}

// A piece keeps its cell only if no other cell of the group is free. Returns the unused cells.
BoardCells MoveIntoGroup(const Pieces& pieces, BoardCells group) {
  for (std::size_t i = 0; i < pieces.size() && !group.empty(); ++i) {
    // With one cell left, both choices are index 0, and the piece takes it even if it already
    // stands there.
    const std::size_t second = group.size() > 1 ? 1 : 0;
    const bool standsOnFirst = group.front()->Location() == pieces[i]->Location;
    // Looks ahead for the last piece, which will have no choice. With free cells A and B, and the
    // last piece on B, the second to last takes B so that the last one moves to A.
    const bool lastStandsOnSecond = i + 2 == pieces.size() && group[second]->Location() == pieces.back()->Location;
    const std::size_t chosen = standsOnFirst || lastStandsOnSecond ? second : 0;
    pieces[i]->MoveToLocationForShuffling(*group[chosen], MoveDuration);
    group.erase(group.begin() + static_cast<std::ptrdiff_t>(chosen));
  }
  return group;
}

// Sets the order in which MoveRest pairs pieces with cells by index. The recording identifies
// pieces by location, so this has to happen before they move.
void OrderRest(Pieces& pieces, BoardCells& cells) {
  if (!ErrorReport::IsActiveTest) {
    Shuffle(pieces);
    Shuffle(cells);
    ErrorReport::AddPieceLocationForShuffle(pieces);
    ErrorReport::AddNonCaptureBoardCellsShuffle(cells);
    return;
  }
  const auto order = TakeFirst(ErrorReport::ErrorReportJson.pieceLocationForShuffle);
  const auto place = [&order](const Ref<Piece>& piece) {
    // A piece whose location wasn't recorded gets the position after the end: with two recorded
    // locations, 2. It therefore sorts last, and the stable sort keeps such pieces in their
    // existing order.
    return std::find(order.begin(), order.end(), piece->Location) - order.begin();
  };
  std::stable_sort(pieces.begin(), pieces.end(), [&](const auto& a, const auto& b) { return place(a) < place(b); });
  cells = CellsAt(TakeFirst(ErrorReport::ErrorReportJson.nonCaptBoardCellsShuffle));
}

// Assigns one piece to each cell. Surplus pieces leave the board and surplus cells are refilled.
void MoveRest(const Pieces& pieces, const BoardCells& cells) {
  // Runs to the longer of the two lists, so that no piece and no cell is left over. With 18 pieces
  // and 17 cells, the last piece goes to the pool.
  for (std::size_t i = 0; i < std::max(pieces.size(), cells.size()); ++i) {
    if (i >= cells.size())
      PoolManager::ReturnToPool(*pieces[i]);
    else if (i < pieces.size())
      pieces[i]->MoveToLocationForShuffling(*cells[i], MoveDuration);
    else
      BoardManager::Instance()->columnManagers[static_cast<std::size_t>(cells[i]->Location().x)]->SpawnPieceToBoardCell(
          cells[i]->Location().y);
  }
}

void MovePieces(const BoardCells& boardCells, const BoardCells& group, const Action<>& onComplete) {
  const PieceType color = ChooseColor(boardCells, group.size());
  Pieces rest, chosen;
  for (const auto& cell : boardCells) rest.emplace_back(cell->Piece());
  for (const auto& piece : rest)
    if (piece->GetPieceType() == color && chosen.size() < group.size()) chosen.push_back(piece);
  // Copied before the chosen pieces are taken out of `rest`, so that completion waits for both
  // groups.
  const Pieces moved = rest;
  BoardCells others = boardCells;
  RemoveRangeIfExists(rest, chosen);
  RemoveRangeIfExists(others, group);

  OrderRest(rest, others);
  // Every cell is freed before the first move, because the target of one piece is usually the cell
  // another has been standing in.
  for (const auto& cell : boardCells) cell->FreeCellForShifting();
  // A replay may have repainted other pieces than the recorded game, and then lacks some of the colour.
  for (const auto& unfilled : MoveIntoGroup(chosen, group)) others.push_back(unfilled);
  // Unfilled path cells make up for the colour pieces that were lacking. With 20 cells, a path of
  // 3 and only 2 matching pieces, `rest` has 18 pieces and `others` 17 cells plus the unfilled
  // one.
  MoveRest(rest, others);
  CompleteLater(moved, onComplete);
}

// Describes the items on the board for the error that no link is possible.
void ReportStuckBoard() {
  Engine::OrderedMap<int, int> counts;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Cell) ++counts[cell->Cell->ItemId()];
  std::string board;
  for (const auto& [id, count] : counts) board += Format("{0} = {1} - ", id, count);
  Log::Error("Can't shuffle! Level id : {} - Board : {}", LevelManager::Instance()->CurrentLevel()->id, board);
}

}  // namespace

// Levels with connect items complete at once, without `onStart`. A first failure repeats the
// attempt as forced, with an empty `onStart` so that the caller's isn't called twice. If that
// fails too, a special piece on the board is enough to finish. Only without one is
// FindConversionCandidates called, which changes the board, and its success gets the delayed
// completion.
void BoardShuffleHelper::ShuffleBoard(bool isForceShuffle, const Action<>& onStart, const Action<>& onComplete) {
  if (LevelManager::Instance()->CurrentLevel()->IsConnectItems()) return onComplete();
  onStart();
  BoardCells boardCells = BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
  const BoardCells group = ChooseGroup(boardCells, RemoteConfigs::MinAcceptedBasicPieceLinkCount);
  if (!group.empty())
    MovePieces(boardCells, group, onComplete);
  else if (!isForceShuffle)
    ShuffleBoard(true, {}, onComplete);
  else if (BoardUtils::GetAllSpecialPieceCountInBoard() > 0 || !FindConversionCandidates(boardCells))
    onComplete();
  else
    CompleteLater({}, onComplete);
}

// Shuffled starts vary where the path lies, while `boardCells` serves as the set of permitted
// cells. Failed starts remove what they added, so the list is empty again for the next start and
// at the end if none succeeds.
BoardCells BoardShuffleHelper::GetSuitableBoardCellsForShuffle(const BoardCells& boardCells, int targetBoardCellCount) {
  BoardCells starts = boardCells;
  Shuffle(starts);
  BoardCells group;
  for (const auto& start : starts)
    if (CheckAndContinueNeighbourMergeBoardCells(*start, boardCells, group, targetBoardCellCount)) break;
  return group;
}

// Searches depth first, in turn with FindNeighbourForMergeBoardCells, and never enters a cell
// twice. Say A touches B and C, which don't touch each other, and 3 cells are needed: starting at
// A fails through both, but starting at B gives B, A, C.
bool BoardShuffleHelper::CheckAndContinueNeighbourMergeBoardCells(BoardCell& controlBoardCell,
                                                                  const BoardCells& mustBeInList, BoardCells& result,
                                                                  int targetBoardCellCount) {
  const Ref<BoardCell> cell = controlBoardCell;
  if (!cell->IsOpenForLinks() || !Contains(mustBeInList, cell) || Contains(result, cell)) return false;
  result.push_back(cell);
  if (std::ssize(result) >= targetBoardCellCount ||
      FindNeighbourForMergeBoardCells(*cell, mustBeInList, result, targetBoardCellCount))
    return true;
  result.pop_back();  // a branch would form a star, which no link can cover
  return false;
}

bool BoardShuffleHelper::FindNeighbourForMergeBoardCells(const BoardCell& controlBoardCell,
                                                         const BoardCells& mustBeInList, BoardCells& result,
                                                         int targetBoardCellCount) {
  for (const Direction direction : BoardUtils::Directions8D) {
    BoardCell* next = TryFindBoardCellFromCenterAndDirection(controlBoardCell.Location(), direction);
    // The step is checked from the current cell, since being adjacent isn't enough for a link to
    // pass between two cells.
    if (next && controlBoardCell.CanLinkStep(*next) &&
        CheckAndContinueNeighbourMergeBoardCells(*next, mustBeInList, result, targetBoardCellCount))
      return true;
  }
  return false;
}

BoardCell* BoardShuffleHelper::TryFindBoardCellFromCenterAndDirection(Vec2Int location, Direction direction) {
  return BoardUtils::TryGetBoardCellFromLocation(BoardUtils::FindLocationFromCenterAndDirection(location, direction));
}

// An entry is created only for a basic piece that is present, so no list is empty. A piece found
// through several cells is counted once.
BoardShuffleHelper::PiecesByType BoardShuffleHelper::GetPieceTypePieceListDictionary(const BoardCells& boardCells) {
  PiecesByType pieces;
  for (const auto& cell : boardCells)
    if (Piece* piece = cell->Piece(); piece && piece->IsBasic) AddIfNotExists(pieces[piece->GetPieceType()], piece);
  return pieces;
}

// Ties are settled at random: with 5 red, 5 blue and 3 green, `most` is 5 and red or blue is
// drawn. An empty dictionary gives None.
PieceType BoardShuffleHelper::GetRandomHighestValuePieceTypeInDictionary(const PiecesByType& dictionary) {
  std::size_t most = 0;
  for (const auto& [type, pieces] : dictionary) most = std::max(most, pieces.size());
  const std::vector<PieceType> types = ColorsWith(dictionary, most);
  return types.empty() ? PieceType::None
                       : types[static_cast<std::size_t>(Engine::Random().Range(0, static_cast<int>(types.size())))];
}

// Turns one random basic piece into a bomb and returns whether it did, despite being named like a
// search. It also reorders the caller's list. False means that there were no basic pieces or that
// none stood where a booster may be placed; only the first case can be reported as a stuck board.
bool BoardShuffleHelper::FindConversionCandidates(BoardCells& basics) {
  if (basics.empty()) {
    if (BoardUtils::GetAllSpecialPieceCountInBoard() == 0) ReportStuckBoard();
    return false;
  }
  Shuffle(basics);
  for (const auto& cell : basics) {
    if (!LevelManager::Instance()->CanPlaceBooster(*cell)) continue;
    cell->Piece()->ChangeToSpecialPieceTypeWithAnimation(PieceType::Bomb, {});
    return true;
  }
  return false;
}

}  // namespace Game::Common
