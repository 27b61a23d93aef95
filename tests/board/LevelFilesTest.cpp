/*
 * Runs the shipped levels through the design rules, the paths of their forced links and the
 * tutorials expected at the unlock levels. ForEachLevel builds a level from its record and hands
 * it to a lambda, so the tutorial tests hold only their own checks. The lookup test and the
 * soundness test work on LevelInfos directly.
 */
#include <map>

#include "board/LevelFaults.h"
#include "board/LevelTest.h"
#include "engine/assets/Resources.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "foundation/config/RemoteConfigs.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"

// Checks that every shipped level can be shown, taught and won.

namespace {

bool IsDrawn(int id) { return id >= 1 && id <= 6; }

class LevelFilesTest : public LevelTest {
 protected:
  LevelFilesTest() {
    Engine::Loop::Of<RemoteConfigManager>().Initialize();
    Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  }

  // The level is reset before the check sees it. A missing record ends the whole loop, because the
  // assertion returns from here, while an assertion inside the check gives up only that level.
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

// Gives null for a place outside the board, so wrong tutorial data fails a test instead of reading
// past the grid. The pointer is borrowed and must not outlive the level.
const BoardCellMeta* At(const Level& level, Vec2Int place) {
  const bool isInside = place.x >= 0 && place.y >= 0 && place.x < level.boardSize.x && place.y < level.boardSize.y;
  return isInside ? level.GetBoardCellMeta(place.x, place.y).get() : nullptr;
}

TEST_F(LevelFilesTest, OnlyTheLevelThatIsAskedForIsRead) {
  LevelInfos infos(LevelManager::LevelInfosAssetPath);
  const auto order = Engine::Split(RemoteConfigs::LevelOrder, ',');
  EXPECT_EQ(order.size(), 650u);
  for (const std::string_view id : order) EXPECT_TRUE(infos.Contains(std::string(id))) << id;
  EXPECT_EQ(infos.Find("DL300")->id, "DL300");
  EXPECT_FALSE(infos.Find("DL651"));
  // Neither the calls of Contains nor the failed search for DL651 may leave an entry, so DL300 is
  // the only one.
  EXPECT_EQ(infos.LevelIdToLevelJsonDictionary.size(), 1u);
}

TEST_F(LevelFilesTest, EveryLevelIsSound) {
  Engine::Random().Seed(7);
  const auto infos = Engine::Resources::Load<LevelInfos>(LevelManager::LevelInfosAssetPath);
  EXPECT_GE(infos->Ids().size(), 650u + 23u);
  for (const std::string& id : infos->Ids()) {
    ASSERT_TRUE(infos->Find(id)) << id;
    EXPECT_THAT(FindLevelFaults(*infos->Find(id)), testing::IsEmpty()) << id;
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
        // Diagonal steps are allowed: (1, -1) gives 1. A cell that follows itself gives 0 and
        // fails.
        EXPECT_TRUE(std::max(std::abs(way.x), std::abs(way.y)) == 1) << i;
        EXPECT_EQ(std::count(places.begin(), places.end(), places[i]), 1);
        // Cells that do not follow each other must not touch, or the same pieces could be joined
        // in another order. At i = 3 this looks at places 0 and 1 and skips 2, the direct
        // predecessor.
        for (std::size_t earlier = 0; earlier + 1 < i && !link->isSpecialPieceComboLink; ++earlier) {
          const Vec2Int gap = places[i] - places[earlier];
          EXPECT_TRUE(std::max(std::abs(gap.x), std::abs(gap.y)) > 1) << "the link can take another way";
        }
      }
      // An id outside this table makes at() throw, which also fails the test.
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
    // A level that is not in the order gets the number after the last one, 651 for 650 entries.
    // Such levels share that entry.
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
  // The whole text must match, so a second tutorial of these kinds in the same level fails too. A
  // level without one compares as an empty text, which the index operator adds.
  EXPECT_EQ(taught[1], "link 3 ");
  EXPECT_EQ(taught[2], "link 5 ");
  EXPECT_EQ(taught[4], "link 8 ");
  EXPECT_EQ(taught[6], "link 11 ");
  EXPECT_EQ(taught[9], "combo");
  EXPECT_EQ(taught[RemoteConfigs::PropellerUnlockLevel], "link 5 propeller");
  EXPECT_EQ(taught[RemoteConfigs::TileBreakerUnlockLevel], "power 0");
  EXPECT_EQ(taught[RemoteConfigs::RowBreakerUnlockLevel], "power 1");
  EXPECT_EQ(taught[RemoteConfigs::ColumnBreakerUnlockLevel], "power 2");
}

}  // namespace
