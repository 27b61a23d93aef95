/*
 * Holds the timing, distance and shape values of the board's effects as plain data, with no logic
 * of its own. ConstantsManager creates one object with the defaults written here, swaps in another
 * as a whole when the asset loads, and hands it out as const. Fields that share a prefix belong to
 * one effect, so check a change to one against its neighbours. The curves have no shape written
 * here and start as whatever a default Engine::Curve is.
 */
#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/tween/Ease.h"

// The durations (seconds) and distances (world units) of the board's effects.
struct ParticleConstants {
  // Merge of a link into a special piece
  float mergePart1Distance = 0.8f;
  float mergePart1Duration = 0.2f;
  Engine::Ease mergePart1EaseType = Engine::Ease::Linear;
  // Played one after the other, the two merge parts take 0.2 + 0.3 = 0.5 s, so a wait for the
  // whole merge has to cover both.
  float mergePart2Duration = 0.3f;
  Engine::Ease mergePart2EaseType = Engine::Ease::Linear;
  float pieceConversionScaleDownDurationForCb = 0.2f;
  float pieceConversionScaleDownDurationForBooster = 0.2f;
  // About a third of the 0.2 s of the two cases above. Each case has its own field, so tuning one
  // leaves the others as they are.
  float pieceConversionScaleDownDurationForWinStreak = 0.066f;

  // Long-link look
  int maxLinkSizeToApplyAnimChanges = 21;
  Engine::Curve pieceLinkedScaleTweenTimeScale;
  Engine::Curve pieceLinkedLinkLineStartSizeY;
  Engine::Curve pieceLinkedDefaultParticleSizeMultiplier;
  Engine::Curve pieceLinkedDefaultParticleSpeedMultiplier;
  Engine::Curve pieceLinkedSelectedParticleStartSizeMultiplier;

  // Bomb
  std::vector<float> bombRadius1DamageDelayTimes{0.14f};
  // Each of the three lists has as many delays as the radius in its name: one, two and three. Keep
  // the lengths in step with the radius when tuning; the values also rise within each list.
  std::vector<float> bombRadius2DamageDelayTimes{0.1f, 0.18f};
  std::vector<float> bombRadius3DamageDelayTimes{0.08f, 0.18f, 0.2f};

  // Rockets and line powers
  float rocketFireDuration = 1.463f;
  // Together with rocketFireDuration this sets the average speed: 39.9 / 1.463 is about 27.3 units
  // per second. Changing one of the two alone makes the rocket faster or slower.
  float rocketFireDistance = 39.9f;
  float rocketDamageDelayPerCell = 0.1f;
  float rowBreakerDamageDelayPerCell = 0.1f;
  // Smaller than the row value, so a column is hit faster: over eight cells the delays come to 0.6
  // s here and 0.8 s for a row.
  float columnBreakerDamageDelayPerCell = 0.075f;
  float rocketHorizontalWaitDelayPerCellOnEmptyRow = 0.35f;

  // Colour blaster
  float cbMaxFireDelayPerPiece = 0.15f;
  float cbMinFireDelayPerPiece = 0.03f;
  // A factor below 1 shortens the delay. Applied once per piece from 0.15 s it gives 0.147 s, then
  // about 0.144 s, and would pass the 0.03 s minimum after about 80 pieces. A factor of 1 would
  // keep the delay constant.
  float cbFireDelayReductionPerPieceMultiplier = 0.98f;
  float cbParticleMoveDuration = 0.25f;
  float cbParticleTriggerDelay = 1;
  float cbVisualDisappearDelay = 0.25f;
  float comboCbFireDelayPerPiece = 0.5f;
  Engine::Curve cbParticleAnimationCurve;
  bool isComboCbTopLeftOrdered = false;
  float cbParticleArcOffset = -0.08f;
  int cbParticleArcResolution = 5;
  float doubleCbDuration = 2.5f;
  // A fifth of doubleCbDuration, 0.5 s against 2.5 s, and a separate field, so the two have to be
  // tuned separately.
  float doubleCbDurationForDoubleColorBlaster = 0.5f;
  float doubleCbExtendedDuration = 0.38f;
  float doubleCbExplosionDelay = 0.07f;
  bool doubleCbIsExplosionCircular = false;
  float delayBetweenColorSwitch = 0.6f;
  float delayBetweenGroupExplosions = 0.66f;
  // With this wait first and delayBetweenGroupExplosions between groups, three groups would go off
  // at 0.5, 1.16 and 1.82 s.
  float delayBeforeInitialGroupExplosion = 0.5f;

  // Paint bucket
  float pbParticleMoveSpeed = 1;
  // The paint bucket has a move speed where the colour blaster has a move duration, so the two
  // sets of values can't be copied across, although the trigger delay and arc defaults match.
  float pbParticleTriggerDelay = 1;
  Engine::Curve pbParticleAnimationCurve;
  float pbParticleArcOffset = -0.08f;
  int pbParticleArcResolution = 5;
  float paintBucketAffectedPieceDuration = 0.1f;

