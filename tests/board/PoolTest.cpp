/*
 * Exercises the object pool: handing out and taking back pieces, rockets, particles and mission
 * figures, and filling it ahead from counts of what levels hold. PoolDataCalculator turns item
 * counts into sizes per pooled type, and the LevelCreated signal makes PoolManager bring its idle
 * stock up to them. The calculator's last result is static, so a test that writes it by hand has
 * to put an empty one back.
 */
#include "board/effects/skeletons/MissionElementSpineController.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/pool/PoolDataCalculator.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/GameFlowSignals.h"
#include "support/AssetFolder.h"
#include "support/BoardTest.h"

namespace {

class PoolTest : public BoardTest {};

TEST_F(PoolTest, ReusesTheLastReturnedObjectAndRefusesADoubleReturn) {
  const Shared<PieceMeta> red = MetaManager::TryGetPieceMeta(PieceType::Red);
  Piece& piece = PoolManager::GetPiece(*red);
  PoolManager::ReturnToPool(piece);
  PoolManager::ReturnToPool(piece);
  // The second return is refused with one logged error. Were it stored as well, the two requests
  // below would both hand out this piece and it would have two users at once.
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_EQ(&PoolManager::GetPiece(*red), &piece);
  EXPECT_NE(&PoolManager::GetPiece(*red), &piece);
}

TEST_F(PoolTest, FillsWhatTheComingLevelsNeed) {
  PoolManager::GetFromPool("BoxObstacle");
  PoolDataContainer::MetaCounts counts;
  const auto add = [&](int id, int count) { counts.emplace(MetaManager::TryGetItemMeta(id), count); };
  add(3001, 12);  // boxes
  add(3016, 30);  // bottle holders
  add(3020, 3);   // TNT
  PoolDataCalculator::LastCalculatedPoolDataContainer.UpdatePoolData(counts, {});
  const auto& sizes = PoolDataCalculator::LastCalculatedPoolDataContainer.GetTypePoolInformations();
  EXPECT_EQ(sizes.at("BottleHolderBottle").ToString(), "100-5-100");
  // Sizes count pooled parts, not board items: 3 TNT items need 24 dynamites, so 8 for each.
  EXPECT_EQ(sizes.at("TntBoxDynamite").initialGenerationCount, 24);
  Signals::Get<LevelCreated>().Dispatch();
  // The box taken at the start is still out and is not counted as idle, yet 12 idle ones are there
  // for the 12 boxes.
  EXPECT_EQ(PoolManager::IdleCount("BoxObstacle"), 12);
  PoolDataCalculator::LastCalculatedPoolDataContainer = PoolDataContainer();
}

TEST_F(PoolTest, CountsWhatTheBusiestLevelHolds) {
  const auto counted = [this](const std::vector<std::string>& rows) {
    Build(rows);
    PoolDataCalculator::UpdatePoolDataContainerForNextLevels();
    return PoolDataCalculator::LastCalculatedPoolDataContainer.GetTypePoolInformations()
        .at("BoxObstacle")
        .initialGenerationCount;
  };
  EXPECT_EQ(counted({"XGX", "XXR"}), 4);
  // The second board replaces the 4 of the first with 0. The entry has to stay present even at
  // zero, since at() throws for a missing key.
  EXPECT_EQ(counted({"GGG"}), 0);
}

TEST_F(PoolTest, UnusedObjectsCanBeReturned) {
  // These objects were never placed on a board, so returning them must work without any set-up
  // having happened.
  for (const char* kind : {"GenericPiece", "BoxObstacle", "GenericShield", "CurtainShield", "NavigationItem"})
    PoolManager::ReturnToPool(PoolManager::GetFromPool(kind));
}

TEST_F(PoolTest, FlyingObjectsAreReturnedAndThePoolKeepsItsLimit) {
  constexpr const char* rockets = "RocketSpecialPieceAnimationController";
  for (int i = 0; i < 1200; ++i) PoolManager::GetFromPool(rockets);
  // Of the 1200 rockets the first call takes back 999 and leaves 201 active, which the second call
  // collects. Only 100 are kept idle in the end.
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  EXPECT_TRUE(PoolManager::IsAnyRocketActive());  // 999 at a time
  PoolManager::ReturnActiveRocketsAndPropellersToPool();
  EXPECT_FALSE(PoolManager::IsAnyRocketActive());
  EXPECT_EQ(PoolManager::IdleCount(rockets), 100);
}

TEST_F(PoolTest, EachColourHasItsOwnEffects) {
  EXPECT_FALSE(PoolManager::GetColorBlasterParticle(PieceType::Green));
  EXPECT_FALSE(PoolManager::GetColorBlasterParticle(PieceType::PaintBucketRed));
  EXPECT_FALSE(PoolManager::GetPaintBucketParticle(PieceType::ColorBlasterRed));
  const Ref<Object> red = PoolManager::GetColorBlasterParticle(PieceType::ColorBlasterRed);
  ASSERT_TRUE(red);
  PoolManager::ReturnParticleToPool(red);
  EXPECT_FALSE(red->IsActive());
  // The returned red particle is idle at this point, so a pool shared between colours would hand
  // it out for blue.
  EXPECT_NE(PoolManager::GetColorBlasterParticle(PieceType::ColorBlasterBlue), red);
  EXPECT_EQ(PoolManager::GetColorBlasterParticle(PieceType::ColorBlasterRed), red);
}

TEST_F(PoolTest, MissionSkeletonsComeFromTheirTemplates) {
  const AssetFolder assets;
  assets.Write("templates/missions/Bubble.json", R"({"components": [
      {"type": "SkeletonGraphic"}, {"type": "MissionElementSpineController", "fields": {"skeletonGraphic": "@"}}]})");
  auto& figure = PoolManager::GetMissionElementSpineController(SpineAnimationType::Bubble);
  EXPECT_EQ(figure.SpineAnimationType(), SpineAnimationType::Bubble);
  Object& panel = Object::New("panel");
  figure.GetObject().SetParent(&panel);
  PoolManager::ReturnMissionElementSpineControllerToPool(figure);
  // Returning moves the figure out of the panel, so it no longer hangs on the object that showed
  // it.
  EXPECT_NE(figure.GetObject().Parent(), &panel);
  EXPECT_EQ(&PoolManager::GetMissionElementSpineController(SpineAnimationType::Bubble), &figure);
  EXPECT_THROW(PoolManager::GetMissionElementSpineController(SpineAnimationType::Bird), std::logic_error);
}

}  // namespace
