#pragma once
#include "engine/base/Curve.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Ease.h"
#include "foundation/Names.h"
#include "foundation/enums/AudioEnum.h"

// Describes the flight of an item to its counter: an arc away from the start, then a straight move. Both kinds of item
// have the same settings. Distances are in world units, speeds in world units per second.
struct ICollectibleHudItemData {
  Vec2 scaleTime{0.3f, 0.5f};  // range of the scale-in duration
  Engine::Ease scaleEase = Engine::Ease::OutCubic;
  float scaleFrom = 0, scaleMax = 1;
  bool isCoinSequence = false;  // scales to `scaleMax` at once and fades in over a fixed time
  float fadeFrom = 0;
  Vec2 firstMoveXPosition{-2, -1}, firstMoveYPosition{-1, -0.5f};  // ranges of the arc's extent
  float firstMoveSpeed = 5;
  Engine::Curve firstMoveYCurve = Engine::Curve::EaseInOut();
  Engine::Ease firstMoveEase = Engine::Ease::OutSine;
  float secondMoveSpeed = 5;
  Engine::Ease secondMoveEase = Engine::Ease::InSine;
  float firstTime = 0.33f, secondTime = 0.66f, thirdTime = 1;  // where the arc's points lie, from 0 to 1

  Game::Audio::AudioEnum GetItemReachedAudioSound() const { return Game::Audio::AudioEnum::CoinSingle; }

  BOOST_DESCRIBE_CLASS(ICollectibleHudItemData, (),
                       (scaleTime, scaleEase, scaleFrom, scaleMax, isCoinSequence, fadeFrom, firstMoveXPosition,
                        firstMoveYPosition, firstMoveSpeed, firstMoveYCurve, firstMoveEase, secondMoveSpeed,
                        secondMoveEase, firstTime, secondTime, thirdTime),
                       (), ())
};

// The flight settings of a coin.
struct GoldCollectibleHudItemData : ICollectibleHudItemData {
  BOOST_DESCRIBE_CLASS(GoldCollectibleHudItemData, (ICollectibleHudItemData), (), (), ())
};

// The flight settings of a star.
struct StarCollectibleHudItemData : ICollectibleHudItemData {
  BOOST_DESCRIBE_CLASS(StarCollectibleHudItemData, (ICollectibleHudItemData), (), (), ())
};
