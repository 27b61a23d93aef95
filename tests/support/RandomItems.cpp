/*
 * Changes the cell records and piece weights of a level before it is built into a board. Decorator
 * adds teleports, large things and shields, while RandomItemPlacer swaps basic or random pieces
 * for other items. Both look cells up by location and skip what does not fit, so a level usually
 * gets fewer additions than were drawn. Features must be added before items, because Decorator
 * overwrites cells without looking at multi-cell items. All choices come from the dice of the
 * caller.
 */
#include "support/RandomItems.h"

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/items/NavigationMeta.h"
#include "board/level/Level.h"
#include "foundation/utils/Lists.h"

namespace {

auto FindCell(const Level& level, Vec2Int location) {
  return std::ranges::find(level.boardCellMetas, location, [](const auto& cell) { return cell->location; });
}

class RandomItemPlacer {
 public:
  // Collects the items to draw from. Each obstacle gets two entries on top of the one it may have
  // from the first loop, so it can come up three times as often as a piece.
  RandomItemPlacer(Level& level, Engine::RandomSource& dice) : _level(level), _dice(dice) {
    for (const auto& meta : MetaManager::GetAllCellMetas())
      if (!BoardUtils::IsBasicPiece(meta->ItemId())) _metas.push_back(meta);
    // Obstacles have most of the rules, so they are drawn more often.
    for (const auto& [id, meta] : MetaManager::ObstacleMetasDict) _metas.insert(_metas.end(), 2, meta);
  }

  // Makes a single attempt. If the item does not fit at the drawn anchor, nothing is placed and no
  // other anchor is tried.
  void PlaceOne() {
    const CellMeta& meta = DrawMeta();
    const Vec2Int anchor{_dice.Range(0, _level.boardSize.x), _dice.Range(0, _level.boardSize.y)};
    switch (static_cast<ObstacleType>(meta.ItemId())) {
      case ObstacleType::RoadBlock: return PlaceRoadBlock(meta, anchor);
      case ObstacleType::Soil: return PlaceSoil(meta, anchor);
      default: Place(meta, anchor, DrawRecord(meta));
    }
  }

  void AddFallingBlocker() {
    const CellMeta& meta = DrawMeta();
    // Only pieces of one cell are let in from above. Another draw adds nothing, and an item drawn
    // twice gets two entries.
    if (MetaManager::TryGetPieceMeta(meta.ItemId()) && meta.size == Vec2Int(1, 1))
      _level.defaultPieceWeights.push_back({meta.ItemId(), 1});
  }

 private:
  const CellMeta& DrawMeta() { return *_metas[_dice.Range(0, static_cast<int>(_metas.size()))]; }

  // Null unless the cell holds a basic or random piece.
  BoardCellMeta* FreeCellAt(Vec2Int location) const {
    const auto cell = FindCell(_level, location);
    // A location outside the board counts as id 0, like a cell without a piece. That id must be
    // neither basic nor random, since the end iterator would be read otherwise.
    const int id = cell == _level.boardCellMetas.end() ? 0 : (*cell)->pieceId.value_or(0);
    return BoardUtils::IsBasicPiece(id) || id == static_cast<int>(PieceType::Random) ? cell->get() : nullptr;
  }

  // Collects all covered cells before changing one, so a failed placement leaves the level as it
  // was. The cell at the anchor comes first and carries the id, health and record; the others just
  // lose their piece.
  bool Place(const CellMeta& meta, Vec2Int anchor, std::shared_ptr<CellExtraBase> record) {
    std::vector<BoardCellMeta*> cells;
    for (int x = 0; x < meta.size.x; ++x)
      for (int y = 0; y < meta.size.y; ++y) cells.push_back(FreeCellAt(anchor + Vec2Int(x, y)));
    if (std::ranges::count(cells, nullptr) > 0) return false;
    for (BoardCellMeta* cell : cells) cell->pieceId.reset();
    BoardCellMeta& cell = *cells.front();
    (MetaManager::TryGetPieceMeta(meta.ItemId()) ? cell.pieceId : cell.obstacleId) = meta.ItemId();
    // Health is at least 1 and at most 3: a maximum of 5 gives 1 to 3, a maximum of 2 gives 1 or
    // 2.
    cell.health = _dice.Range(1, std::min(meta.maxHealth, 3) + 1);
    cell.extra = std::move(record);
    return true;
  }

