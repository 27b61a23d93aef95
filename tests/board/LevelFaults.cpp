/*
 * Checks a level record against the design rules and returns the broken ones as short sentences;
 * an empty set means that none was found. The checks build on each other: covering the cells with
 * items comes first, since shields, birds and refilling look up what stands where. Shields then
 * tell which cells are hidden, and teleports tell which column feeds which. Levels in which items
 * are connected in pairs leave early, after a few rules of their own.
 */
#include "board/LevelFaults.h"

#include <map>

#include "board/grid/LinkRules.h"
#include "board/items/ItemTypeMapped.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/level/LevelJson.h"
#include "foundation/utils/Lists.h"

namespace {

// Checks one level against the design rules in docs/levels.md.
class FaultFinder {
 public:
  explicit FaultFinder(const Level& level) : _level(level) {}

  // Call this once for each finder. The maps are not emptied, so a second run would take every
  // item for one that overlaps itself.
  std::set<std::string> Find() {
    Require(_level.boardSize == Vec2Int(8, 11), "the frame is not 8 x 11");
    CheckMissions();
    if (_level.IsConnectItems()) {
      CheckPairs();
      return _faults;
    }
    Require(_level.maxMoveCount >= 13 && _level.maxMoveCount <= 40, "the moves are not 13 to 40");
    CheckWeights();
    CheckHelp();
    CheckRandomGroups();
    // This pass has to end before the next begins: a large item or an arm may cover cells that
    // come later in the list.
    for (const auto& cell : _level.boardCellMetas) CheckItem(*cell);
    for (const auto& cell : _level.boardCellMetas) {
      // CheckItem skips codes without data, so an unknown code leaves its cell uncovered and is
      // reported here.
      Require(!cell->isActive || _items.contains(Key(cell->location)), "a cell is empty or its code is unknown");
      CheckRack(*cell);
      CheckShields(*cell);
      CheckBird(*cell);
      CheckRocketSpawner(*cell);
    }
    // This notes the feeding columns that CheckRefilling follows.
    CheckTeleports();
    CheckRefilling();
    CheckFirstLink();
    return _faults;
  }

 private:
  using enum ItemTypeMapped;
  using Place = std::pair<int, int>;
  // Exactly 12 cells are still accepted.
  static constexpr int MostCellsCutOff = 12;

  static Place Key(Vec2Int place) { return {place.x, place.y}; }
  static int Id(ItemTypeMapped code) { return static_cast<int>(code); }
  // The piece goes first, then the obstacle; 0 stands for a cell with neither.
  static int ItemOf(const BoardCellMeta& cell) { return cell.pieceId.value_or(cell.obstacleId.value_or(0)); }
  // Compares a range of ids, so no other item may have an id between these two ends. The next
  // function relies on the same.
  static bool IsBasic(int id) { return id >= Id(G) && id <= Id(P); }
  static bool IsRandom(int id) { return id >= Id(X) && id <= Id(XE); }

  // A broken rule does not stop the search, and a sentence that applies to several cells appears
  // once.
  void Require(bool isKept, const char* fault) {
    if (!isKept) _faults.insert(fault);
  }

  // Null for a hole and outside the frame.
  const BoardCellMeta* At(Vec2Int place) const {
    // The bounds come first, so that a place such as (-1, 0) never reaches the lookup.
    if (place.x < 0 || place.y < 0 || place.x >= _level.boardSize.x || place.y >= _level.boardSize.y) return nullptr;
    const BoardCellMeta* cell = _level.GetBoardCellMeta(place.x, place.y).get();
    return cell->isActive ? cell : nullptr;
  }

  // The obstacle that stands in the cell or reaches into it.
  Shared<CellMeta> ObstacleAt(Vec2Int place) const {
    // Each place leads to the cell that owns it, so all four cells of a 2 x 2 obstacle give the
    // same data. A piece gives null.
    const auto item = _items.find(Key(place));
    return item != _items.end() && item->second->obstacleId ? MetaManager::TryGetCellMeta(ItemOf(*item->second))
                                                            : Shared<CellMeta>();
  }

  bool Spawns(int id) const {
    // A piece listed with weight 0 does not fall in. Only the default weights count here, not
    // those of single columns.
    return std::ranges::any_of(_level.defaultPieceWeights,
                               [id](const PieceWeight& weight) { return weight.pieceId == id && weight.weight > 0; });
  }

