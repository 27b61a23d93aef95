/*
 * Estimates what a move is worth from a snapshot of the board. The constructor works out for each
 * active cell what a direct hit and a link passing beside it would score. The scores of links,
 * areas and colours are then mere sums over that table, and BestUseOf chooses the fitting sum for
 * the type of a special piece. Cells that share one hit carry the same owner, by which links and
 * areas avoid counting a large item several times. The table does not follow the board, so a
 * changed board needs a new object.
 */
#include "app/debug/autoplay/MoveScores.h"

#include <algorithm>

#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "board/items/ItemTypeMapped.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/racks/BottleHolderBottle.h"
#include "board/obstacles/racks/BottleHolderObstacle.h"
#include "board/obstacles/racks/LightPanelLightPiece.h"
#include "board/obstacles/racks/LightPanelObstacle.h"
#include "board/obstacles/racks/RackColors.h"
#include "board/obstacles/racks/TntBoxDynamite.h"
#include "board/obstacles/racks/TntBoxObstacle.h"
#include "board/pieces/Piece.h"
#include "foundation/utils/Lists.h"

namespace {

// Only the proportions matter. Five pieces that nobody needs add up to 0.5, which is less than a
// single hit on an ordinary blocker at 0.8.
constexpr float AnyPiece = 0.1f, WantedPiece = 1, AnyBlocker = 0.8f, WantedBlocker = 3, BelowBird = 1.5f;
constexpr float UsefulBlocker = 2;    // its hits set off something that helps
constexpr float UrgentBlocker = 5;    // it recovers or spreads unless it is hit in this turn
constexpr float NewSpecialPiece = 3;  // for each length that earns a stronger one
constexpr float PreparedCombo = 2;    // the new special piece lies beside another one
constexpr float PropellerCharge = 0.5f;

// The position in this list is the colour index used in CellScore::Color and CellScore::Nearby, so
// its length must match LinkColors.
constexpr PieceType LinkTypes[] = {PieceType::Green, PieceType::Yellow, PieceType::Blue,
                                   PieceType::Red,   PieceType::Purple, PieceType::CoinPiece};

bool IsWanted(int itemId) {
  const LevelManager& levels = *LevelManager::Instance();
  const Level& level = *levels.CurrentLevel();
  if (level.IsBonus()) return level.IsInMissionTargets(itemId);
  return levels.IsAnyActiveMissionWithItem(itemId);
}

bool IsBird(const Cell& item) {
  return item.ItemId() == static_cast<int>(PieceType::Bird) || item.ItemId() == static_cast<int>(PieceType::LargeBird);
}

// Racks accept every hit, but lose a part only to its own colour or at its own cell.
bool LosesHealth(const BoardCell& cell, DamageType type) {
  const Cell* item = cell.Cell.Get();
  if (!item || !item->CanTakeDamage(type, -1, true)) return false;
  // Racks are obstacles, so for anything else the item's own answer is enough.
  if (!cell.IsObstacle()) return true;
  if (const auto* holder = dynamic_cast<const BottleHolderObstacle*>(item))
    return RackColors::FindPartToHit(holder->Bottles(), type);
  if (const auto* box = dynamic_cast<const TntBoxObstacle*>(item))
    return RackColors::FindPartToHit(box->Dynamites(), type);
  if (const auto* panel = dynamic_cast<const LightPanelObstacle*>(item)) {
    // A panel is judged by the bulb in this very cell. Without one, or when its health is used up,
    // the hit is worth nothing.
    const LightPanelLightPiece* bulb = panel->BulbAt(cell.Location());
    return bulb && bulb->CurrentHealth > 0;
  }
  return true;
}

// The first case that fits decides. Special pieces score 1, basic pieces and coins 1 or 0.1, and
// whatever is left is rated as a blocker.
float ScoreOfItem(const Cell& item, const Piece* piece) {
  if (piece && piece->IsSpecial) return WantedPiece;
  if (piece && piece->IsBasicOrCoin()) {
    const bool opensCurtain =
        LevelManager::Instance()->CurrentLevel()->HasAnyItemWithMissionTarget(piece->GetPieceType());
    return opensCurtain || IsWanted(item.ItemId()) ? WantedPiece : AnyPiece;
  }
  const CellMeta& meta = *item.CellMeta();
  // A blocker also counts as wanted for what it carries or spawns, even if no mission names the
  // blocker itself.
  const bool isWanted =
      IsWanted(item.ItemId()) || IsWanted(item.CarriedCellId) || (meta.isItemSpawner && IsWanted(meta.spawnedItemId));
  // While undamaged it scores 2, below the 3 of other wanted blockers, because one hit alone may
  // be lost again. Once damaged it rises to 5, so that the follow-up hit takes precedence.
  if (isWanted && piece && item.IsTurnBasedItem()) return piece->IsDamaged() ? UrgentBlocker : UsefulBlocker;
  switch (static_cast<ItemTypeMapped>(item.ItemId())) {
    case ItemTypeMapped::OI: return UrgentBlocker;
    case ItemTypeMapped::EP:
    case ItemTypeMapped::OPS:
    case ItemTypeMapped::ORS:
    case ItemTypeMapped::OT: return isWanted ? WantedBlocker : UsefulBlocker;
    default: return isWanted ? WantedBlocker : AnyBlocker;
  }
}

// The cell whose hit this cell shares.
Vec2Int OwnerOf(const BoardCell& cell) {
  // A hiding shield takes the hit in place of what lies under it, so its location is the owner. An
  // item that cannot be hit through several cells at once answers with its own location, which
  // gives all its cells the same owner.
  if (cell.HasAnyHidingShield()) return cell.GetShieldHighestPriority()->Location;
  const Cell* item = cell.Cell.Get();
  return item && !item->CanTakeDamageOtherCellAtSameTime(item) ? item->Location : cell.Location();
}

}  // namespace

