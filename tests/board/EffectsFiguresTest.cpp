/*
 * Clips are requested from pooled figures, simulated time is advanced by a known amount, and the
 * tests check when the completion callback ran and what the figure shows then. The order matters
 * throughout: a request does nothing visible until the world runs, and a figure that goes back to
 * its pool loses its pending callback and its changed settings. Some figures are therefore
 * returned in the middle of a clip on purpose. The later tests turn to specialised controllers,
 * whose sprites, particles, scale or bones have to agree with the requested clip or count.
 */
#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/effects/skeletons/ComboSpineController.h"
#include "board/effects/skeletons/CurtainChainSpineController.h"
#include "board/effects/skeletons/PropellerSpineController.h"
#include "board/effects/skeletons/WinStreakSpineController.h"
#include "board/items/MetaManager.h"
#include "board/pool/PoolManager.h"
#include "engine/data/EnumWords.h"
#include "foundation/managers/GameStatus.h"
#include "player/GlobalSaveData.h"
#include "support/PlayTest.h"

namespace {

using enum SpinePlayAnimationType;
using Play = SpinePlayAnimationType;

class EffectsFiguresTest : public PlayTest {
 protected:
  EffectsFiguresTest() { GameStatus::CurrentGameState = GameState::None; }  // there is no level

