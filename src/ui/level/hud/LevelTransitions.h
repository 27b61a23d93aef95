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

// Pops the lives popup in and slides its gold counter in from the left.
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

// Slides the window in from the left, then scales the gold counter up.
class OutOfMoveInTransitionComponent : public ATransitionComponent {
 public:
  Ref<Object> windowContainer, goldContainer;

  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  std::optional<float> _windowContainerOriginalXPos;
  BOOST_DESCRIBE_CLASS(OutOfMoveInTransitionComponent, (ATransitionComponent), (windowContainer, goldContainer), (), ())
};

// Slides in the banner of a selected super power. During a tutorial it stays hidden, because the tutorial shows its own
// text.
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

// Slides the banner of a selected super power out.
class SuperPowerSelectedPanelOutTransitionComponent : public SuperPowerSelectedPanelInTransitionComponent {
 public:
  SuperPowerSelectedPanelOutTransitionComponent() { isOut = true; }
  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(SuperPowerSelectedPanelOutTransitionComponent, (SuperPowerSelectedPanelInTransitionComponent),
                       (), (), ())
};
