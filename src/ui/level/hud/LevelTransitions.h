#pragma once
#include <optional>

#include "engine/base/Curve.h"
#include "ui/framework/BaseTransitionComponent.h"

// The top bar of a level slides in. In the very first level it is there from the beginning.
class BoardInTransitionComponent : public ATransitionComponent {
 public:
  Engine::Curve animationCurve = Engine::Curve::EaseInOut();
  Ref<Object> topContainerTransformGo;

  void OnCreated() override;
  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  float _topContainerOriginalYPos = 0;
  BOOST_DESCRIBE_CLASS(BoardInTransitionComponent, (ATransitionComponent), (animationCurve, topContainerTransformGo),
                       (), ())
};

// A purchase popup pops in, and the player's gold above it comes from the left.
class BasePurchasePopupTransitionComponent : public ATransitionComponent {
 public:
  bool useCustomAnimationCurve = false;
  Engine::Curve windowAnimationCurve = Engine::Curve::EaseInOut();
  Engine::Curve goldContainerAnimationCurve = Engine::Curve::EaseInOut();
  Ref<Object> windowContainer, goldContainer;

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  std::optional<float> _goldContainerOriginalXPos;
  BOOST_DESCRIBE_CLASS(BasePurchasePopupTransitionComponent, (ATransitionComponent),
                       (useCustomAnimationCurve, windowAnimationCurve, goldContainerAnimationCurve, windowContainer,
                        goldContainer),
                       (), ())
};

class NoMoreLivesPopupInTransitionComponent : public BaseTransitionComponent {
 public:
  bool useGoldCustomAnimationCurve = false;
  Engine::Curve goldContainerAnimationCurve = Engine::Curve::EaseInOut();
  Ref<Object> goldContainer;

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  std::optional<float> _goldContainerOriginalXPos;
  BOOST_DESCRIBE_CLASS(NoMoreLivesPopupInTransitionComponent, (BaseTransitionComponent),
                       (useGoldCustomAnimationCurve, goldContainerAnimationCurve, goldContainer), (), ())
};

// The window comes from the left, then the gold grows out of nothing.
class OutOfMoveInTransitionComponent : public ATransitionComponent {
 public:
  Ref<Object> windowContainer, goldContainer;

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  std::optional<float> _windowContainerOriginalXPos;
  BOOST_DESCRIBE_CLASS(OutOfMoveInTransitionComponent, (ATransitionComponent), (windowContainer, goldContainer), (),
                       ())
};

// The banner over the board while a super power looks for its target. A tutorial has words of its own there.
class SuperPowerSelectedPanelInTransitionComponent : public ATransitionComponent {
 public:
  Engine::Curve animationCurve = Engine::Curve::EaseInOut();
  Ref<Object> topContainerTransformGo;

  void OnCreated() override;
  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 protected:
  void Move(float from, float to, const Action<>& callWhenFinished);

  float _topContainerOriginalYPos = 0;

 private:
  BOOST_DESCRIBE_CLASS(SuperPowerSelectedPanelInTransitionComponent, (ATransitionComponent),
                       (animationCurve, topContainerTransformGo), (), ())
};

class SuperPowerSelectedPanelOutTransitionComponent : public SuperPowerSelectedPanelInTransitionComponent {
 public:
  SuperPowerSelectedPanelOutTransitionComponent() { isOut = true; }
  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(SuperPowerSelectedPanelOutTransitionComponent, (SuperPowerSelectedPanelInTransitionComponent),
                       (), (), ())
};