  // The placed cell shares this record, so the length counted after Place still reaches it. The
  // block grows from the anchor in one direction, with a chance of 80 percent for each further
  // cell, and ends at the first cell that is not free.
  void PlaceRoadBlock(const CellMeta& meta, Vec2Int anchor) {
    const auto record = std::make_shared<RoadBlockObstacleExtra>();
    record->direction = static_cast<Direction>(_dice.Range(0, 4));
    if (!Place(meta, anchor, record)) return;
    const Vec2Int step = RoadBlockObstacleExtra::GetDirectionMultiplier(record->direction);
    for (Vec2Int at = anchor + step; FreeCellAt(at) && _dice.Chance(0.8f); at = at + step) {
      FreeCellAt(at)->pieceId.reset();
      ++record->length;
    }
  }

  void PlaceSoil(const CellMeta& meta, Vec2Int at) {
    const auto record = std::make_shared<SoilObstacleExtraBase>();
    record->soilGroupId = _dice.Range(0, 2);
    // Takes a random walk of 1 to 7 tiles, diagonal steps included, that share one record. A step
    // back onto a tile or off the board places nothing but uses up its turn, so the patch can be
    // smaller or have gaps.
    for (int tiles = _dice.Range(1, 8); tiles > 0; --tiles) {
      Place(meta, at, record);
      at = at + Vec2Int{_dice.Range(-1, 2), _dice.Range(-1, 2)};
    }
  }

  // Draws 1 to 3 colors, repeats allowed. The cast relies on the part colors having the same
  // numbers as the five piece types from Green on.
  template <class PartColor>
  std::vector<PartColor> DrawColors() {
    std::vector<PartColor> colors(_dice.Range(1, 4));
    for (PartColor& color : colors)
      color = static_cast<PartColor>(static_cast<int>(PieceType::Green) + _dice.Range(0, 5));
    return colors;
  }

  // Some obstacles that take a record get none.
  std::shared_ptr<CellExtraBase> DrawRecord(const CellMeta& meta) {
    if (_dice.Chance(0.15f)) return nullptr;
    const auto type = static_cast<ObstacleType>(meta.ItemId());
    if (type == ObstacleType::Cage) {
      const auto record = std::make_shared<CageObstacleExtra>();
      // The content can be any drawn item, even another cage, as neither kind nor size is checked.
      record->itemType = _dice.Chance(0.2f) ? static_cast<int>(PieceType::Random) : DrawMeta().ItemId();
      record->CellExtraHealth = _dice.Range(1, record->CellExtraMaxHealth() + 1);
      return record;
    }
    if (type == ObstacleType::BottleHolder) {
      const auto record = std::make_shared<BottleHolderObstacleExtra>();
      record->bottles = DrawColors<BottleColor>();
      return record;
    }
    if (type == ObstacleType::TntBox) {
      const auto record = std::make_shared<TntBoxObstacleExtra>();
      record->dynamites = DrawColors<DynamiteColor>();
      return record;
    }
    return nullptr;
  }

  Level& _level;
  Engine::RandomSource& _dice;
  std::vector<Shared<CellMeta>> _metas;
};

// Adds features to a level that has only one-cell items so far. A feature that does not fit is skipped.
class Decorator {
 public:
  Decorator(Level& level, Engine::RandomSource& dice) : _level(level), _dice(dice) {}