  void CheckWeights() {
    std::set<int> colors;
    for (const PieceWeight& weight : _level.defaultPieceWeights) {
      Require(static_cast<bool>(MetaManager::TryGetPieceMeta(weight.pieceId)), "a weight is not that of a piece");
      if (IsBasic(weight.pieceId) && weight.weight > 0) colors.insert(weight.pieceId);
    }
    Require(colors.size() >= 3, "fewer than three colours fall in");
  }

  // After losses in a row special pieces fall in on hard levels, and everything else in its usual share.
  void CheckHelp() {
    const bool isHard = _level.difficulty == LevelDifficulty::H || _level.difficulty == LevelDifficulty::VH;
    Require(_level.isActiveLoseStreakManipulation == isHard, "hard levels alone help after losses");
    // A hard level without the help has been reported above, and its remaining settings are not
    // examined.
    if (!isHard || !_level.isActiveLoseStreakManipulation) return;
    Require(_level.loseStreakActivateCount == 3, "the help does not begin after three losses");
    bool isSound = AddsSpecialPieces(_level.defaultPieceWeights, _level.loseStreakPieceWeights);
    // A column that uses the default weights is covered by the line above; one with weights of its
    // own must keep them in the same way.
    for (const ColumnRule& rule : _level.columnRules)
      isSound &= rule.useDefault || AddsSpecialPieces(rule.pieceWeights, rule.loseStreakPieceWeights);
    Require(isSound, "the help is not that special pieces fall in as well");
  }

  static bool AddsSpecialPieces(const std::vector<PieceWeight>& usual, const std::vector<PieceWeight>& helped) {
    const auto isSame = [](const PieceWeight& a, const PieceWeight& b) {
      return a.pieceId == b.pieceId && a.weight == b.weight && a.willZero == b.willZero;
    };
    // Finds where the two lists part. The usual list must come first and unchanged, followed by at
    // least one special piece with a positive weight. G:1,Y:1 may become G:1,Y:1 and a bomb, but
    // an equal list adds nothing, and a changed or reordered weight ends the match too early.
    const auto [missing, added] = std::ranges::mismatch(usual, helped, isSame);
    return missing == usual.end() && added != helped.end() &&
           std::all_of(added, helped.end(), [](const PieceWeight& weight) {
             return BoardUtils::IsSpecialPiece(weight.pieceId) && weight.weight > 0;
           });
  }

  void CheckRandomGroups() {
    for (const auto& [group, excluded] : _level.excludedRandomsDict) {
      // IsRandom also accepts X, but exclusions belong only to the groups from XA to XE.
      Require(group >= Id(XA) && group <= Id(XE), "colours are excluded from an unknown random group");
      std::set<int> left{Id(G), Id(Y), Id(B), Id(R), Id(P)};
      for (const int color : excluded.values) left.erase(color);
      Require(!left.empty(), "a random group has no colour left");
    }
  }

  void Cover(const BoardCellMeta& owner, Vec2Int place) {
    const BoardCellMeta* cell = At(place);
    // The place is entered last, once it is known to lie on an active cell that is empty or the
    // owner's own. The insertion itself fails if another item already covers the place.
    const bool isFree = cell && (cell == &owner || ItemOf(*cell) == 0) && _items.emplace(Key(place), &owner).second;
    Require(isFree, "a large item or an arm covers a cell that is not empty");
  }

  void CheckItem(const BoardCellMeta& cell) {
    // Random codes take up one cell and are covered without a lookup of their data.
    if (IsRandom(ItemOf(cell))) return Cover(cell, cell.location);
    const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(ItemOf(cell));
    if (!meta) return;
    // The cell that names an item is its lower left corner: a 2 x 2 item at (3, 4) also covers (4,
    // 4), (3, 5) and (4, 5).
    for (int x = 0; x < meta->size.x; ++x)
      for (int y = 0; y < meta->size.y; ++y) Cover(cell, cell.location + Vec2Int(x, y));
    if (const auto* arm = dynamic_cast<const RoadBlockObstacleExtra*>(cell.extra.get())) {
      const Vec2Int way = RoadBlockObstacleExtra::GetDirectionMultiplier(arm->direction);
      // Begins at 1 because the loops above have covered the block itself; a length of 3 takes
      // three more cells.
      for (int step = 1; step <= arm->length; ++step) Cover(cell, cell.location + Vec2Int(way.x * step, way.y * step));
    }
  }