  // Spawners
  float rocketSpawnerFireDelay = 0.3f;
  // Shorter than rocketSpawnerFireDelay; counted from the same moment, the rockets show 0.2 s
  // before they fire. Keep it the smaller of the two to preserve that order.
  float rocketSpawnerShowRocketsDelay = 0.1f;
  float propellerSpawnerFireDelay = 0.35f;
  Engine::Ease propellerSpawnerFireEase = Engine::Ease::Linear;

  // Combos and propeller
  float bombWithBombAnimDuration = 1.25f;
  float rocketWithBombAnimDuration = 0.65f;
  bool useSpineForRocketWithBomb = true;
  float rocketWithBombFragmentOpenDelay = 0.3f;
  float rocketWithBombExplosionOpenDelay = 0.4f;
  // The three delays rise, 0.3, 0.4 and 0.6 s, and stay below the 0.65 s of
  // rocketWithBombAnimDuration. Shortening that duration means checking them again.
  float rocketWithBombFragmentExplosionHideDelay = 0.6f;
  float propellerPropellerComboFireDelay = 0.2f;
  float propellerDeterminationRotationDuration = 0.5f;
  float propellerDelayBeforeShift = 0.18f;

  // Booster distribution
  Engine::Curve boosterDistPart2AnimationCurve;
  float boosterDistInitialDelay = 0.25f;
  // Added to boosterDistInitialDelay once per earlier booster, this starts the third one at 0.25 +
  // 2 * 0.35 = 0.95 s.
  float boosterDistDelayBetweenBoosters = 0.35f;

  // Level-end conversion of moves into specials
  float sPieceConversionFireDelay = 0.5f;
  // Five gaps of sPieceConversionFireDelay fill this limit, 5 * 0.5 = 2.5 s. For more pieces the
  // gaps must shrink to stay within it, for example to 0.25 s each for ten.
  float sPieceConversionMaxTotalFireDelayDuration = 2.5f;
  float sPieceConversionMoveDuration = 1;
  float sPieceConversionFinalFireDelay = 0.35f;
  float sPieceConversionCatMullDistance = 0.5f;
  float sPieceConversionCatMullPerpDist = 1;
  float sPieceConsumedParticleDuration = 1;
  Engine::Ease sPieceConsumedParticleEase = Engine::Ease::OutFlash;
  // All five trail offsets have z = 0, so adding them bends the path in x and y without changing
  // its depth. The mid and end points each come with handles, so move a point and its handles
  // together.
  Engine::Vec3 trailMidOffset{-1, -0.35f, 0};
  Engine::Vec3 trailMidHandleBOffset{-1, -1, 0};
  Engine::Vec3 trailEndOffset{0.625f, -1.1f, 0};
  Engine::Vec3 trailEndHandleCOffset{-1.5f, -1.1f, 0};
  Engine::Vec3 trailEndHandleDOffset{-1, -0.15f, 0};

  // Not-linkable and damage feedback
  float notLinkableShakeAndPunchDuration = 0.3f;
  // Equal strength in x and y, about 7% of a cell's width of 1.024, with z left at 0 to keep the
  // piece at its depth.
  Engine::Vec3 notLinkableAnim2X2ShakeVector{0.069f, 0.069f, 0};
  int notLinkableAnim2X2ShakeVibrato = 6;
  Engine::Vec3 notLinkableAnimShieldPunchVector{0.07f, 0.07f, 0};
  int notLinkableAnimShieldPunchVibrato = 1;
  float notLinkableSoilObstacleShakeAndPunchDuration = 0.3f;
  // The y part is 0, so soil obstacles shake sideways only; the damage shake below uses the same
  // vector.
  Engine::Vec3 notLinkableSoilObstacleShakeVector{0.069f, 0, 0};
  int notLinkableSoilObstacleShakeVibrato = 6;
  float takeDamageSoilObstacleShakeAndPunchDuration = 0.3f;
  Engine::Vec3 takeDamageSoilObstacleShakeVector{0.069f, 0, 0};
  int takeDamageSoilObstacleShakeVibrato = 6;
  // A factor and not a time: it turns a duration of 1 s into 0.66 s.
  float cellOnDamageDurationMultiplier = 0.66f;
  Engine::Vec3 cellOnDamageShakeVector{0.2f, 0.2f, 0};
  int cellOnDamageVibrato = 10;

