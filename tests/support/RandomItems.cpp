#include "support/RandomItems.h"

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"

namespace {

class RandomItemPlacer {
 public:
  RandomItemPlacer(Level& level, Engine::RandomSource& dice) : _level(level), _dice(dice) {
    for (const auto& meta : MetaManager::GetAllCellMetas())
      if (!BoardUtils::IsBasicPiece(meta->ItemId())) _metas.push_back(meta);
    // Obstacles have most of the rules, so they are drawn more often.
    for (const auto& [id, meta] : MetaManager::ObstacleMetasDict) _metas.insert(_metas.end(), 2, meta);
  }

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
    if (MetaManager::TryGetPieceMeta(meta.ItemId()) && meta.size == Vec2Int(1, 1))
      _level.defaultPieceWeights.push_back({meta.ItemId(), 1});
  }

 private:
  const CellMeta& DrawMeta() { return *_metas[_dice.Range(0, static_cast<int>(_metas.size()))]; }

  // Null unless the cell holds a basic or random piece.
  BoardCellMeta* FreeCellAt(Vec2Int location) const {
    for (const auto& cell : _level.boardCellMetas) {
      const int id = cell->pieceId.value_or(0);
      if (cell->location == location && (BoardUtils::IsBasicPiece(id) || id == static_cast<int>(PieceType::Random)))
        return cell.get();
    }
    return nullptr;
  }

  bool Place(const CellMeta& meta, Vec2Int anchor, std::shared_ptr<CellExtraBase> record) {
    std::vector<BoardCellMeta*> cells;
    for (int x = 0; x < meta.size.x; ++x)
      for (int y = 0; y < meta.size.y; ++y) cells.push_back(FreeCellAt(anchor + Vec2Int(x, y)));
    if (std::ranges::count(cells, nullptr) > 0) return false;
    for (BoardCellMeta* cell : cells) cell->pieceId.reset();
    BoardCellMeta& cell = *cells.front();
    (MetaManager::TryGetPieceMeta(meta.ItemId()) ? cell.pieceId : cell.obstacleId) = meta.ItemId();
    cell.health = _dice.Range(1, std::min(meta.maxHealth, 3) + 1);
    cell.extra = std::move(record);
    return true;
  }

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
    for (int tiles = _dice.Range(1, 8); tiles > 0; --tiles) {
      Place(meta, at, record);
      at = at + Vec2Int{_dice.Range(-1, 2), _dice.Range(-1, 2)};
    }
  }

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

}  // namespace

void AddRandomItems(Level& level, Engine::RandomSource& dice) {
  RandomItemPlacer placer(level, dice);
  for (int count = dice.Range(1, level.boardSize.x * level.boardSize.y / 3 + 2); count > 0; --count) placer.PlaceOne();
  while (dice.Chance(0.5f)) placer.AddFallingBlocker();
}