  void CheckRack(const BoardCellMeta& cell) {
    std::vector<int> colors;
    if (ItemOf(cell) == Id(OBH)) {
      if (const auto* holder = dynamic_cast<const BottleHolderObstacleExtra*>(cell.extra.get()))
        for (const BottleColor color : holder->bottles) colors.push_back(static_cast<int>(color));
      Require(!colors.empty() && colors.size() <= 6, "a holder has not 1 to 6 bottles");
    } else if (ItemOf(cell) == Id(OT)) {
      if (const auto* box = dynamic_cast<const TntBoxObstacleExtra*>(cell.extra.get()))
        for (const DynamiteColor color : box->dynamites) colors.push_back(static_cast<int>(color));
      // The spots are counted before the zeros, which mark empty spots, are removed. One colour
      // and seven zeros pass, and so do three colours alone, but one colour and one zero fail,
      // since a list with empty spots must name all eight.
      const std::size_t spots = colors.size(), emptySpots = std::erase(colors, 0);
      Require(!colors.empty() && (emptySpots > 0 ? spots == 8 : spots <= 8), "a TNT box has not 1 to 8 dynamites");
    } else if (ItemOf(cell) == Id(OLP)) {
      const auto* panel = dynamic_cast<const LightPanelObstacleExtra*>(cell.extra.get());
      Require(panel && panel->LightPanelInfoDictionary.size() == 4 && panel->IsValidInput(),
              "a light panel has not four valid bulbs");
    }
    // Bottle and dynamite colours have the ids of pieces, so they can be looked up among the
    // weights. Other items leave the list empty.
    for (const int color : colors) Require(Spawns(color), "a rack needs a colour that does not fall in");
  }

  void CheckShields(const BoardCellMeta& cell) {
    for (const ShieldInfo& shield : cell.shieldInfos) {
      const Shared<ShieldMeta> meta = MetaManager::TryGetShieldMeta(shield.shieldType);
      Require(static_cast<bool>(meta), "a shield is unknown");
      if (!meta) continue;
      Vec2Int size = meta->size;
      // A curtain brings its own width and height, which replace the size in the shared data.
      if (const auto* curtain = dynamic_cast<const CurtainShieldExtraBase*>(shield.shieldExtraBase.get())) {
        Require(Spawns(curtain->missionTargetId), "a curtain needs a colour that does not fall in");
        size = {curtain->width, curtain->height};
      }
      for (int x = 0; x < size.x; ++x)
        for (int y = 0; y < size.y; ++y) {
          const Place place = Key(cell.location + Vec2Int(x, y));
          Require(_items.contains(place), "a shield covers a cell without an item");
          // Pieces in these places cannot be part of a link, which CanBeLinked takes into account.
          if (meta->isHideBoardCell) _hidden.insert(place);
        }
    }
  }

  void CheckBird(const BoardCellMeta& bird) {
    if (ItemOf(bird) != Id(Bi) && ItemOf(bird) != Id(LB)) return;
    // A wide bird needs a free way under each of its columns.
    for (int x = 0; x < MetaManager::TryGetCellMeta(ItemOf(bird))->size.x; ++x) {
      int cellsBelow = 0;
      for (int y = 0; y < bird.location.y; ++y) {
        const BoardCellMeta* below = At({bird.location.x + x, y});
        // Holes neither block the way nor count as cells below: a bird with nothing but holes
        // under it is on the lowest cell.
        if (!below) continue;
        ++cellsBelow;
        const Shared<CellMeta> obstacle = ObstacleAt(below->location);
        // A breakable obstacle may lie in the way, since the player can remove it. A cell without
        // a navigation id differs from any number and passes.
        Require((!obstacle || obstacle->isBreakable) && below->navigationId != Id(NTI), "a bird has no way down");
      }
      Require(cellsBelow > 0, "a bird starts on the lowest cell");
    }
  }

