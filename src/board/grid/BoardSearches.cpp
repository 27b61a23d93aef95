/*
 * Picks random cells for new pieces, steers boosters to forced places and collects connected
 * pieces. The random pickers gather all candidates first and then draw one, widening the search or
 * returning null when there are none. Placing a propeller combines such a draw with a check that
 * the longest link keeps its reward, and it changes both lists of the caller on the way. The
 * recursive searches append to a result list that also serves as their record of visited cells, so
 * what it holds at the start affects what is found.
 */
#include "board/grid/BoardSearches.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/utils/Lists.h"

namespace Game::Common::BoardUtils {

namespace {

// An empty list gives null before a number is drawn.
BoardCell* OneOf(const BoardCells& cells) {
  if (cells.empty()) return nullptr;
  return cells[static_cast<std::size_t>(Engine::Random().Range(0, static_cast<int>(cells.size())))].Get();
}

bool HasRestingBasicOrCoinPiece(const BoardCell& cell) {
  const Piece* piece = cell.Piece();
  return piece && piece->IsBasicOrCoin() && piece->PieceState == PieceState::Stationary && cell.IsActive() &&
         !cell.HasAnyHidingShield();
}

// The length that a link must keep to make its special piece; 0 when it makes none worth keeping.
int ProtectedLength(int linkLength) {
  // A later match overwrites an earlier one, so the rewards must be sorted by rising length for
  // the longest to win. With a bomb at 7 and a blaster at 10, a link of 8 would give 7. Other
  // rewards are passed over and do not protect a link.
  int length = 0;
  for (const LinkReward& reward : GetLinkRewards())
    if (reward.Length <= linkLength && (reward.Type == PieceType::Bomb || IsAnyColorBlasterPieceType(reward.Type)))
      length = reward.Length;
  return length;
}

bool IsPropellerBeside(const BoardCell& cell) {
  return std::any_of(Directions4D.begin(), Directions4D.end(), [&cell](Direction direction) {
    return IsSpecialPieceAtRelativeDirectionGivenPieceType(cell.Location(), direction, PieceType::Propeller);
  });
}

// Whether a propeller may replace the piece in this cell. If so, the cell is removed from the link.
bool CanBecomePropeller(const BoardCell& cell, BoardCells& longestLink) {
  const ::BoardState state = BoardManager::Instance()->BoardState;
  // The link is not considered when smart spawning is off, when the mission is completed, or when
  // the cell already has a propeller on one of its four sides.
  if (!RemoteConfigs::PropellerSmartSpawn || state == BoardState::MissionCompleted ||
      state == BoardState::MissionCompletedPieceConversion || IsPropellerBeside(cell))
    return true;
  const auto place = std::find(longestLink.begin(), longestLink.end(), &cell);
  const int length = static_cast<int>(longestLink.size()), needed = ProtectedLength(length);
  if (place == longestLink.end() || needed == 0) return true;
  // A link of exactly the needed length cannot spare a cell.
  if (length == needed) return false;

  // Erasing invalidates the iterator, so the cell is kept here in case it has to go back.
  const Ref<BoardCell> taken = *place;
  longestLink.erase(place);
  // Taking a cell out can split the link, so its length is measured again instead of subtracting
  // 1. With 7 needed and a chain of 9, losing an end leaves 8 and is allowed, but losing the
  // middle leaves 4 and 4 and is refused.
  if (HintManager::GetLongestLinkCountForGivenBoardCells(longestLink, true) >= needed) return true;
  // The cell returns at the end of the list, so a refusal keeps the members but may change their
  // order.
  longestLink.push_back(taken);
  return false;
}

// Rockets count as one kind among themselves, and so do colour blasters. Other types must be
// equal.
bool IsSameKind(PieceType a, PieceType b) {
  return a == b || (IsAnyRocketPieceType(a) && IsAnyRocketPieceType(b)) ||
         (IsAnyColorBlasterPieceType(a) && IsAnyColorBlasterPieceType(b));
}

std::string TextOf(Vec2Int location) { return Format("({}, {})", location.x, location.y); }

void LogPossible(const BoardCell& first, const BoardCell& second) {
  Log::Info("Previous Possible BoardCells : {} {}", TextOf(first.Location()), TextOf(second.Location()));
}

}  // namespace

// Active cells without a piece qualify too. Only cells whose piece is being linked or merged are
// left out.
BoardCell* GetRandomActiveBoardCell() {
  BoardCells cells;
  for (const auto& column : GetColumns())
    for (int y = 0; y < column->BoardCellCount(); ++y) {
      BoardCell& cell = column->GetBoardCell(y);
      const Piece* piece = cell.Piece();
      const bool isTaken =
          piece && (piece->PieceState == PieceState::Linking || piece->PieceState == PieceState::Merging);
      if (cell.IsActive() && !isTaken) cells.emplace_back(cell);
    }
  return OneOf(cells);
}

// The flag decides what happens without a candidate: true gives null, false falls back to a random
// active cell, which may hold anything or nothing.
BoardCell* GetRandomBasicOrCoinPieceBoardCell(bool returnNullIfNoBasicPieceFound) {
  BoardCells cells;
  for (const auto& cell : AllBoardCells)
    if (HasRestingBasicOrCoinPiece(*cell)) cells.push_back(cell);
  return cells.empty() && !returnNullIfNoBasicPieceFound ? GetRandomActiveBoardCell() : OneOf(cells);
}

// Searches in three steps, each only if the one before found nothing: the given box, the whole
// active area, and finally the ignored locations. Both ends of the ranges are included. The result
// can therefore lie outside the box or be an ignored cell, and null means that no cell on the
// active board qualifies.
BoardCell* GetRandomBasicPieceBoardCellWithinPoints(int startI, int endI, int startJ, int endJ,
                                                    const std::vector<Vec2Int>& ignoredLocations) {
  BoardCells cells;
  const auto add = [&cells](Vec2Int location) {
    BoardCell* cell = TryGetBoardCellFromLocation(location);
    if (cell && HasRestingBasicOrCoinPiece(*cell)) cells.emplace_back(cell);
  };
  const auto addBox = [&](int fromX, int toX, int fromY, int toY) {
    for (int x = fromX; x <= toX; ++x)
      for (int y = fromY; y <= toY; ++y)
        if (!Contains(ignoredLocations, Vec2Int(x, y))) add({x, y});
  };
  addBox(startI, endI, startJ, endJ);
  if (cells.empty())
    addBox(MinActiveBoardCellIndexX, MaxActiveBoardCellIndexX, MinActiveBoardCellIndexY, MaxActiveBoardCellIndexY);
  if (cells.empty())
    for (const Vec2Int location : ignoredLocations) add(location);
  return OneOf(cells);
}

// Each refused cell joins the ignored locations, so the next draw avoids it while others remain.
// Once the draw has to fall back on ignored cells, a refused one can come up again, and that ends
// the loop. The refused locations stay in the caller's list afterwards.
BoardCell* GetBoardCellForPropellerGeneration(BoardCells& longestLink, std::vector<Vec2Int>& ignoredLocations) {
  BoardCells rejected;
  while (true) {
    BoardCell* cell = GetRandomBasicPieceBoardCellWithinPoints(3, 7, 1, 6, ignoredLocations);
    if (!cell || CanBecomePropeller(*cell, longestLink)) return cell;
    if (Contains(rejected, Ref<BoardCell>(cell))) return rejected.back().Get();  // no other cell is left
    rejected.emplace_back(cell);
    AddIfNotExists(ignoredLocations, cell->Location());
  }
}

// A cell may still refer to a piece that is already back in the pool, and such a piece does not
// count.
bool IsSpecialPieceAtRelativeDirectionGivenPieceType(Vec2Int location, Direction direction, PieceType pieceType) {
  const BoardCell* cell = TryGetBoardCellFromDirection(location, direction);
  const Piece* piece = cell ? cell->Piece() : nullptr;
  return piece && piece->PieceState != PieceState::InPool && piece->GetPieceType() == pieceType;
}

// Both lists are paired by index: types[i] is meant for possibleBoardCells[i]. A forced entry of
// the same kind swaps its cell into that slot. With a bomb first, cells A, B, C and a bomb forced
// to C, the cells become C, B, A. Types without a usable entry keep their cell unless a later swap
// moves it.
void UpdatePossibleBoardCellsForForcedWinStreakAndBoosters(std::vector<PieceType>& types,
                                                           BoardCells& possibleBoardCells,
                                                           const std::vector<PieceTypeLocationMeta>& forced) {
  std::vector<PieceTypeLocationMeta> open = forced;
  for (std::size_t i = 0; i < types.size() && i < possibleBoardCells.size(); ++i) {
    std::vector<PieceTypeLocationMeta> matches;
    for (const PieceTypeLocationMeta& entry : open)
      if (IsSameKind(entry.pt, types[i])) matches.push_back(entry);
    Shuffle(matches);
    for (const PieceTypeLocationMeta& match : matches) {
      const BoardCell* cell = TryGetBoardCellFromLocation(match.lc);
      const auto place = std::find(possibleBoardCells.begin(), possibleBoardCells.end(), cell);
      // The cell is tested for null before CanPlaceBooster reads it. An entry that fails here is
      // skipped, and the next match gets its chance.
      if (!cell || place == possibleBoardCells.end() || !LevelManager::Instance()->CanPlaceBooster(*cell)) continue;
      // The kinds match loosely, so the exact forced type replaces the drawn one, for example
      // another rocket type.
      types[i] = match.pt;
      LogPossible(*possibleBoardCells[i], **place);
      std::swap(possibleBoardCells[i], *place);
      LogPossible(*possibleBoardCells[i], **place);
      Log::Info("Using Forced for : {} at position {}", ToStringFast(match.pt), TextOf(match.lc));
      // Removes all entries for this location, so that no later type is sent to the same cell.
      std::erase_if(open, [at = match.lc](const PieceTypeLocationMeta& entry) { return entry.lc == at; });
      break;
    }
  }
}

Piece* GetSpecialPieceAtRelativeDirection(const Piece& centerPiece, Direction direction) {
  const BoardCell* cell = TryGetBoardCellFromDirection(centerPiece.Location, direction);
  Piece* piece = cell ? cell->Piece() : nullptr;
  return piece && piece->PieceState != PieceState::InPool && piece->IsSpecial ? piece : nullptr;
}

void FindAllNeighbourSpecialPiecesAndAddToResult(const Piece& centerPiece, bool goRecursively, bool includeCorners,
                                                 std::vector<Ref<Piece>>& result) {
  // Relies on Directions8D starting with the four straight directions in the order of
  // Directions4D. The first four entries then serve the search without corners.
  const std::size_t directions = includeCorners ? Directions8D.size() : Directions4D.size();
  for (std::size_t i = 0; i < directions; ++i) {
    Piece* piece = GetSpecialPieceAtRelativeDirection(centerPiece, Directions8D[i]);
    if (!piece || Contains(result, Ref<Piece>(piece)) || piece->PieceState != PieceState::Stationary ||
        (piece->CurrentBoardCell && piece->CurrentBoardCell->HasAnyHidingShield()))
      continue;
    // Added before the recursion, so that the search from this piece does not come back to it. The
    // centre piece is not added at the start, but a recursive search can find it from a neighbour.
    result.emplace_back(piece);
    if (goRecursively) FindAllNeighbourSpecialPiecesAndAddToResult(*piece, true, includeCorners, result);
  }
}

BoardCell* GetBoardCellWithPieceTypeAtGivenDirection(const BoardCell& boardCell, Direction direction) {
  BoardCell* cell = TryGetBoardCellFromDirection(boardCell.Location(), direction);
  return cell && boardCell.CanLinkAlike(*cell) ? cell : nullptr;
}

// Fills two things: the result with the connected cells, without the starting one, and in each
// visited cell the list of its direct partners. A null control group means no restriction.
void FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(const BoardCell& startingBoardCell,
                                                             BoardCell& controlBoardCell, const BoardCells& ignoreList,
                                                             BoardCells& result, const BoardCells* controlGroup) {
  // Removes the partners left from an earlier search.
  controlBoardCell.NeighbourMergeablePiecesBoardCells.clear();
  for (const Direction direction : Directions8D) {
    const Ref<BoardCell> neighbour = GetBoardCellWithPieceTypeAtGivenDirection(controlBoardCell, direction);
    if (!neighbour || (controlGroup && !Contains(*controlGroup, neighbour))) continue;
    // Recorded before the visited test, so that partners know each other both ways. For A next to
    // B, starting at A, each lists the other, while the result holds only B. Ignored cells are
    // recorded as partners too, but the search does not continue from them.
    controlBoardCell.NeighbourMergeablePiecesBoardCells.push_back(neighbour);
    if (neighbour == &startingBoardCell || Contains(result, neighbour) || Contains(ignoreList, neighbour)) continue;
    result.push_back(neighbour);
    FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(startingBoardCell, *neighbour, ignoreList, result,
                                                            controlGroup);
  }
}

// Looks one step far and appends to the list without clearing it or checking for duplicates.
void GetSameBasicPieceTypeMergeableNeighbors(const BoardCell& controlBoardCell, BoardCells& resultList) {
  for (const Direction direction : Directions8D)
    if (BoardCell* cell = TryGetBoardCellFromDirection(controlBoardCell.Location(), direction);
        cell && controlBoardCell.IsMergeableForBasicPiece(*cell))
      resultList.emplace_back(cell);
}

}  // namespace Game::Common::BoardUtils
