/*
 * Slides main menu containers between their rest positions and points outside the screen. Creation
 * records a rest position and a direction for each container that is set, and each run works out
 * the outside points afresh. Slides in first put the containers outside, while slides out start
 * from where they stand. The home page's slide in also holds a menu block until it ends.
 */
#include "ui/menu/pager/MenuTransitions.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MenuBlock.h"

ENGINE_COMPONENT(NavigationPanelInTransition);
ENGINE_COMPONENT(NavigationPanelOutTransition);
ENGINE_COMPONENT(MainMenuPanelInTransition);
ENGINE_COMPONENT(MainMenuPanelOutTransition);

namespace {
// On a canvas 2000 high, the bar's outside position is 600 below its rest.
constexpr float BarDropInCanvasHeights = 0.3f;
}

void AMenuSlideTransition::OnCreated() {
  const auto add = [this](const Ref<Object>& container, Vec2 direction) {
    // Unset containers are skipped, which lets the home page and the navigation bar share this
    // class. The position at this moment becomes the rest position, so the container must already
    // be in its place.
    if (container) _edges.push_back({container, direction, container->GetRect().AnchoredPosition()});
  };
  add(topContainerTransform, {0, 1});
  add(leftContainerTransform, {-1, 0});
  add(rightContainerTransform, {1, 0});
  add(bottomContainerTransform, {0, -1});
  add(containerTransform, {0, -1});
}

// Measured at every use, because the window can change its shape.
Vec2 AMenuSlideTransition::OutsidePosition(const Edge& edge) const {
  const Vec2 canvas{UIFrameHelper::GetUIFrameCanvasWidth(), UIFrameHelper::GetUIFrameCanvasHeight()};
  if (edge.Container == containerTransform) return edge.Rest + edge.Direction * (BarDropInCanvasHeights * canvas.y);
  const Engine::RectTransform& rect = edge.Container->GetRect();
  // Half the canvas leads from the centre to the edge, and the container's full size takes it
  // beyond, wherever in the container its pivot lies. On a canvas 1000 wide, a right container 200
  // wide goes to 700.
  const Vec2 outside = edge.Direction * (canvas * 0.5f + rect.Size());
  // The target is a local position, but the tween needs an anchored one, and the two differ by a
  // fixed offset. With anchored -100 and local 400, a target of 700 becomes 200: a move of 300 in
  // both.
  const Vec2 anchored = rect.AnchoredPosition() + outside - Vec2(rect.LocalPosition());
  // The direction is zero on the other axis, which would pull the container to the centre line, so
  // that axis keeps its rest value.
  return edge.Direction.x != 0 ? Vec2(anchored.x, edge.Rest.y) : Vec2(edge.Rest.x, anchored.y);
}

void AMenuSlideTransition::StopSlides() const {
  for (const Edge& edge : _edges) Engine::Tweens::Kill(edge.Container);
}

void AMenuSlideTransition::PlaceOutside() const {
  for (const Edge& edge : _edges) edge.Container->GetRect().SetAnchoredPosition(OutsidePosition(edge));
}

// All edges share one duration and delay, so the last tween can stand for the whole group when the
// end is reported.
void AMenuSlideTransition::Slide(bool toOutside, float delay, const Action<>& callWhenFinished) const {
  const auto& constants = ConstantsManager::UIAnimationConstants();
  Engine::Tween last;
  for (const Edge& edge : _edges)
    last = Engine::Tweens::Anchor(edge.Container->GetRect(), toOutside ? OutsidePosition(edge) : edge.Rest,
                                  constants.mainMenuMoveAnimationDuration)
               .SetEase(toOutside ? constants.mainMenuOutAnimationCurve : constants.mainMenuInAnimationCurve)
               .SetDelay(delay);
  EndWith(last, callWhenFinished);
}

void NavigationPanelInTransition::OnCreated() {
  AMenuSlideTransition::OnCreated();
  // The delay is kept for the next run, so the request has to come before it.
  Signals::Get<RequestInTransitionDelay>().AddListener(this, [this] {
    _transitionDelay = ConstantsManager::UIAnimationConstants().mainMenuTransitionStarAnimationDelay;
  });
}

void NavigationPanelInTransition::Animate(Transform&, const Action<>& callWhenFinished) {
  // The first run reports its end within this call and leaves the containers where they are.
  if (std::exchange(_isAnimatingFirstTime, false)) return callWhenFinished();
  // A slide still running would go on moving the containers after they had been placed outside.
  StopSlides();
  PlaceOutside();
  // Taking the delay resets it to zero, so one request holds back a single run. The containers
  // wait outside meanwhile.
  Slide(false, std::exchange(_transitionDelay, 0), callWhenFinished);
}

// Nothing is placed first, so the slide continues from the containers' current positions without a
// jump to rest.
void NavigationPanelOutTransition::Animate(Transform&, const Action<>& callWhenFinished) {
  StopSlides();
  Slide(true, 0, callWhenFinished);
}

void NavigationPanelOutTransition::AnimateToEndInstant() {
  StopSlides();
  PlaceOutside();
}

void MainMenuPanelInTransition::Animate(Transform& target, const Action<>& callWhenFinished) {
  StopSlides();  // an earlier run releases the block before this one takes it
  // The callback shares ownership of the block, so the block also goes away if the callback is
  // dropped without being run.
  const auto finish = [callWhenFinished,
                       block = MenuBlock::Begin(MainMenuScrollBlockReasons::MainMenuPanelInTransition)] {
    // Released before the caller is told, so whatever the caller starts next finds this block
    // gone.
    block->Set(false);
    callWhenFinished();
  };
  // On the first run the base calls finish at once, and the block lasts no longer than this call.
  NavigationPanelInTransition::Animate(target, Action<>(this, finish));
}
