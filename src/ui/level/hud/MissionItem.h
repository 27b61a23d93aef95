#pragma once
#include "board/level/LevelMission.h"
#include "engine/base/Curve.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"

namespace Game::Enum {
enum class BoardState : int;
}

// Shows one mission in the HUD. Its count changes when a collected piece lands on it.
class MissionItem : public Component {
 public:
  Ref<Engine::Canvas> missionImageCanvas, missionRemainingCountCanvas;
  Ref<Engine::Image> missionImage;
  Ref<Engine::Label> missionRemainingCountText;
  Ref<Engine::ParticleGraphic> miniExplosionPs, tutorialHitPs;
  Ref<Object> reachedTargetImageGo;  // shown in place of a count of 0
  Ref<Engine::ParticleGraphic> reachedTargetPs;
  float reachedTargetAnimStartScale = 1.6f, reachedTargetAnimDuration = 0.3f;
  Engine::Curve reachTargetAnimCurve = Engine::Curve::EaseInOut();

  int ItemId() const { return _itemId; }

  void Initialize(int targetId);
  void UpdateMissionItem(int targetId, LevelMission& levelMission, float delayDuration, bool isFirstTime);
  void SetScaleForIndicators(float multiplier);

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  // The values that a mission update shows once its piece has landed.
  struct Change {
    Ref<LevelMission> Mission;
    int Count;
    bool CanFinish, HasGrown;
  };
  void Apply(const Change& change);
  void Arrive(const Change& change);
  void Complete();
  void Lift(bool lifted);
  void ShowTarget();
  void ShowCount(bool isCount);
  void OnBoardStateChanged(Game::Enum::BoardState oldState, Game::Enum::BoardState newState);
  void OnNewWindowIsOpened() { Lift(false); }
  void OnMissionItemToggleOverrideSorting(bool state) { Lift(state); }
  void OnRequestPlayMissionItemTutorialHitParticle(int itemId);

  int _itemId = 0;
  int _previousRemainingAmount = -1;         // none was shown yet
  int _movingTweenCountForSortingOrder = 0;  // flights that keep the count's canvas on top
  int _movingTweenCountForText = 0;          // flights that have not landed
  Engine::Tween _itemReachAnim;

  BOOST_DESCRIBE_CLASS(MissionItem, (Component),
                       (missionImageCanvas, missionRemainingCountCanvas, missionImage, missionRemainingCountText,
                        miniExplosionPs, tutorialHitPs, reachedTargetImageGo, reachedTargetPs,
                        reachedTargetAnimStartScale, reachedTargetAnimDuration, reachTargetAnimCurve),
                       (), ())
};