  static SpineController& Take(SpineAnimationType type) { return PoolManager::GetSpineController(type); }
  // The action keeps a reference to the caller's local counter, so a request must have completed
  // or been dropped before that counter goes out of scope.
  Action<> Count(int& count) {
    return Action<>(&Board(), [&count] { ++count; });
  }
};

// Damage and settling wait for these clips, also when nothing is drawn.
TEST_F(EffectsFiguresTest, AwaitedClipsCompleteAfterTheirDuration) {
  // Seconds is the time from the request to the callback when there is no delay. TicketBox is
  // listed twice because its two clips differ in length.
  const struct {
    SpineAnimationType Figure;
    Play What;
    float Seconds;
  } cases[] = {{SpineAnimationType::Bird, Escape, 0.33f},
               {SpineAnimationType::LargeBird, Escape, 0.65f},
               {SpineAnimationType::TicketBox, CollectionItem, 1.4f},
               {SpineAnimationType::TicketBox, Close, 0.5f},
               {SpineAnimationType::RocketSpawner, Destroy, 0.5f},
               {SpineAnimationType::PieOven, TakeDamage, 1.2f},
               {SpineAnimationType::ColorBlaster, ColorBlasterRedExplosionStart, 1.1f},
               {SpineAnimationType::ExplosivePiece, TakeDamage2, 0.6f},
               {SpineAnimationType::Bubble, IdleConditional, 1.2f},
               {SpineAnimationType::TileBreaker, SpinePlayAnimationType::TileBreaker, 1.3f}};
  for (const auto& [kind, what, seconds] : cases) {
    SpineController& figure = Take(kind);
    int ended = 0;
    figure.PlayAnimation(nullptr, what, 0, None, 0, Count(ended));
    // The two runs bracket the duration. For the Bird's 0.33 s, nothing may have completed at 0.28
    // s, and exactly one callback must have come by 0.38 s.
    World->Run(seconds - 0.05);
    EXPECT_EQ(ended, 0) << Engine::EnumName(what);
    World->Run(0.1);
    EXPECT_EQ(ended, 1) << Engine::EnumName(what);
    PoolManager::ReturnSpineControllerToPool(figure);
  }
  // For combos only an upper limit is checked: each must have completed exactly once within 1.3 s.
  for (const Play what : {BombWithBomb, PropellerCw, RocketVerticalWithBomb}) {
    auto& combo =
        PoolManager::GetComboSpineController(what == BombWithBomb  ? SpineAnimationType::ComboBombWithBomb
                                             : what == PropellerCw ? SpineAnimationType::ComboPropellerWithPropeller
                                                                   : SpineAnimationType::ComboRocketWithBomb);
    int ended = 0;
    combo.Play(what, Count(ended));
    World->Run(1.3);
    EXPECT_EQ(ended, 1) << Engine::EnumName(what);
    PoolManager::ReturnSpineControllerToPool(combo);
  }
}

TEST_F(EffectsFiguresTest, ClipRequestsAreReplacedCompletedOrDropped) {
  SpineController& bomb = Take(SpineAnimationType::Bomb);
  // The third counter is shared by several requests, so its expected value goes 0, 1, 1, 2 through
  // the test.
  int first = 0, second = 0, third = 0;
  // The third argument is a delay. This request is replaced after 0.2 s, while it still waits for
  // its 0.5 s to pass.
  bomb.PlayAnimation(nullptr, InGameGeneration, 0.5f, None, 0, Count(first));
  World->Run(0.2);
  bomb.PlayAnimation(nullptr, OnLevelStartGeneration, 0, Idle, 0, Count(second));  // the first one never starts
  // This reaches 1.2 s in total, well past the moment at which the first request would have
  // started.
  World->Run(1);
  EXPECT_EQ(first, 0);
  EXPECT_EQ(second, 1);
  EXPECT_EQ(bomb.SpinePlayAnimationType(), Idle);

  // A missing clip completes in the next frame, unless the skeleton has returned to its pool by then.
  bomb.PlayAnimation(nullptr, TicketBoxJump, 0, None, 0, Count(third));
  // The callback must not run inside the call that asks for a missing clip, so the count is read
  // before any time passes.
  EXPECT_EQ(third, 0);
  World->Run(0.1);
  EXPECT_EQ(third, 1);
  bomb.PlayAnimation(nullptr, TakeDamage, 0, None, 0, Count(third));
  // Changed here so that the return to the pool has something to undo.
  bomb.SetSortingOrder(99);
  PoolManager::ReturnSpineControllerToPool(bomb);
  World->Run(0.1);
  EXPECT_EQ(third, 1);
  EXPECT_EQ(bomb.GetSortingOrder(), bomb.GetInitialSortingOrder());
  EXPECT_EQ(bomb.SpinePlayAnimationType(), None);

  // An escape is not interrupted, and the new request completes at once.
  SpineController& bird = Take(SpineAnimationType::Bird);
  bird.PlayAnimation(nullptr, Escape);
  bird.PlayAnimation(nullptr, Dropping, 0, None, 0, Count(third));
  EXPECT_EQ(third, 2);
  EXPECT_EQ(bird.SpinePlayAnimationType(), Escape);

  // A callback may request the next clip.
  SpineController& rocket = Take(SpineAnimationType::RocketVertical);
  // The callback runs while the first clip is being completed. The controller must be done with
  // that clip before it calls out, because a reset afterwards would wipe the request made here.
  rocket.PlayAnimation(nullptr, InGameGeneration, 0, None, 0,
                       Action<>(&rocket, [&rocket] { rocket.PlayAnimation(nullptr, OnLevelStartGeneration); }));
  World->Run(0.6);
  EXPECT_EQ(rocket.SpinePlayAnimationType(), OnLevelStartGeneration);
}

TEST_F(EffectsFiguresTest, SkeletonWithoutIdleClipCompletesEveryRequest) {
  SpineController& bulb = Take(SpineAnimationType::LightBulb);
  for (const auto& [clip, next] : {std::pair(Dropping, None), {Close, Idle}}) {  // the first one is missing, too
    int ended = 0;
    // Asking twice shows that a missing clip or follow-up does not leave the figure stuck, and
    // that an earlier callback is not repeated: the count is 1, then 2.
    for (int asked = 1; asked <= 2; ++asked) {
      bulb.PlayAnimation(nullptr, clip, 0, next, 0, Count(ended));
      World->Run(1);
      EXPECT_EQ(ended, asked);
    }
  }
}

TEST_F(EffectsFiguresTest, ATicketFliesInFrontOfTheBoard) {
  SpineController& box = Take(SpineAnimationType::TicketBox);
  const Engine::Renderer& drawn = *box.GetSkeletonMeshRenderer();
  const auto isInFront = [&] { return drawn.GetObject().Layer() == 1; };
  box.PlayAnimation(nullptr, CollectionItem);
  EXPECT_TRUE(isInFront() && drawn.sortingLayer == Engine::SortingLayer::Animations);
  // The clip lasts 1.4 s, so both the layer and the sorting layer must be back to normal by now.
  World->Run(1.5);
  EXPECT_TRUE(!isInFront() && drawn.sortingLayer == Engine::SortingLayer::Default);
  // This time the flight is cut short, so the return to the pool has to restore the layer instead
  // of the end of the clip.
  box.PlayAnimation(nullptr, CollectionItem);
  PoolManager::ReturnSpineControllerToPool(box);
  EXPECT_FALSE(isInFront());
}

TEST_F(EffectsFiguresTest, TheCaravanShowsAsManyGiftsAsTheStreakHasSteps) {
  // The streak count is global state, so it is put back at the end. The checks in between are
  // EXPECTs, which let the test go on to that line even when one fails.
  const int streak = std::exchange(GlobalSaveData::_boosterWinStreakCount, 2);
  WinStreakSpineController& caravan = PoolManager::GetWinStreakSpineController();
  // Three pieces are given for a streak of 2, so only the two slots of the streak2 set may appear.
  caravan.SetPieces({PieceType::RocketHorizontal, PieceType::Bomb, PieceType::Bomb});
  const auto isShown = [](const auto& slot) { return slot->GetObject().IsActive(); };
  EXPECT_TRUE(isShown(caravan.streak2FirstSpriteRenderer) && isShown(caravan.streak2SecondSpriteRenderer));
  EXPECT_FALSE(isShown(caravan.streak1FirstSpriteRenderer) || isShown(caravan.streak3ThirdSpriteRenderer));
  // A horizontal rocket is shown with the sprite of the vertical one.
  EXPECT_EQ(caravan.streak2FirstSpriteRenderer->sprite,
            MetaManager::ItemIdsToSpritesDict().at(static_cast<int>(PieceType::RocketVertical)));
  // Indices start at 0, so index 2 has no slot at this streak and yields the zero vector.
  EXPECT_EQ(caravan.GetPositionFromItemIndex(2), Vec3());
  caravan.HidePieceType(1);
  EXPECT_FALSE(isShown(caravan.streak2SecondSpriteRenderer));
  GlobalSaveData::_boosterWinStreakCount = streak;
}

TEST_F(EffectsFiguresTest, IdleClipPlaysPeriodically) {
  SpineController& bomb = Take(SpineAnimationType::Bomb);
  bomb.PlayAnimation(nullptr, InGameGeneration, 0, Idle);
  World->Run(1);
  double moving = 0;
  // Samples one minute in 600 steps. A frame above 0 counts as 0.1 s of motion, so the limits
  // below allow the idle clip to move for between 5 and 15 of the 60 seconds.
  for (int i = 0; i < 600; ++i) {
    World->Run(0.1);
    if (const float at = bomb.GetAnimationsCurrentFrame(); at > 0) moving += 0.1;
  }
  EXPECT_GT(moving, 5);
  EXPECT_LT(moving, 15);
}

TEST_F(EffectsFiguresTest, PropellerGenerationEndsAtItsOriginalScale) {
  auto& propeller = static_cast<PropellerSpineController&>(Take(SpineAnimationType::Propeller));
  propeller.GetTransform().SetLocalScale(1.3f);
  propeller.PlayAnimation(nullptr, InGameGeneration, 0, None, 0, {});
  EXPECT_EQ(propeller.GetTransform().LocalScale().x, 0);
  World->Run(0.1);
  // The second generation begins 0.1 s after the first. If the final size were taken from the
  // transform at this moment, an unfinished growth would become permanent; it has to be the 1.3
  // from before both clips.
  propeller.PlayAnimation(nullptr, OnLevelStartGeneration, 0, None, 0, {});
  World->Run(0.5);
  EXPECT_FLOAT_EQ(propeller.GetTransform().LocalScale().x, 1.3f);
}

TEST_F(EffectsFiguresTest, BlasterSkinMatchesTheColourThatItFires) {
  auto& blaster = PoolManager::ColorBlasterSpineController(SpineAnimationType::ColorBlaster);
  const auto isOn = [](const auto& particle) { return particle->GetObject().IsActive(); };
  blaster.PlayAnimation(nullptr, ColorBlasterBlueExplosionStart);
  EXPECT_TRUE(isOn(blaster.singleBlueParticle) && isOn(blaster.initParticle));
  World->Run(2);
  // The first argument chooses the double explosion over the single one.
  blaster.PlayFinalExplosion(false, false);
  EXPECT_TRUE(isOn(blaster.singleFinalExplosion) && !isOn(blaster.doubleFinalExplosion));
  blaster.PlayAnimation(nullptr, ColorBlasterColorBlasterExplosionStart);
  EXPECT_FALSE(isOn(blaster.singleBlueParticle));
  EXPECT_TRUE(isOn(blaster.doubleRainbow));
  blaster.PlayFinalExplosion(true, false);
  EXPECT_TRUE(isOn(blaster.doubleFinalExplosion));
  EXPECT_FALSE(isOn(blaster.doubleRainbow));
  // Returns the blaster shortly after its final explosion began, so the pool must hand back a
  // scale of 1 whatever the clip had reached.
  World->Run(0.3);
  PoolManager::ReturnSpineControllerToPool(blaster);
  EXPECT_EQ(blaster.GetTransform().LocalScale().x, 1);
  EXPECT_EQ(ColorBlasterSpineController::GetColorBlasterSpineSkinName(nullptr, ColorBlasterCoinExplosionStart), "gold");
  EXPECT_EQ(ColorBlasterSpineController::GetColorBlasterSpineSkinName(nullptr, Idle), "colorful");
}

TEST_F(EffectsFiguresTest, PendantPositionFollowsTheCurtainHeight) {
  auto& chain = static_cast<CurtainChainSpineController&>(Take(SpineAnimationType::CurtainChain));
  float last = 1;
  // The pendant must hang strictly lower at each of these heights. Heights 3 and 5 are left out
  // because they share a length with 4 and 6, which the inner check compares.
  for (const int height : {1, 2, 4, 6, 7, 9, 11}) {
    chain.PrepareForStart(height);
    // No frame runs in this test, so the follower is told by hand to take over the bone's new
    // position before it is read.
    chain.boneFollower->Follow();
    const float y = chain.GetCountTransformPosition().y;
    EXPECT_LT(y, last) << height;
    last = y;
    if (height > 2 && height % 2 == 0) {  // the same length as for the next lower height
      chain.PrepareForStart(height - 1);
      chain.boneFollower->Follow();
      EXPECT_FLOAT_EQ(chain.GetCountTransformPosition().y, y) << height;
    }
  }
  // The chain grows no further after 11, the last height of the loop, whose position is still in
  // last.
  chain.PrepareForStart(12);
  chain.boneFollower->Follow();
  EXPECT_EQ(chain.GetCountTransformPosition().y, last);
}

}  // namespace