  // Obstacles
  float invaderAnimInitialDuration = 0.4f;
  // With the initial 0.4 s before it, one invasion takes 1.4 s, not counting
  // invaderAnimDelayBetween.
  float invaderAnimInvadeDuration = 1;
  float invaderAnimDelayBetween = 0.2f;
  float roadBlockPaddingBetweenRetractables = 2.5f;
  float roadBlockRetractableStartPosPadding = 1.2f;
  // Larger than the y scale of 1, so the retractable is stretched by 20% in width while its height
  // stays the same.
  float roadBlockRetractableXScale = 1.2f;
  float roadBlockRetractableYScale = 1;
  float roadBlockRetractableMoveDuration = 0.3f;
  float roadBlockRetractableAnimationDuration = 1;
  float roadBlockRetractableSpriteChangeSpeed = 1;
  float roadBlockSpineTimeScale = 1;
  float roadBlockLastHitPaddingOffSet = 0.25f;
  float bubbleSpawnerAnimMoveDuration = 0.48f;
  Engine::Ease bubbleSpawnerAnimMoveEase = Engine::Ease::Linear;
  float bubbleSpawnerAnimCompleteDelay = 0.19f;
  // An upper limit for a random delay, so a start can shift by at most 0.1 s. A value of 0 removes
  // the variation.
  float bubbleSpawnerAnimRandomStartDelayCap = 0.1f;
  float cloudMakingShowVisualDelay = 0.48f;
  // The same factor on each axis, so the cage shrinks by 8% without distortion.
  Engine::Vec3 cageScaleDownVector{0.92f, 0.92f, 0.92f};
  float cageFreeScaleDuration = 0.33f;
  Engine::Curve cageFreeScaleAnimationCurve;
  Engine::Curve balloonIdleAnimationCurve;
  float balloonExplosionStartDelay = 0.2f;
  float balloonExplosionParticleDuration = 0.25f;
  // When the particle follows this delay, it ends at 0.2 + 0.25 = 0.45 s.
  float balloonExplosionParticleStartDelay = 0.2f;
  float explosivePieceExplosionDelay = 0.5f;
  // This duration, the shake vector and the vibrato below are each a third of the general
  // not-linkable defaults: 0.1 to 0.3 s, 0.023 to 0.069 and 2 to 6. Scale them together to keep
  // that ratio.
  float bottleHolderNotLinkableShakeAndPunchDuration = 0.1f;
  Engine::Vec3 bottleHolderNotLinkableAnim2X2ShakeVector{0.023f, 0.023f, 0};
  int bottleHolderNotLinkableAnim2X2ShakeVibrato = 2;
  float tntObstacleExplosionDelay = 0.75f;
  float preExplosionBlinkDelay = 0.1f;
  // A delay per cell of distance: four cells away adds 4 * 0.055 = 0.22 s.
  float tntPerBoardCellDelayMultiplier = 0.055f;
  Engine::Vec3 tntOnDestroyShakeVector{0.2f, 0.2f, 0};
  int tntOnDestroyVibrato = 10;
  // A single number despite its name, so it can't scale the axes differently; 1.05 means 5%
  // larger.
  float tntObstacleScaleVector = 1.05f;
  // Rotation about z alone turns the obstacle within the board's plane; an x or y part would tilt
  // it out of that plane.
  Engine::Vec3 tntObstacleRotateStr{0, 0, 2};
  int tntObstacleRotateVibrato = 5;
  float tntObstacleRotateElasticity = 0;

  // Hints and tutorials
  float specialPieceHintMoveDirectionMultiplier = 0.05f;
  Engine::Ease specialPieceHintMoveEase;
  float specialPieceHintMoveDuration = 0.25f;
  float specialPieceHintPadding = 0;
  Engine::Ease tutorialHandMoveEase;

  // Fades
  float fadeInDuration = 0.12f;
  // Slightly longer than the fade in, so a full fade in and out takes 0.12 + 0.15 = 0.27 s.
  float fadeOutDuration = 0.15f;
  float advancedMixFxAlphaVal = 0.5f;