  // Most teleports lead from the bottom of one column to the top of another. `columns` gives their order, which
  // prevents cycles.
  void AddTeleport(int pairId, const std::vector<int>& columns) {
    // Since from is smaller than to, each teleport leads to a later column in the shared order.
    // With columns {2, 0, 1}, from 0 and to 2, it leads from column 2 to column 1. The board needs
    // at least two columns.
    const int to = Draw(1, _level.boardSize.x), from = Draw(0, to), height = _level.boardSize.y;
    // Two times in three the entrance is in the bottom row and the exit in the top row; otherwise
    // the row is random.
    BoardCellMeta& entrance = At({columns[static_cast<std::size_t>(from)], Draw(0, 3) ? 0 : Draw(0, height)});
    BoardCellMeta& exit = At({columns[static_cast<std::size_t>(to)], Draw(0, 3) ? height - 1 : Draw(0, height)});
    // A cell can belong to one teleport only, so a second pair that meets it is dropped whole.
    if (!entrance.isActive || !exit.isActive || entrance.navigationId.value_or(0) || exit.navigationId.value_or(0))
      return;
    entrance.navigationId = static_cast<int>(NavigationType::TeleportIn);
    exit.navigationId = static_cast<int>(NavigationType::TeleportOut);
    entrance.navigationPairId = exit.navigationPairId = pairId;
  }

  void AddLargeThing() {
    // The anchor stays one short of the last column and row, because At does not check that the
    // other three cells exist.
    const Vec2Int anchor{Draw(0, _level.boardSize.x - 1), Draw(0, _level.boardSize.y - 1)};
    const std::vector<Vec2Int> square{anchor, anchor + Vec2Int(1, 0), anchor + Vec2Int(0, 1), anchor + Vec2Int(1, 1)};
    for (const Vec2Int place : square)
      if (!At(place).isActive || Game::Common::Contains(_covered, place)) return;
    // The square is remembered for clouds too, which keeps later large things from overlapping it.
    _covered.insert(_covered.end(), square.begin(), square.end());
    const int kind = Draw(0, 4);
    if (kind == 0) return At(anchor).shieldInfos.push_back({ShieldType::LargeCloud, 1, nullptr});
    // Clears all four cells, then only the anchor gets the id. The zeros also keep
    // RandomItemPlacer away from the square.
    for (const Vec2Int place : square) At(place).pieceId = At(place).obstacleId = 0;
    if (kind == 1) {
      At(anchor).obstacleId = static_cast<int>(ObstacleType::LargeBox);
      At(anchor).health = Draw(1, 3);
    } else {
      At(anchor).pieceId = static_cast<int>(PieceType::LargeBird);
    }
  }

  // Each further shield has a chance of one in ten, so about one active cell in a hundred gets two
  // or more.
  void AddShields() {
    constexpr ShieldType kinds[] = {ShieldType::Bubble, ShieldType::Cloud, ShieldType::Grass};
    for (const auto& cell : _level.boardCellMetas)
      while (cell->isActive && Draw(0, 10) == 0) cell->shieldInfos.push_back({kinds[Draw(0, 3)], Draw(1, 3), nullptr});
  }

 private:
  BoardCellMeta& At(Vec2Int place) { return **FindCell(_level, place); }

  int Draw(int from, int to) { return _dice.Range(from, to); }

  Level& _level;
  Engine::RandomSource& _dice;
  std::vector<Vec2Int> _covered;
};

}  // namespace

void AddRandomFeatures(Level& level, Engine::RandomSource& dice) {
  std::vector<int> columns;
  for (int x = 0; x < level.boardSize.x; ++x) columns.push_back(x);
  // Shuffled once for all pairs: teleports that follow different orders could form a cycle
  // together.
  dice.Shuffle(columns);
  Decorator decorator(level, dice);
  for (int pair = dice.Range(0, 5); pair > 0; --pair) decorator.AddTeleport(pair, columns);
  for (int things = dice.Range(0, 5); things > 0; --things) decorator.AddLargeThing();
  decorator.AddShields();
}

void AddRandomItems(Level& level, Engine::RandomSource& dice) {
  RandomItemPlacer placer(level, dice);
  // The number of attempts grows with the board: 1 to 28 on nine by nine cells, 1 to 4 on three by
  // three.
  for (int count = dice.Range(1, level.boardSize.x * level.boardSize.y / 3 + 2); count > 0; --count) placer.PlaceOne();
  while (dice.Chance(0.5f)) placer.AddFallingBlocker();
}