MoveScores::MoveScores()
    : _size(BoardUtils::GetColumnCount(), BoardUtils::GetRowCount()),
      _cells(static_cast<std::size_t>(_size.x * _size.y)),
      _highestBird(static_cast<std::size_t>(_size.x), -1) {
  // The birds need a pass of their own, because OfHit compares each cell with the highest bird of
  // its column while the second pass fills in the scores.
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (const Vec2Int at = cell->Location(); cell->Cell && IsBird(*cell->Cell) && IsWanted(cell->Cell->ItemId()))
      _highestBird[at.x] = std::max(_highestBird[at.x], at.y);

  for (const auto& cell : BoardUtils::AllBoardCells) {
    if (!cell->IsActive()) continue;
    const Vec2Int at = cell->Location();
    CellScore& score = _cells[IndexOf(at)];
    score.Owner = IndexOf(OwnerOf(*cell));
    // One damage type stands for all direct hits here, those of links as well as those of special
    // pieces.
    score.Direct = OfHit(*cell, DamageType::SpecialPieceBomb);
    // A piece under a hiding shield can be neither linked nor fired, so its cell is rated like a
    // blocker.
    const Piece* piece = cell->HasAnyHidingShield() ? nullptr : cell->Piece();
    if (piece && piece->IsBasicOrCoin()) {
      score.Color = static_cast<int>(std::ranges::find(LinkTypes, piece->GetPieceType()) - LinkTypes);
      // Linkable pieces get no nearby scores and are not entered as neighbours, since a link that
      // passes beside them does not hit them.
      continue;
    }
    for (int color = 0; color < LinkColors; ++color)
      score.Nearby[color] = OfHit(*cell, BoardUtils::GetNearbyDamageTypeFromPieceType(LinkTypes[color]));
    // The cell enters itself in the lists of the cells around it, so that a link finds from its
    // own cells what it hits. Only cells that share an edge count, although links may also run
    // diagonally.
    for (const Vec2Int step : {Vec2Int(1, 0), Vec2Int(-1, 0), Vec2Int(0, 1), Vec2Int(0, -1)}) {
      const Vec2Int next = at + step;
      if (next.x < 0 || next.y < 0 || next.x >= _size.x || next.y >= _size.y) continue;
      _cells[IndexOf(next)].Neighbours.push_back(IndexOf(at));
      _cells[IndexOf(next)].IsBesideSpecial |= piece && piece->IsSpecial;
    }
  }
}

float MoveScores::OfHit(const BoardCell& cell, DamageType type) const {
  float score = 0;
  // Clearing a cell below a wanted bird brings the bird down. An unwanted blocker there scores 0.8
  // + 1.5 = 2.3. In a column without such a bird the row is -1, and no cell lies below it.
  const float clearsWay = cell.Location().y < _highestBird[cell.Location().x] ? BelowBird : 0;
  const Shield* shield = cell.GetShieldHighestPriority();
  if (shield && cell.HasAnyHidingShield()) {
    if (!shield->CanTakeDamage(type, -1, true)) return 0;
    // The hidden item is not hit yet, so it does not add its own score. It raises the shield from
    // 0.8 to 3 if it is worth at least 2 itself, which a wanted basic piece with its 1 is not.
    const bool hidesTarget = cell.Cell && ScoreOfItem(*cell.Cell, cell.Piece()) >= UsefulBlocker;
    return clearsWay + (IsWanted(shield->ItemId()) || hidesTarget ? WantedBlocker : AnyBlocker);
  }
  if (!LosesHealth(cell, type)) return 0;
  // A shield that hides nothing is scored on top of the item. When it is wanted and lies on an
  // unneeded piece, the sum is 3 + 0.1 = 3.1.
  if (shield && IsWanted(shield->ItemId())) score += cell.IsObstacle() ? UsefulBlocker : WantedBlocker;
  return score + clearsWay + ScoreOfItem(*cell.Cell, cell.Piece());
}

