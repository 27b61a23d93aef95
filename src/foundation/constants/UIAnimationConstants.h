/*
 * Holds the timings, curves and offsets of menu, reward and mission animations as plain data.
 * ConstantsManager creates it with these defaults and replaces the whole object when the asset
 * loads. Many animations are split into phases with a field for each, so their full length is a
 * sum that has to be worked out again when one phase changes. Some durations default to 0, which
 * gives those phases no length until an asset sets them.
 */
#pragma once
#include "engine/base/Curve.h"
#include "engine/base/Describe.h"
#include "engine/base/Math.h"

namespace Game::Common {

// The durations (seconds), curves and offsets of UI animations.
struct UIAnimationConstants {
  float mainMenuMoveAnimationDuration = 0.35f;
  float mainMenuTransitionStarAnimationDelay = 1.5f;
  Engine::Curve mainMenuInAnimationCurve;
  Engine::Curve mainMenuOutAnimationCurve;
  // Grows with the number of rewards: at 0.4 s per item, the third starts 0.8 s after the first.
  float floatingRewardsDelayPerRewardItem = 0.4f;
  float floatingRewardsParallelBeginGap = 0.15f;
  float doubleBoostItemOutDuration = 0.2f;
  // After the old item's 0.2 s exit, a full swap takes 0.5 s.
  float doubleBoostItemInDuration = 0.3f;
  float doubleBoostProjectileDelay = 0.1f;
  float doubleBoostProjectileArcRadius = 1;
  // A speed and not a duration, so a longer path takes longer: 5 units need 0.5 s.
  float doubleBoostProjectileSpeed = 10;
  float winStreakItemDisplayDelay = 1;
  float winStreakDistributionInitialDelay = 1;
  // With the initial delay of 1 s, the fourth item starts at 1 + 3 * 0.25 = 1.75 s.
  float winStreakDistDelayBetweenItems = 0.25f;
  float winStreakSentToPoolDelay = 3.5f;
  float winStreakCompletePostDelay = 0.1f;
  float winStreakCaravanParticleDelay = 0.45f;
  Engine::Curve propellerGenerationAnimationCurve;
  float boardElementItemOutDuration = 0.2f;
  float boardElementItemInDuration = 0.3f;
  // Ends at 1% of the size instead of exactly 0, so the scale stays non-zero.
  float missionElementFinalScaleMultiplier = 0.01f;
  float missionElementMoveDownDuration = 0.3f;
  // Twice as long as the move down; both together take 0.9 s.
  float missionElementMoveUpDuration = 0.6f;
  float curtainScaleUpDuration = 0.1f;
  Engine::Curve missionElementMoveDownCurve;
  Engine::Curve missionElementMoveUpCurve;
  Engine::Curve missionElementForTutorialMoveDownCurve;
  Engine::Curve missionElementForTutorialMoveUpCurve;
  Engine::Curve missionElementForTutorialScaleCurve;
  // Below 1, so it shortens what it multiplies: 0.9 s becomes 0.765 s.
  float missionElementDurationMultiplier = 0.85f;
  // Both curtain durations are 0 by default, so their curves have no time to play over until an
  // asset sets them.
  float missionElementForCurtainFirstDuration = 0;
  float missionElementForCurtainSecondDuration = 0;
  Engine::Curve missionElementForCurtainFirstCurve;
  Engine::Curve missionElementForCurtainSecondCurve;
  Engine::Vec2 ticketBoxOffSet;
  // No value is written here, unlike pieOvenInitialScale with its {1, 1}, so the start scale is
  // whatever a default Vec2 holds until an asset sets it.
  Engine::Vec2 ticketBoxStartScale;
  float ticketBoxAnimationFireDelay = 0;
  float ticketPart1Duration = 1.4f;
  float ticketPart2Duration = 0.6f;
  // After the two ticket parts, 1.4 + 0.6 = 2 s, this brings the whole sequence to 2.15 s.
  float ticketBoxDestroyDelay = 0.15f;
  Engine::Vec2 pieOvenInitialScale{1, 1};
  Engine::Vec3 pieOvenInitialOffSet;
  // Shorter than pieOvenPart1Duration; counted from the same start, the change falls within the
  // first part.
  float pieOvenPieVisibilityDelayOnDestroy = 0.6f;
  float pieOvenPart1Duration = 1;
  float pieOvenPart2Duration = 0.6f;
  // Run in sequence, the two parts and this delay take 1 + 0.6 + 0.15 = 1.75 s.
  float pieOvenDestroyDelay = 0.15f;
  // The three phases are going to the target, waiting there and going back. With all of them at 0
  // the trip takes no time, so these defaults show no movement.
  float tileBreakerMoveToTargetDuration = 0;
  float tileBreakerAtTargetWaitDuration = 0;
  float tileBreakerMoveToBackDuration = 0;
  float tileBreakerBoardDamageDelayDuration = 0;
  float tileBreakerShiftDelay = 0;
  float eggCrushParticleDelay = 0.2f;
  Engine::Vec2 eggCrushMissionElementOffset{0.05f, 0.8f};
  Engine::Vec2 largeBirdMissionElementOffSet{0.53f, 1.3f};
  // Equal factors in x and y keep the bird's proportions while enlarging it by 85%.
  Engine::Vec2 largeBirdCustomScale{1.85f, 1.85f};
  float birdPlayEscapeActionCompleteCallDelay = 0.35f;
  // Nearly twice the delay of the ordinary bird, so code that handles both kinds must pick the
  // matching field.
  float largeBirdPlayEscapeActionCompleteCallDelay = 0.67f;
  float birdEscapeAnimationSpeedMultiplier = 1;
  float rowBreakerWaitDelayForUISpine = 1.5f;
  // Speeds up playback, so the 1.5 s wait above covers 1.5 * 1.75 = 2.625 s of animation at normal
  // speed. Raise one and the other may need to change.
  float rowBreakerUISpineAnimationTimeScale = 1.75f;
  float metaSceneReplaySpeedMultiplier = 0;
  float logoFinishedDelay = 1.66f;

