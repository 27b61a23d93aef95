/*
 * Tests shields that lie over board cells: a cloud that loses health with each new hit, and a
 * curtain that covers several cells until its pieces have arrived. A curtain first counts the
 * pieces it accepts and opens only later, when the last of them has landed, so the two steps are
 * checked separately. Opening takes time, which is why the world has to run before the result is
 * visible.
 */
#include "board/grid/BoardGeometry.h"
#include "board/items/CurtainShield.h"
#include "board/level/LevelManager.h"
#include "engine/draw/MeshRenderer.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"

namespace {

class ShieldTest : public BoardTest {};

TEST_F(ShieldTest, ASurvivingShieldCompletesEachHitOnceAndAtOnce) {
  Build({"R"});
  Shield& cloud = *At(0, 0).PlaceShield({ShieldType::Cloud, 2, nullptr}, {});
  std::vector<int> exploded;
  std::vector<bool> answers;
  Tracked owner;
  Signals::Get<ItemExploded>().AddListener(&owner, [&](int id, int, DamageType, Vec3) { exploded.push_back(id); });
  const auto hit = [&](int damageId) {
    const Action<bool> answer(&owner, [&answers](bool isDestroyed) { answers.push_back(isDestroyed); });
    cloud.TakeDamage({DamageType::SpecialPieceBomb, answer, damageId, {}});
  };
  hit(1);
  EXPECT_EQ(answers, std::vector<bool>{false});
  hit(1);  // the same bomb
  EXPECT_EQ(cloud.CurrentHealth, 1);
  hit(2);
  World->Run(1);
  hit(3);
  // In order: the first bomb leaves one health, its repeat is answered without harm, the second
  // bomb destroys the shield, and the hit on the destroyed shield is still answered. An unanswered
  // hit would leave its sender waiting.
  EXPECT_EQ(answers, (std::vector<bool>{false, false, true, false}));
  EXPECT_EQ(exploded, std::vector<int>{2002});
}

TEST_F(ShieldTest, ACurtainOpensWhenItsLastPieceHasArrived) {
  Build({"GGGG", "GGGG", "GGGG"});
  auto extra = std::make_shared<CurtainShieldExtraBase>();
  extra->width = 3;
  extra->height = 2;
  extra->missionTargetCount = 2;
  auto& curtain = dynamic_cast<CurtainShield&>(*At(1, 1).PlaceShield({ShieldType::Curtain, 1, extra}, {}));
  Level& level = *LevelManager::Instance()->CurrentLevel();
  level.UpdateItemsWithMissionTargetList();
  EXPECT_TRUE(level.HasAnyItemWithMissionTarget(PieceType::Red));
  int covered = 0;
  for (const auto& cell : BoardUtils::AllBoardCells) covered += cell->HasAnyHidingShield();
  // Three by two cells, counted to the right and upwards from (1, 1).
  EXPECT_EQ(covered, 6);

  EXPECT_FALSE(curtain.DecreaseMissionTargetByOne());
  // True marks the last piece that is accepted. From then on the level must not offer red as a
  // target, although the curtain is still closed.
  EXPECT_TRUE(curtain.DecreaseMissionTargetByOne());
  EXPECT_FALSE(curtain.DecreaseMissionTargetByOne());  // it accepts no more pieces
  EXPECT_FALSE(level.HasAnyItemWithMissionTarget(PieceType::Red));
  // The argument is the number of pieces still on their way: 1 keeps the curtain shut, 0 opens it.
  curtain.MissionTargetAnimationCompleted(1);
  World->Run(2);
  EXPECT_TRUE(At(1, 1).IsShielded());
  curtain.MissionTargetAnimationCompleted(0);
  World->Run(2);
  for (const auto& cell : BoardUtils::AllBoardCells) EXPECT_FALSE(cell->IsShielded());
  EXPECT_TRUE(curtain.IsInPool);
}

TEST_F(ShieldTest, ALevelCanBeLeftWhileACurtainOpens) {
  Build({"GG", "GG"});
  auto& curtain = dynamic_cast<CurtainShield&>(*At(0, 0).PlaceShield({ShieldType::Curtain, 1, nullptr}, {}));
  curtain.MissionTargetAnimationCompleted(0);
  World->Run(0.8);
  // Makes sure that the board is reset in the middle of the opening; otherwise the test would
  // prove nothing.
  ASSERT_FALSE(curtain.IsInPool);
  Board().ResetColumnManagers();
  World->Run(2);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(ShieldTest, ACurtainCoversItsCells) {
  Build({"GGG", "GGG", "GGG"});
  auto extra = std::make_shared<CurtainShieldExtraBase>();
  extra->width = 3;
  extra->height = 2;
  auto& curtain = dynamic_cast<CurtainShield&>(*At(0, 0).PlaceShield({ShieldType::Curtain, 1, extra}, {}));
  Engine::Rect drawn;
  // The bottom part has to come first: it sets the lower left corner and the width, and the top
  // part only extends the height.
  for (Engine::Renderer* part : {curtain.curtainBottomPartMeshRenderer.Get(), curtain.curtainTopPartMeshRenderer.Get()})
    drawn = drawn.width == 0 ? part->Bounds()
                             : Engine::Rect{drawn.x, drawn.y, drawn.width, part->Bounds().Max().y - drawn.y};
  const float cell = 1.024f;
  EXPECT_NEAR(drawn.x, -cell / 2, 0.05f);
  EXPECT_NEAR(drawn.y, -cell / 2, 0.05f);
  EXPECT_NEAR(drawn.width, 3 * cell, 0.1f);
  EXPECT_NEAR(drawn.height, 2 * cell, 0.1f);
}

}  // namespace
