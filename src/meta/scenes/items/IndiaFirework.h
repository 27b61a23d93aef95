#pragma once
#include <deque>
#include <optional>
#include <vector>

#include "engine/particles/Gradient.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tween.h"
#include "meta/scenes/items/AMetaSceneItem.h"

// One colour set of a firework, each gradient over the lifetime of its particles.
struct FireworkColors {
  Engine::Gradient trailGradient, explosionGradient, explosionGlowGradient;
};
BOOST_DESCRIBE_STRUCT(FireworkColors, (), (trailGradient, explosionGradient, explosionGlowGradient))

// One firework: a rising trail and a burst.
class IndiaFirework : public Component {
 public:
  std::vector<FireworkColors> fireworkColors;
  Ref<Engine::ParticleGraphic> fireworkTrail, fireworkExplosion, fireworkGlow;
  Vec2 trailMoveDurationRange{0.6f, 0.8f};

  Event<IndiaFirework&> OnPlayComplete;  // its listeners are removed after each raise

  void Fire(Vec3 target);  // a local position
  void Stop(bool disableCallback);
  bool IsActive() const { return _isActive; }

 private:
  void Explode();
  void ResetTrail();
  void Finish();

  bool _isActive = false;
  int _fireworkColorIndex = 0;
  Engine::Tween _trailTween, _explosionTween;

  BOOST_DESCRIBE_CLASS(IndiaFirework, (Component),
                       (fireworkColors, fireworkTrail, fireworkExplosion, fireworkGlow, trailMoveDurationRange), (), ())
};

// A pool of fireworks that launches them as a fan or one at a time.
class IndiaFireworkController : public Component {
 public:
  std::vector<Ref<IndiaFirework>> indiaFireworks;  // at least two
  Vec2 fireworkHeightRange;
  Vec2 angleRangeInDegrees;  // from the x axis

  Event<> OnBurstComplete;  // its listeners are removed after each raise
  Event<> OnRandomComplete;

  void FireBurst();
  void FireLoop(float initialDelay, float loopDelay);  // goes on whenever the controller is enabled
  void Fire();
  void StopAll();

  void OnCreated() override { _indiaFireworksQueue.assign(indiaFireworks.begin(), indiaFireworks.end()); }
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  struct LoopTimes {
    float InitialDelay, LoopDelay;
  };

  bool LaunchNext(float angleInDegrees, void (IndiaFireworkController::*onFinished)());
  void OnBurstFireworkFinished();
  void OnRandomFireworkFinished() { OnRandomComplete.Raise(); }
  Engine::Task<> BurstRoutine();
  Engine::Task<> LoopRoutine(LoopTimes times);

  std::deque<Ref<IndiaFirework>> _indiaFireworksQueue;
  std::vector<Ref<IndiaFirework>> _playingIndiaFireworks;
  std::optional<LoopTimes> _loop;

  BOOST_DESCRIBE_CLASS(IndiaFireworkController, (Component), (indiaFireworks, fireworkHeightRange, angleRangeInDegrees),
                       (), ())
};

// A scene item that launches a fan of fireworks when it is bought and single ones from then on.
class IndiaFireworkMetaSceneItem : public AMetaSceneItem {
 public:
  Ref<IndiaFireworkController> indiaFireworkController;
  Ref<Object> progressParticlePoint;

  void Play(const MetaSceneItemPlayParams& params) override;
  void PlayIdle() override { indiaFireworkController->FireLoop(2.5f, 5); }
  void PlayItemCompleteParticle(const Action<>& onComplete) override;
  float GetAnimationDurationForGivenStep(int) const override { return 2.75f; }
  void StopIdles() override { indiaFireworkController->StopAll(); }

 protected:
  Vec3 ProgressTrailOrigin() override;

 private:
  void OnBurstComplete();

  BOOST_DESCRIBE_CLASS(IndiaFireworkMetaSceneItem, (AMetaSceneItem), (indiaFireworkController, progressParticlePoint),
                       (), ())
};