  // A spawner that three others hit is full again each time they have fired, so the move would never end.
  void CheckRocketSpawner(const BoardCellMeta& spawner) {
    if (ItemOf(spawner) != Id(ORS)) return;
    // The spawner counts itself, and its row and column are added together, so at most two others
    // may be in line with it.
    const auto inLine = std::ranges::count_if(_level.boardCellMetas, [&](const auto& cell) {
      return ItemOf(*cell) == Id(ORS) &&
             (cell->location.x == spawner.location.x || cell->location.y == spawner.location.y);
    });
    Require(inLine <= 3, "more than three rocket spawners see one another");
  }

  void CheckTeleports() {
    // Both maps use the number of the pair as key; teleports without one share -1. A navigation id
    // other than NTI is taken for an exit.
    std::map<int, std::vector<Vec2Int>> entrances, exits;
    for (const auto& cell : _level.boardCellMetas)
      if (cell->navigationId)
        (cell->navigationId == Id(NTI) ? entrances : exits)[cell->navigationPairId.value_or(-1)].push_back(
            cell->location);
    // Looking up an exit that does not exist adds an empty list. Its size of 0 fails this rule,
    // and the next loop finds nothing to do in it.
    for (const auto& [pair, places] : entrances)
      Require(places.size() == 1 && exits[pair].size() == 1, "a teleport has not one entrance and one exit");
    for (const auto& [pair, places] : exits) {
      Require(entrances.contains(pair), "a teleport has not one entrance and one exit");
      for (const Vec2Int exit : places) {
        // New pieces enter the column at the exit, so a cell above it would not be reached from
        // there.
        for (int y = exit.y + 1; y < _level.boardSize.y; ++y)
          Require(!At({exit.x, y}), "a cell lies above the exit of a teleport");
        if (entrances.contains(pair)) _feeders[exit.x] = entrances[pair].front();
      }
    }
  }

  // The obstacles on the way of new pieces to a cell, which may lead through teleports.
  std::vector<Shared<CellMeta>> ObstaclesBefore(Vec2Int place) {
    std::vector<Shared<CellMeta>> obstacles;
    // Climbs from the cell to the top of its column, then goes on from the entrance that feeds
    // this column. A way without a circle visits a column once, so on 8 columns a ninth step would
    // have to repeat one.
    for (int columns = 0; columns < _level.boardSize.x; ++columns) {
      // A tall obstacle is listed once for each row it fills, which is harmless: the caller asks
      // only whether there are any and whether they can be broken.
      for (int y = place.y; y < _level.boardSize.y; ++y)
        if (const Shared<CellMeta> obstacle = ObstacleAt({place.x, y})) obstacles.push_back(obstacle);
      if (!_feeders.contains(place.x)) return obstacles;
      place = _feeders[place.x];
    }
    Require(false, "teleports feed each other in a circle");
    return obstacles;
  }

  void CheckRefilling() {
    int cutOff = 0;
    for (const auto& cell : _level.boardCellMetas) {
      if (!cell->pieceId) continue;
      const std::vector<Shared<CellMeta>> obstacles = ObstaclesBefore(cell->location);
      for (const Shared<CellMeta>& obstacle : obstacles) Require(obstacle->isBreakable, "a cell is never refilled");
      // Adds 0 or 1, so a cell counts once however many obstacles are in its way.
      cutOff += !obstacles.empty() && CanBeLinked(*cell);
    }
    Require(cutOff <= MostCellsCutOff, "obstacles keep new pieces from too many cells");
  }

  bool CanBeLinked(const BoardCellMeta& cell) const {
    const int id = ItemOf(cell);
    return (IsBasic(id) || IsRandom(id) || id == Id(CP)) && !_hidden.contains(Key(cell.location));
  }