  // Add each new field here as well; the description is written by hand and doesn't follow the
  // declarations.
  BOOST_DESCRIBE_CLASS(UIAnimationConstants, (),
                       (mainMenuMoveAnimationDuration, mainMenuTransitionStarAnimationDelay, mainMenuInAnimationCurve,
                        mainMenuOutAnimationCurve, floatingRewardsDelayPerRewardItem, floatingRewardsParallelBeginGap,
                        doubleBoostItemOutDuration, doubleBoostItemInDuration, doubleBoostProjectileDelay,
                        doubleBoostProjectileArcRadius, doubleBoostProjectileSpeed, winStreakItemDisplayDelay,
                        winStreakDistributionInitialDelay, winStreakDistDelayBetweenItems, winStreakSentToPoolDelay,
                        winStreakCompletePostDelay, winStreakCaravanParticleDelay, propellerGenerationAnimationCurve,
                        boardElementItemOutDuration, boardElementItemInDuration, missionElementFinalScaleMultiplier,
                        missionElementMoveDownDuration, missionElementMoveUpDuration, curtainScaleUpDuration,
                        missionElementMoveDownCurve, missionElementMoveUpCurve, missionElementForTutorialMoveDownCurve,
                        missionElementForTutorialMoveUpCurve, missionElementForTutorialScaleCurve,
                        missionElementDurationMultiplier, missionElementForCurtainFirstDuration,
                        missionElementForCurtainSecondDuration, missionElementForCurtainFirstCurve,
                        missionElementForCurtainSecondCurve, ticketBoxOffSet, ticketBoxStartScale,
                        ticketBoxAnimationFireDelay, ticketPart1Duration, ticketPart2Duration, ticketBoxDestroyDelay,
                        pieOvenInitialScale, pieOvenInitialOffSet, pieOvenPieVisibilityDelayOnDestroy,
                        pieOvenPart1Duration, pieOvenPart2Duration, pieOvenDestroyDelay,
                        tileBreakerMoveToTargetDuration, tileBreakerAtTargetWaitDuration, tileBreakerMoveToBackDuration,
                        tileBreakerBoardDamageDelayDuration, tileBreakerShiftDelay, eggCrushParticleDelay,
                        eggCrushMissionElementOffset, largeBirdMissionElementOffSet, largeBirdCustomScale,
                        birdPlayEscapeActionCompleteCallDelay, largeBirdPlayEscapeActionCompleteCallDelay,
                        birdEscapeAnimationSpeedMultiplier, rowBreakerWaitDelayForUISpine,
                        rowBreakerUISpineAnimationTimeScale, metaSceneReplaySpeedMultiplier, logoFinishedDelay),
                       (), ())
};

}  // namespace Game::Common
