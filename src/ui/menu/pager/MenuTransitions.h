#pragma once
#include <vector>

#include "ui/framework/ATransitionComponent.h"

// Base of the transitions that slide containers of the main menu across the edges of the screen.
// The home page sets the four edge containers, the navigation bar only `containerTransform`.
class AMenuSlideTransition : public ATransitionComponent {
 public:
  Ref<Object> topContainerTransform, leftContainerTransform, rightContainerTransform, bottomContainerTransform;
  Ref<Object> containerTransform;

  void OnCreated() override;

 protected:
  // Ends the slides of any transition on these containers. Their callbacks run, so nobody keeps waiting.
  void StopSlides() const;
  void PlaceOutside() const;
  void Slide(bool toOutside, float delay, const Action<>& callWhenFinished) const;

 private:
  struct Edge {
    Ref<Object> Container;
    Vec2 Direction;  // towards the outside
    Vec2 Rest;       // anchored position
  };
  Vec2 OutsidePosition(const Edge& edge) const;

  std::vector<Edge> _edges;

  BOOST_DESCRIBE_CLASS(AMenuSlideTransition, (ATransitionComponent),
                       (topContainerTransform, leftContainerTransform, rightContainerTransform,
                        bottomContainerTransform, containerTransform),
                       (), ())
};

// Slides the navigation bar in. The first run ends at once, and a run after a won level waits for the star.
class NavigationPanelInTransition : public AMenuSlideTransition {
 public:
  void Animate(Transform& target, const Action<>& callWhenFinished) override;
  void OnCreated() override;

 private:
  bool _isAnimatingFirstTime = true;
  float _transitionDelay = 0;

  BOOST_DESCRIBE_CLASS(NavigationPanelInTransition, (AMenuSlideTransition), (), (), ())
};

// Slides the navigation bar out.
class NavigationPanelOutTransition : public AMenuSlideTransition {
 public:
  NavigationPanelOutTransition() { isOut = true; }
  void Animate(Transform& target, const Action<>& callWhenFinished) override;
  void AnimateToEndInstant();

 private:
  BOOST_DESCRIBE_CLASS(NavigationPanelOutTransition, (AMenuSlideTransition), (), (), ())
};

// Slides the edge containers of the home page in, and blocks input and swiping until they have arrived.
class MainMenuPanelInTransition : public NavigationPanelInTransition {
 public:
  void Animate(Transform& target, const Action<>& callWhenFinished) override;

 private:
  BOOST_DESCRIBE_CLASS(MainMenuPanelInTransition, (NavigationPanelInTransition), (), (), ())
};

// Slides the edge containers of the home page out.
class MainMenuPanelOutTransition : public NavigationPanelOutTransition {
  BOOST_DESCRIBE_CLASS(MainMenuPanelOutTransition, (NavigationPanelOutTransition), (), (), ())
};