  // Whether three touching pieces have one colour, with or without drawing the random pieces.
  bool HasLink(bool withRandomPieces) const {
    std::map<Place, int> colors;
    for (const auto& cell : _level.boardCellMetas) {
      if (!CanBeLinked(*cell)) continue;
      const int id = ItemOf(*cell);
      // Without drawing, cells with X are left out. Pieces of a random group keep the id of the
      // group as their colour, so three of one group count as a link.
      const int color = id == Id(X) && withRandomPieces ? _level.GetRandomPieceIdWithWeights(cell->location.x) : id;
      if (color != Id(X)) colors[Key(cell->location)] = color;
    }
    for (const auto& [place, color] : colors) {
      // The count includes the piece itself, so 3 means two neighbours of its colour, diagonal
      // ones included. These need not touch each other, because the piece in the middle joins
      // them.
      int same = 0;
      for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y) {
          const auto other = colors.find({place.first + x, place.second + y});
          same += other != colors.end() && other->second == color;
        }
      if (same >= 3) return true;
    }
    return false;
  }

  void CheckFirstLink() {
    // A link that needs no drawing is there in every start. Otherwise up to 200 random fillings
    // are tried, and the first one without a link breaks the rule.
    if (HasLink(false)) return;
    int fillings = 0;
    while (fillings < 200 && HasLink(true)) ++fillings;
    Require(fillings == 200, "the board can start without a link");
  }

  // Goes through the cells that name an item, so a large one counts once. A spawner counts as what
  // it spawns, and shields count on their own.
  int CountOnBoard(const LevelMission& mission) const {
    int count = 0;
    for (const auto& cell : _level.boardCellMetas) {
      const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(ItemOf(*cell));
      count += meta && mission.IsInTargetIds(meta->isItemSpawner ? meta->spawnedItemId : meta->ItemId());
      for (const ShieldInfo& shield : cell->shieldInfos)
        count += mission.IsInTargetIds(static_cast<int>(shield.shieldType));
    }
    return count;
  }

  void CheckMissions() {
    const bool isBonus = _level.IsBonus();
    std::set<int> seen;
    for (const auto& mission : _level.missions) {
      Require(seen.insert(mission->metaId).second, "an item has two missions");
      Require((mission->count == 0) == isBonus, "only the missions of bonus levels start at 0");
      const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(mission->metaId);
      Require(!meta || !meta->isShieldGenerator || _level.IsInMissionTargets(meta->generatedShieldId),
              "the goal for what a spawner makes starts at 0");
      // If a target also falls in as a new piece, the number on the board at the start says
      // nothing about the goal.
      if (std::ranges::any_of(mission->GetTargetIds(), [this](int id) { return Spawns(id); })) continue;
      // These yield several items each, or count themselves.
      const bool needsOnlyOne =
          Game::Common::Contains(std::vector{Id(OH), Id(ODCT), Id(OBH), Id(OT), Id(OI), Id(CPU)}, mission->metaId);
      Require(needsOnlyOne ? CountOnBoard(*mission) > 0 : CountOnBoard(*mission) == mission->count,
              "a mission does not match the items on the board");
    }
    Require(!_level.missions.empty() && _level.missions.size() <= 4, "the panel would not show 1 to 4 missions");
  }

  void CheckPairs() {
    int items = 0;
    for (const auto& mission : _level.missions) {
      // Items leave in twos, so an odd count would keep one back.
      Require(mission->count % 2 == 0, "an item has no partner");
      items += mission->count;
    }
    const auto onBoard = std::ranges::count_if(_level.boardCellMetas, [](const auto& cell) { return ItemOf(*cell); });
    Require(onBoard <= items, "an item belongs to no mission");
    // One move for each pair and two to spare: 20 items make 10 pairs and need at least 12 moves.
    Require(_level.maxMoveCount >= items / 2 + 2, "fewer than two moves are spare");
  }

  // Held by reference, so the level must outlive the finder.
  const Level& _level;
  std::set<std::string> _faults;
  std::map<Place, const BoardCellMeta*> _items;  // the cell in which the item that covers a place is written
  std::set<Place> _hidden;
  std::map<int, Vec2Int> _feeders;  // by column: the entrance of the teleport that feeds it
};

}  // namespace

std::set<std::string> FindLevelFaults(const LevelJson& record) {
  std::shared_ptr<Level> level;
  // A record that cannot be read becomes a fault like the others, so the caller gets a set in this
  // case too.
  try {
    level = LevelJson::DeserializeLevelFromLevelJson(record);
  } catch (const std::exception&) {
    return {"the record is unreadable"};
  }
  level->ResetLevel(level->id);
  // The finder is made anew for each record, with empty maps, and lives only for this call.
  return FaultFinder(*level).Find();
}
