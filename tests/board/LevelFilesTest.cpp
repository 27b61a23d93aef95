#include <set>

#include "board/LevelTest.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/data/Resources.h"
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
    for (const auto& [id, json] : infos->LevelIdToLevelJsonDictionary) {
      SCOPED_TRACE(id);
      const auto level = LevelJson::DeserializeLevelFromLevelJson(json);
      level->ResetLevel(id);
      check(*level);
    }
  }

  static const BoardCellMeta* At(const Level& level, Vec2Int place) {
    const bool isInside = place.x >= 0 && place.y >= 0 && place.x < level.boardSize.x && place.y < level.boardSize.y;
    return isInside ? level.GetBoardCellMeta(place.x, place.y).get() : nullptr;
  }

  static int CountOnBoard(const Level& level, const LevelMission& mission) {
    int count = 0;
    for (const auto& cell : level.boardCellMetas) {
      count += mission.IsInTargetIds(cell->pieceId.value_or(0)) || mission.IsInTargetIds(cell->obstacleId.value_or(0));
      for (const ShieldInfo& shield : cell->shieldInfos)
        count += mission.IsInTargetIds(static_cast<int>(shield.shieldType));
    }
    return count;
  }

  // Whether three touching pieces of one colour can be linked once the random pieces are chosen.
  static bool HasLink(const Level& level) {
    std::map<std::pair<int, int>, int> colors;
    for (const auto& cell : level.boardCellMetas) {
      const int id = cell->pieceId.value_or(0);
      const int color = IsDrawn(id) ? level.GetRandomPieceIdWithWeights(cell->location.x) : id;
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
};

TEST_F(LevelFilesTest, TheOrderNamesOnlyExistingLevels) {
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  const auto order = Engine::Split(RemoteConfigs::LevelOrder, ',');
  EXPECT_GE(order.size(), 20u);
  for (const std::string_view id : order)
    EXPECT_TRUE(infos->LevelIdToLevelJsonDictionary.contains(std::string(id))) << id;
}

TEST_F(LevelFilesTest, SizesMovesAndWeightsAreValid) {
  ForEachLevel([](const Level& level) {
    EXPECT_EQ(level.boardSize, Frame);
    if (IsConnectLevel(level)) {
      int items = 0;
      for (const auto& mission : level.missions) items += mission->count;
      EXPECT_GE(level.maxMoveCount, items / 2);
      return;
    }
    EXPECT_GE(level.maxMoveCount, 13);
    int colors = 0;
    for (const PieceWeight& weight : level.defaultPieceWeights) {
      EXPECT_TRUE(MetaManager::TryGetPieceMeta(weight.pieceId)) << weight.pieceId;
      colors += IsBasic(weight.pieceId) && weight.weight > 0;
    }
    EXPECT_GE(colors, 3);
  });
}

TEST_F(LevelFilesTest, ItemsOnTheBoardAreValid) {
  ForEachLevel([](const Level& level) {
    std::map<int, std::vector<int>> teleports;
    for (const auto& cell : level.boardCellMetas) {
      const std::string token = LevelJson::GenerateMetaString(*cell);
      SCOPED_TRACE(Format("({}, {}) {}", cell->location.x, cell->location.y, token));
      const int id = cell->pieceId.value_or(cell->obstacleId.value_or(0));
      const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(id);
      EXPECT_TRUE(id == 0 || IsDrawn(id) || meta);
      if (cell->navigationId) teleports[cell->navigationPairId.value_or(-1)].push_back(*cell->navigationId);
      for (int x = 0; meta && x < meta->size.x; ++x)
        for (int y = 0; y < meta->size.y; ++y) {
          const BoardCellMeta* covered = At(level, cell->location + Vec2Int{x, y});
          EXPECT_TRUE(covered && covered->isActive);
          EXPECT_TRUE(covered == cell.get() || (covered && !covered->pieceId && !covered->obstacleId));
        }
      if (const auto* bottles = dynamic_cast<BottleHolderObstacleExtra*>(cell->extra.get())) {
        EXPECT_TRUE(!bottles->bottles.empty() && bottles->bottles.size() <= 6);
      }
      if (const auto* box = dynamic_cast<TntBoxObstacleExtra*>(cell->extra.get())) {
        EXPECT_TRUE(!box->dynamites.empty() && box->dynamites.size() <= 8);
      }
      if (const auto* panel = dynamic_cast<LightPanelObstacleExtra*>(cell->extra.get())) {
        EXPECT_EQ(panel->LightPanelInfoDictionary.size(), 4u);
      }
      if (id == 1015 || id == 1016) {  // birds have to reach the bottom, so they do not start there
        EXPECT_TRUE(cell->location.y > 0 && At(level, cell->location - Vec2Int{0, 1})->isActive);
      }
    }
    for (const auto& [pair, ends] : teleports) EXPECT_THAT(ends, testing::UnorderedElementsAre(4001, 4002)) << pair;
  });
}

TEST_F(LevelFilesTest, MissionsCanBeFulfilled) {
  ForEachLevel([](const Level& level) {
    EXPECT_TRUE(!level.missions.empty() && level.missions.size() <= 4);
    std::set<int> seen;
    for (const auto& mission : level.missions) {
      EXPECT_TRUE(seen.insert(mission->metaId).second) << mission->metaId;
      const auto spawns = [&](const std::vector<PieceWeight>& weights) {
        return std::any_of(weights.begin(), weights.end(), [&](const PieceWeight& weight) {
          return weight.weight > 0 && mission->IsInTargetIds(weight.pieceId);
        });
      };
      const bool isSpawned = spawns(level.defaultPieceWeights);
      if (!isSpawned) {
        EXPECT_EQ(mission->count, CountOnBoard(level, *mission)) << mission->metaId;
      }
      EXPECT_GT(mission->count, 0);
    }
  });
}

TEST_F(LevelFilesTest, ThereIsAlwaysAFirstLink) {
  Engine::Random().Seed(7);
  ForEachLevel([](const Level& level) {
    if (IsConnectLevel(level)) return;
    int filled = 0;
    while (filled < 200 && HasLink(level)) ++filled;
    EXPECT_EQ(filled, 200);
  });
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