  // Boost.Describe knows just the members named here. A new field left out of the list still
  // compiles, but code that walks the description won't see it. A renamed field is also described
  // under its new name, which matters to whatever matches by name.
  BOOST_DESCRIBE_CLASS(
      ParticleConstants, (),
      (mergePart1Distance, mergePart1Duration, mergePart1EaseType, mergePart2Duration, mergePart2EaseType,
       pieceConversionScaleDownDurationForCb, pieceConversionScaleDownDurationForBooster,
       pieceConversionScaleDownDurationForWinStreak, maxLinkSizeToApplyAnimChanges, pieceLinkedScaleTweenTimeScale,
       pieceLinkedLinkLineStartSizeY, pieceLinkedDefaultParticleSizeMultiplier,
       pieceLinkedDefaultParticleSpeedMultiplier, pieceLinkedSelectedParticleStartSizeMultiplier,
       bombRadius1DamageDelayTimes, bombRadius2DamageDelayTimes, bombRadius3DamageDelayTimes, rocketFireDuration,
       rocketFireDistance, rocketDamageDelayPerCell, rowBreakerDamageDelayPerCell, columnBreakerDamageDelayPerCell,
       rocketHorizontalWaitDelayPerCellOnEmptyRow, cbMaxFireDelayPerPiece, cbMinFireDelayPerPiece,
       cbFireDelayReductionPerPieceMultiplier, cbParticleMoveDuration, cbParticleTriggerDelay, cbVisualDisappearDelay,
       comboCbFireDelayPerPiece, cbParticleAnimationCurve, isComboCbTopLeftOrdered, cbParticleArcOffset,
       cbParticleArcResolution, doubleCbDuration, doubleCbDurationForDoubleColorBlaster, doubleCbExtendedDuration,
       doubleCbExplosionDelay, doubleCbIsExplosionCircular, delayBetweenColorSwitch, delayBetweenGroupExplosions,
       delayBeforeInitialGroupExplosion, pbParticleMoveSpeed, pbParticleTriggerDelay, pbParticleAnimationCurve,
       pbParticleArcOffset, pbParticleArcResolution, paintBucketAffectedPieceDuration, rocketSpawnerFireDelay,
       rocketSpawnerShowRocketsDelay, propellerSpawnerFireDelay, propellerSpawnerFireEase, bombWithBombAnimDuration,
       rocketWithBombAnimDuration, useSpineForRocketWithBomb, rocketWithBombFragmentOpenDelay,
       rocketWithBombExplosionOpenDelay, rocketWithBombFragmentExplosionHideDelay, propellerPropellerComboFireDelay,
       propellerDeterminationRotationDuration, propellerDelayBeforeShift, boosterDistPart2AnimationCurve,
       boosterDistInitialDelay, boosterDistDelayBetweenBoosters, sPieceConversionFireDelay,
       sPieceConversionMaxTotalFireDelayDuration, sPieceConversionMoveDuration, sPieceConversionFinalFireDelay,
       sPieceConversionCatMullDistance, sPieceConversionCatMullPerpDist, sPieceConsumedParticleDuration,
       sPieceConsumedParticleEase, trailMidOffset, trailMidHandleBOffset, trailEndOffset, trailEndHandleCOffset,
       trailEndHandleDOffset, notLinkableShakeAndPunchDuration, notLinkableAnim2X2ShakeVector,
       notLinkableAnim2X2ShakeVibrato, notLinkableAnimShieldPunchVector, notLinkableAnimShieldPunchVibrato,
       notLinkableSoilObstacleShakeAndPunchDuration, notLinkableSoilObstacleShakeVector,
       notLinkableSoilObstacleShakeVibrato, takeDamageSoilObstacleShakeAndPunchDuration,
       takeDamageSoilObstacleShakeVector, takeDamageSoilObstacleShakeVibrato, cellOnDamageDurationMultiplier,
       cellOnDamageShakeVector, cellOnDamageVibrato, invaderAnimInitialDuration, invaderAnimInvadeDuration,
       invaderAnimDelayBetween, roadBlockPaddingBetweenRetractables, roadBlockRetractableStartPosPadding,
       roadBlockRetractableXScale, roadBlockRetractableYScale, roadBlockRetractableMoveDuration,
       roadBlockRetractableAnimationDuration, roadBlockRetractableSpriteChangeSpeed, roadBlockSpineTimeScale,
       roadBlockLastHitPaddingOffSet, bubbleSpawnerAnimMoveDuration, bubbleSpawnerAnimMoveEase,
       bubbleSpawnerAnimCompleteDelay, bubbleSpawnerAnimRandomStartDelayCap, cloudMakingShowVisualDelay,
       cageScaleDownVector, cageFreeScaleDuration, cageFreeScaleAnimationCurve, balloonIdleAnimationCurve,
       balloonExplosionStartDelay, balloonExplosionParticleDuration, balloonExplosionParticleStartDelay,
       explosivePieceExplosionDelay, bottleHolderNotLinkableShakeAndPunchDuration,
       bottleHolderNotLinkableAnim2X2ShakeVector, bottleHolderNotLinkableAnim2X2ShakeVibrato, tntObstacleExplosionDelay,
       preExplosionBlinkDelay, tntPerBoardCellDelayMultiplier, tntOnDestroyShakeVector, tntOnDestroyVibrato,
       tntObstacleScaleVector, tntObstacleRotateStr, tntObstacleRotateVibrato, tntObstacleRotateElasticity,
       specialPieceHintMoveDirectionMultiplier, specialPieceHintMoveEase, specialPieceHintMoveDuration,
       specialPieceHintPadding, tutorialHandMoveEase, fadeInDuration, fadeOutDuration, advancedMixFxAlphaVal),
      (), ())
};
