#include <set>

#include "board/LevelTest.h"
#include "board/items/ItemTypeMapped.h"
#include "engine/assets/Resources.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/extensions/Lists.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

using Game::Common::Contains;

// Checks that every shipped level can be shown, taught and won.

namespace {

using Cells = std::vector<std::shared_ptr<BoardCellMeta>>;
constexpr Vec2Int Frame{8, 11};

bool IsBasic(int id) { return id >= 1001 && id <= 1005; }
bool IsConnectLevel(const Level& level) { return level.difficulty == Game::Level::LevelDifficulty::CI; }
bool IsDrawn(int id) { return id >= 1 && id <= 6; }

class LevelFilesTest : public LevelTest {
 protected:
  LevelFilesTest() {
    Engine::Loop::Of<RemoteConfigManager>().Initialize();
    Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  }

  template <class Check>
  void ForEachLevel(Check check) {
    const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
    for (const std::string& id : infos->Ids()) {
      SCOPED_TRACE(id);
      ASSERT_TRUE(infos->Find(id));
      const auto level = LevelJson::DeserializeLevelFromLevelJson(*infos->Find(id));
      level->ResetLevel(id);
      check(*level);
    }
  }
};

int Id(ItemTypeMapped code) { return static_cast<int>(code); }
int ItemOf(const BoardCellMeta& cell) { return cell.pieceId.value_or(cell.obstacleId.value_or(0)); }

bool Spawns(const Level& level, int id) {
  return std::ranges::any_of(level.defaultPieceWeights,
                             [id](const PieceWeight& weight) { return weight.pieceId == id && weight.weight > 0; });
}

const BoardCellMeta* At(const Level& level, Vec2Int place) {
  const bool isInside = place.x >= 0 && place.y >= 0 && place.x < level.boardSize.x && place.y < level.boardSize.y;
  return isInside ? level.GetBoardCellMeta(place.x, place.y).get() : nullptr;
}

int CountOnBoard(const Level& level, const LevelMission& mission) {
  int count = 0;
  for (const auto& cell : level.boardCellMetas) {
    const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(ItemOf(*cell));
    count += meta && mission.IsInTargetIds(meta->isItemSpawner ? meta->spawnedItemId : meta->ItemId());
    for (const ShieldInfo& shield : cell->shieldInfos)
      count += mission.IsInTargetIds(static_cast<int>(shield.shieldType));
  }
  return count;
}

// Whether three touching pieces of one colour can be linked, with or without choosing the random pieces.
bool HasLink(const Level& level, bool withRandomPieces) {
  std::map<std::pair<int, int>, int> colors;
  for (const auto& cell : level.boardCellMetas) {
    const int id = cell->pieceId.value_or(0);
    const int color = IsDrawn(id) && withRandomPieces ? level.GetRandomPieceIdWithWeights(cell->location.x) : id;
    if (IsBasic(color)) colors[{cell->location.x, cell->location.y}] = color;
  }
  for (const auto& [place, color] : colors) {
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

void ExpectValidFrame(const Level& level) {
  EXPECT_EQ(level.boardSize, Frame);
  if (IsConnectLevel(level)) {
    int items = 0;
    for (const auto& mission : level.missions) {
      EXPECT_EQ(mission->count % 2, 0);
      items += mission->count;
    }
    EXPECT_GE(level.maxMoveCount, items / 2 + 2);
    return;
  }
  EXPECT_TRUE(level.maxMoveCount >= 13 && level.maxMoveCount <= 40) << level.maxMoveCount;
  int colors = 0;
  for (const PieceWeight& weight : level.defaultPieceWeights) {
    EXPECT_TRUE(MetaManager::TryGetPieceMeta(weight.pieceId)) << weight.pieceId;
    colors += IsBasic(weight.pieceId) && weight.weight > 0;
  }
  EXPECT_GE(colors, 3);
}

void ExpectFreeCell(const Level& level, Vec2Int place) {
  const BoardCellMeta* cell = At(level, place);
  EXPECT_TRUE(cell && cell->isActive && ItemOf(*cell) == 0) << place.x << ", " << place.y;
}

void ExpectValidRecords(const Level& level, const BoardCellMeta& cell) {
  if (const auto* holder = dynamic_cast<BottleHolderObstacleExtra*>(cell.extra.get())) {
    EXPECT_TRUE(!holder->bottles.empty() && holder->bottles.size() <= 6);
    for (const BottleColor color : holder->bottles) EXPECT_TRUE(Spawns(level, static_cast<int>(color)));
  }
  if (const auto* box = dynamic_cast<TntBoxObstacleExtra*>(cell.extra.get())) {
    EXPECT_TRUE(!box->dynamites.empty() && box->dynamites.size() <= 8);
  }
  if (const auto* panel = dynamic_cast<LightPanelObstacleExtra*>(cell.extra.get())) {
    EXPECT_TRUE(panel->LightPanelInfoDictionary.size() == 4 && panel->IsValidInput());
  }
  if (const auto* arm = dynamic_cast<RoadBlockObstacleExtra*>(cell.extra.get()))
    for (int step = 1; step <= arm->length; ++step) {
      const Vec2Int way = RoadBlockObstacleExtra::GetDirectionMultiplier(arm->direction);
      ExpectFreeCell(level, cell.location + Vec2Int(way.x * step, way.y * step));
    }
  for (const ShieldInfo& shield : cell.shieldInfos)
    if (const auto* curtain = dynamic_cast<const CurtainShieldExtraBase*>(shield.shieldExtraBase.get())) {
      EXPECT_TRUE(Spawns(level, curtain->missionTargetId));
    }
}

void ExpectWayDownForBird(const Level& level, Vec2Int bird) {
  int cellsBelow = 0;
  for (int y = 0; y < bird.y; ++y) {
    const BoardCellMeta& below = *At(level, {bird.x, y});
    cellsBelow += below.isActive;
    const Shared<CellMeta> obstacle = MetaManager::TryGetCellMeta(below.obstacleId.value_or(0));
    EXPECT_TRUE(!obstacle || obstacle->isBreakable);
    EXPECT_NE(below.navigationId, Id(ItemTypeMapped::NTI));
  }
  EXPECT_GT(cellsBelow, 0);
}

void ExpectValidItems(const Level& level) {
  std::map<int, std::vector<int>> teleports;
  std::map<std::pair<char, int>, int> rocketSpawners;  // by row and by column
  for (const auto& cell : level.boardCellMetas) {
    const int id = ItemOf(*cell);
    const Vec2Int at = cell->location;
    if (cell->navigationId) teleports[cell->navigationPairId.value_or(-1)].push_back(*cell->navigationId);
    ExpectValidRecords(level, *cell);
    if (id == 0 || IsDrawn(id)) continue;
    const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(id);
    ASSERT_TRUE(meta) << id;
    for (int x = 0; x < meta->size.x; ++x) {
      for (int y = x == 0; y < meta->size.y; ++y) ExpectFreeCell(level, at + Vec2Int{x, y});
      if (id == Id(ItemTypeMapped::Bi) || id == Id(ItemTypeMapped::LB)) ExpectWayDownForBird(level, at + Vec2Int{x, 0});
    }
    if (id == Id(ItemTypeMapped::ORS)) {
      const int inLine = std::max(++rocketSpawners[{'x', at.x}], ++rocketSpawners[{'y', at.y}]);
      EXPECT_LE(inLine, 3);
    }
  }
  for (const auto& [pair, ends] : teleports) EXPECT_THAT(ends, testing::UnorderedElementsAre(4001, 4002)) << pair;
}

void ExpectReachableMissions(const Level& level) {
  using enum ItemTypeMapped;
  std::set<int> seen;
  std::size_t shown = level.missions.size();
  for (const auto& mission : level.missions) {
    SCOPED_TRACE(mission->metaId);
    EXPECT_TRUE(seen.insert(mission->metaId).second);
    EXPECT_EQ(mission->count > 0, level.difficulty != Game::Level::LevelDifficulty::B);
    const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(mission->metaId);
    shown += meta && meta->isShieldGenerator;
    if (std::ranges::any_of(mission->GetTargetIds(), [&](int id) { return Spawns(level, id); })) continue;
    // These yield several items each, or count themselves.
    const bool needsOnlyOne =
        Contains(std::vector{Id(OH), Id(ODCT), Id(OBH), Id(OT), Id(OI), Id(CPU)}, mission->metaId);
    if (needsOnlyOne)
      EXPECT_GT(CountOnBoard(level, *mission), 0);
    else
      EXPECT_EQ(mission->count, CountOnBoard(level, *mission));
  }
  EXPECT_TRUE(shown >= 1 && shown <= 4);
}

void ExpectFirstLink(const Level& level) {
  if (IsConnectLevel(level) || HasLink(level, false)) return;
  int filled = 0;
  while (filled < 200 && HasLink(level, true)) ++filled;
  EXPECT_EQ(filled, 200);
}

TEST_F(LevelFilesTest, OnlyTheLevelThatIsAskedForIsRead) {
  LevelInfos infos(LevelManager::LevelInfosAssetPath);
  const auto order = Engine::Split(RemoteConfigs::LevelOrder, ',');
  EXPECT_EQ(order.size(), 650u);
  for (const std::string_view id : order) EXPECT_TRUE(infos.Contains(std::string(id))) << id;
  EXPECT_EQ(infos.Find("DL300")->id, "DL300");
  EXPECT_FALSE(infos.Find("DL651"));
  EXPECT_EQ(infos.LevelIdToLevelJsonDictionary.size(), 1u);
}

TEST_F(LevelFilesTest, EveryLevelIsSound) {
  Engine::Random().Seed(7);
  ForEachLevel([](const Level& level) {
    ExpectValidFrame(level);
    ExpectValidItems(level);
    ExpectReachableMissions(level);
    ExpectFirstLink(level);
  });
}

TEST_F(LevelFilesTest, LevelsFollowTheBeatAndDiffer) {
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  std::set<std::string> boards;
  std::string lastShape, lastMissions;
  for (int number = 1; number <= 650; ++number) {
    SCOPED_TRACE(number);
    const LevelJson level = *infos->Find(Format("DL{}", number));
    const char* beat = number % 20 == 0 ? "B" : number % 6 == 0 ? "VH" : number % 3 == 0 ? "H" : "N";
    EXPECT_EQ(level.difficulty, number < 20 ? "N" : number == 20 ? "H" : beat);
    EXPECT_TRUE(boards.insert(*level.boardCellMetas).second);
    std::string shape;
    for (const std::string_view cell : Engine::Split(*level.boardCellMetas, ','))
      shape += cell.ends_with("-1") ? '.' : '#';
    EXPECT_NE(std::exchange(lastShape, shape), shape);
    EXPECT_NE(std::exchange(lastMissions, *level.missions), *level.missions);
  }
}

TEST_F(LevelFilesTest, ForcedLinksCanBeDrawn) {
  ForEachLevel([](const Level& level) {
    for (const auto& step : level.tutorialMetas) {
      const auto* link = dynamic_cast<const ForcedMechanicTM*>(step.get());
      if (!link) continue;
      const auto& places = link->tutorialCellLocations;
      for (std::size_t i = 0; i < places.size(); ++i) {
        const BoardCellMeta* cell = At(level, places[i]);
        ASSERT_TRUE(cell && cell->pieceId);
        EXPECT_FALSE(IsDrawn(*cell->pieceId));
        if (!link->isSpecialPieceComboLink) {
          EXPECT_EQ(cell->pieceId, At(level, places[0])->pieceId);
        }
        if (i == 0) continue;
        const Vec2Int way = places[i] - places[i - 1];
        EXPECT_TRUE(std::max(std::abs(way.x), std::abs(way.y)) == 1) << i;
        EXPECT_EQ(std::count(places.begin(), places.end(), places[i]), 1);
      }
      const std::map<int, std::size_t> lengths{{-1, 3}, {1008, 5}, {1009, 8}, {1037, 11}};
      if (!link->isSpecialPieceComboLink) {
        EXPECT_EQ(places.size(), lengths.at(link->specialPieceId));
      }
    }
  });
}

TEST_F(LevelFilesTest, EachUnlockedItemHasATutorialInItsLevel) {
  std::map<int, std::string> taught;
  const auto order = Engine::Split(RemoteConfigs::LevelOrder, ',');
  ForEachLevel([&](const Level& level) {
    const int number = static_cast<int>(std::find(order.begin(), order.end(), level.id) - order.begin()) + 1;
    for (const auto& step : level.tutorialMetas) {
      if (const auto* link = dynamic_cast<const ForcedMechanicTM*>(step.get()))
        taught[number] +=
            link->isSpecialPieceComboLink ? "combo" : Format("link {} ", link->tutorialCellLocations.size());
      if (dynamic_cast<const PropellerTM*>(step.get())) taught[number] += "propeller";
      if (const auto* power = dynamic_cast<const SuperPowerTM*>(step.get())) {
        taught[number] += Format("power {}", static_cast<int>(power->superPowerType));
        EXPECT_TRUE(std::any_of(power->cellPositions.begin(), power->cellPositions.end(), [&](Vec2Int place) {
          const BoardCellMeta* cell = At(level, place);
          return cell && (cell->pieceId || cell->obstacleId);
        }));
      }
    }
  });
  EXPECT_EQ(taught[1], "link 3 ");
  EXPECT_EQ(taught[RemoteConfigs::PropellerUnlockLevel], "link 5 propeller");
  EXPECT_EQ(taught[RemoteConfigs::TileBreakerUnlockLevel], "power 0");
  EXPECT_EQ(taught[RemoteConfigs::RowBreakerUnlockLevel], "power 1");
  EXPECT_EQ(taught[RemoteConfigs::ColumnBreakerUnlockLevel], "power 2");
}

}  // namespace
