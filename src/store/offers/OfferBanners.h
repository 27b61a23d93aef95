/*
 * Declares the offer carousel, the swipe detector it listens to and the properties with which a
 * screen opens it. The properties are read again at each recheck, so a purchase or new store info
 * needs no new request from the screen. offerBanners holds the candidates, while
 * _displayingBanners holds the visible ones, over which indices and dots count.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Stack.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "store/offers/OfferBanner.h"
#include "ui/popups/AIndependentUIPanel.h"

// Says where the offer banners are shown and what follows a purchase.
class OfferBannersProperties : public IIndependentUIProperties {
 public:
  OfferBannersProperties(Action<> onOfferPurchaseCompleted, Ref<Object> parent, Vec2 anchoredPosition,
                         ::OfferPlacementType offerPlacementType, int offeredMoveCount)
      : OnOfferPurchaseCompleted(std::move(onOfferPurchaseCompleted)),
        AnchoredPosition(anchoredPosition),
        OfferPlacementType(offerPlacementType),
        OfferedMoveCount(offeredMoveCount),
        _parent(parent) {}

  Action<> OnOfferPurchaseCompleted;
  Vec2 AnchoredPosition;
  ::OfferPlacementType OfferPlacementType;
  int OfferedMoveCount;  // -1 except on the out-of-moves panel

  Object* Parent() const override { return _parent.Get(); }
  bool CheckForAlreadyShown() const override { return false; }

 private:
  Ref<Object> _parent;
};

// Tells in which direction a drag has moved the carousel.
class OfferBannersScrollRect : public Component {
 public:
  Ref<Engine::ScrollView> scrollRect;
  Event<> OnDragStarted, OnDragEnded;
  // Valid when OnDragEnded is raised; None after a drag too short to be a swipe.
  Direction DraggingDirection = Direction::None;

  void OnCreated() override;

 private:
  float _positionAtDragStart = 0;
  BOOST_DESCRIBE_CLASS(OfferBannersScrollRect, (Component), (scrollRect), (), ())
};

// The carousel of offers under the out-of-moves, level-fail and no-more-lives screens.
class OfferBanners : public AIndependentUIPanel<OfferBannersProperties> {
 public:
  Ref<Engine::ScrollView> bottomPanelScrollRect;
  Ref<Engine::Stack> horizontalLayoutGroup;
  Ref<OfferBannersScrollRect> offerBannersScrollRect;
  Ref<Object> scrollDotsContainer;
  // Dots are only switched on and off, not created, so there should be as many as banners that can
  // be visible together.
  std::vector<Ref<Engine::Image>> scrollDots;
  Engine::Sprite selectedScrollDotSprite, nonSelectedScrollDotSprite;
  // Their order here settles ties between equal priorities.
  std::vector<Ref<OfferBanner>> offerBanners;
  // Seconds of rest before each idle step.
  float IdleScrollWaitDuration = 5;

  // Lets a screen ask before it opens the panel. It reads the created instance and ignores the
  // journey pass banner.
  static bool CanShowRescueOrLtoBanner(OfferPlacementType offerPlacementType);

  void CheckForDisplay(OfferPlacementType offerPlacementType, int offeredMoveCount);
  void HideOffers();
  void UpdateScrollDots();
  // Any index is accepted and clamped to the visible banners; with none visible, nothing happens.
  void ScrollToIndex(int indexToScroll, float duration);
  void RestartIdleScroll();
  void StopIdleScroll() { _idleRoutine.Stop(); }
  void SendBundleJoinEvent() const;

  void OnCreated() override;
  // Waits for the release of a press that began on a banner, then restarts the idle scroll.
  void OnFrame() override;

 protected:
  void OnShown() override;
  // Without this, a release after hiding would restart the idle scroll.
  void OnHidden() override { _isAnyOfferBannerPressed = false; }

 private:
  int DisplayingCount() const { return static_cast<int>(_displayingBanners.size()); }
  // Needs Properties, so it must not run before the panel has been shown.
  void CheckAgain() { CheckForDisplay(Properties->OfferPlacementType, Properties->OfferedMoveCount); }
  Engine::Task<> ScrollWhileIdle();
  void OnIAPInfoUpdated();
  void OnOfferPurchaseCompleted();
  void OnDragStarted();
  void OnScrollDragEnded();
  void OnOfferBannerIsPressed();

  static inline Ref<OfferBanners> _instance;

  std::vector<Ref<OfferBanner>> _displayingBanners;  // in display order
  // The first follows the scroll position even during a drag; the second stays at the banner where
  // the drag began, as the base for the swipe.
  int _lastSelectedOfferBannerIndex = 0, _indexAtDragStart = 0;
  Direction _idleScrollDirection = Direction::Right;
  Engine::Routine _idleRoutine;
  Engine::Tween _scrollTween;
  // True from the press on a banner until the mouse button goes up or the panel hides.
  bool _isAnyOfferBannerPressed = false;
  // Kept for the analytics event, which names the screen.
  OfferPlacementType _lastPlacementType = OfferPlacementType::None;

  using Base = AIndependentUIPanel<OfferBannersProperties>;
  BOOST_DESCRIBE_CLASS(OfferBanners, (Base),
                       (bottomPanelScrollRect, horizontalLayoutGroup, offerBannersScrollRect, scrollDotsContainer,
                        scrollDots, selectedScrollDotSprite, nonSelectedScrollDotSprite, offerBanners,
                        IdleScrollWaitDuration),
                       (), ())
};