// Entry i of `_steps` holds the score and the number of owners hit after i + 1 cells. A link of n
// cells cuts the list to n - 1 entries and adds only its last cell, so going from cells 1-2-3 to
// 1-2-4 reuses the entry of 1-2. The link must not be empty, as size() - 1 would wrap around, and
// its last cell must hold a linkable piece, whose colour is used as an index.
float MoveScores::OfLink(const Strategies::Move& link) {
  _steps.resize(link.size() - 1);
  Step step = _steps.empty() ? Step() : _steps.back();
  // Owners are appended in the order of the cells, so shrinking the list to the count of the
  // prefix forgets just those of the dropped cells.
  _hitOwners.resize(step.HitCount);
  const CellScore& last = _cells[IndexOf(link.back())];
  step.Score += last.Direct;
  for (const int index : last.Neighbours) {
    const CellScore& beside = _cells[index];
    // A blocker that touches several cells of the link is hit once and scores once.
    if (beside.Nearby[last.Color] == 0 || Game::Common::Contains(_hitOwners, beside.Owner)) continue;
    _hitOwners.push_back(beside.Owner);
    step.Score += beside.Nearby[last.Color];
  }
  step.HitCount = _hitOwners.size();
  _steps.push_back(step);

  float special = 0;
  // The rewards add up: a link that reaches two of the lengths gets 3 + 3 = 6. This part depends
  // on the whole length and is therefore kept out of `_steps`. The combo bonus looks at the last
  // cell, where the new piece is taken to appear.
  for (const BoardUtils::LinkReward& reward : _linkRewards)
    if (std::ssize(link) >= reward.Length) special += NewSpecialPiece;
  return step.Score + special + (special > 0 && last.IsBesideSpecial ? PreparedCombo : 0);
}

// A radius of -1 leaves that part out.
float MoveScores::OfArea(Vec2Int center, int squareRadius, int rowRadius, int columnRadius) const {
  float score = 0;
  std::vector<bool> isHit(_cells.size());
  for (int x = 0; x < _size.x; ++x)
    for (int y = 0; y < _size.y; ++y) {
      const int across = std::abs(x - center.x), up = std::abs(y - center.y);
      // One condition covers all shapes. Radii of 2, -1, -1 give a square of 5 by 5 cells, -1, 0,
      // -1 the whole row, and 2, 0, 0 the square together with the row and the column.
      const bool isReached = std::max(across, up) <= squareRadius || up <= rowRadius || across <= columnRadius;
      const CellScore& cell = _cells[IndexOf({x, y})];
      // The centre is the special piece itself and earns nothing. A box that covers four reached
      // cells adds its score once, by its owner.
      if (!isReached || cell.Direct == 0 || isHit[cell.Owner] || across + up == 0) continue;
      isHit[cell.Owner] = true;
      score += cell.Direct;
    }
  return score;
}

float MoveScores::OfColor(int color) const {
  float score = 0;
  for (const CellScore& cell : _cells) {
    if (cell.Color != color) continue;
    score += cell.Direct;
    // Halving replaces the check of owners: a neighbour worth 3 that touches two pieces of the
    // colour adds 1.5 twice.
    for (const int index : cell.Neighbours) score += _cells[index].Nearby[color] / 2;  // several may share a neighbour
  }
  return score;
}

// A special piece beside another one is rated as a combo before its own type is looked at. Types
// that none of the conditions names reach the colour search at the end.
std::pair<Strategies::Move, float> MoveScores::BestUseOf(const Piece& special) const {
  const Vec2Int at = special.Location;
  const PieceType type = special.GetPieceType();
  // A tap also fires the special pieces beside it, as a combo that covers about a cross of three lines.
  if (_cells[IndexOf(at)].IsBesideSpecial) return {{at}, OfArea(at, 2, 0, 0) + WantedBlocker};

  if (type == PieceType::RocketHorizontal) return {{at}, OfArea(at, -1, 0, -1) + PropellerCharge};
  if (type == PieceType::RocketVertical) return {{at}, OfArea(at, -1, -1, 0) + PropellerCharge};
  if (type == PieceType::Bomb) return {{at}, OfArea(at, 2, -1, -1) + PropellerCharge};
  if (type == PieceType::Propeller) {
    // It flies to a good target anywhere, which is worth more than one that a link reaches anyway.
    const float target = std::ranges::max(_cells, {}, &CellScore::Direct).Direct;
    // The cells around the start count half, so the target decides. With 1.2 around it and a
    // target of 3 the score is 0.6 + 3 + 0.5 = 4.1.
    return {{at}, OfArea(at, 1, -1, -1) / 2 + target + PropellerCharge};
  }

  // A rainbow blaster takes the colour of the piece that it is linked with.
  std::pair<Strategies::Move, float> best{{at}, 0};
  // i runs through the block of 3 by 3 cells: i / 3 - 1 is the step across and i % 3 - 1 the step
  // up, so 5 means (0, 1), the cell above.
  for (int i = 0; i < 9; ++i) {
    const Vec2Int next = at + Vec2Int(i / 3 - 1, i % 3 - 1);
    if (next.x < 0 || next.y < 0 || next.x >= _size.x || next.y >= _size.y) continue;
    const int color = _cells[IndexOf(next)].Color;
    // The first of equally good colours is kept. With no colour beside it the piece remains a tap
    // worth 0, which BestMove still prefers to no move, since it starts from -1.
    if (color == -1 || OfColor(color) <= best.second) continue;
    best = {type == PieceType::RainbowBlaster ? Strategies::Move{at, next} : Strategies::Move{at}, OfColor(color)};
  }
  return best;
}
