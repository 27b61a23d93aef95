/*
 * Runs the carousel of offer banners. CheckForDisplay is the centre: it hides everything, lets the
 * banners decide for themselves, collects the visible ones and, from two on, sorts them and starts
 * dots, dragging and idle scrolling. Showing the panel, new store info and a finished purchase
 * lead back to it. Dots, drags, the idle routine and analytics share
 * _lastSelectedOfferBannerIndex, which counts into _displayingBanners. A press or a drag stops the
 * idle routine, and the release starts it with a full wait.
 */
#include "store/offers/OfferBanners.h"

#include <algorithm>
#include <cmath>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/draw/Screen.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/utils/Lists.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/records/EconomyRecords.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/save/SaveManager.h"
#include "store/offers/OfferBannersRemoteSettings.h"
#include "store/offers/limited/LimitedTimeOffersEventData.h"
#include "store/purchases/IAPManagerSaveData.h"
#include "store/purchases/StoreUtils.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(OfferBannersScrollRect);
ENGINE_COMPONENT(OfferBanners);

void OfferBannersScrollRect::OnCreated() {
  scrollRect->DragBegan.Add(this, [this] {
    _positionAtDragStart = scrollRect->HorizontalPosition();
    OnDragStarted.Raise();
  });
  scrollRect->DragEnded.Add(this, [this] {
    // Positions run from 0 to 1, so this is 3 percent of the scroll range. A drag from 0.50 to
    // 0.54 counts as Right, one to 0.52 as None.
    constexpr float SmallestSwipe = 0.03f;
    const float moved = scrollRect->HorizontalPosition() - _positionAtDragStart;
    DraggingDirection = moved >= SmallestSwipe    ? Direction::Right
                        : moved <= -SmallestSwipe ? Direction::Left
                                                  : Direction::None;
    // Raised after DraggingDirection is set, because OnScrollDragEnded reads it.
    OnDragEnded.Raise();
  });
}

void OfferBanners::OnCreated() {
  // CanShowRescueOrLtoBanner is static and reaches the banners through this, so it depends on the
  // carousel having been created.
  _instance = this;
  bottomPanelScrollRect->Scrolled.Add(this, &OfferBanners::UpdateScrollDots);
  offerBannersScrollRect->OnDragStarted.Add(this, &OfferBanners::OnDragStarted);
  offerBannersScrollRect->OnDragEnded.Add(this, &OfferBanners::OnScrollDragEnded);
  Signals::Get<OfferBannerIsPressed>().AddListener(this, &OfferBanners::OnOfferBannerIsPressed);
  MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, &OfferBanners::OnIAPInfoUpdated);
  for (const Ref<OfferBanner>& banner : offerBanners)
    banner->OnOfferPurchaseCompleted.Add(this, &OfferBanners::OnOfferPurchaseCompleted);
}

bool OfferBanners::CanShowRescueOrLtoBanner(OfferPlacementType offerPlacementType) {
  if (!OfferBannersRemoteSettings::IsActiveOn(offerPlacementType)) return false;
  bool canShow = false;
  Engine::Guarded([&] {
    // The journey pass banner does not count. canShow keeps its false if the guarded body does not
    // finish.
    canShow = std::ranges::any_of(_instance->offerBanners, [&](const Ref<OfferBanner>& banner) {
      return banner->GetOfferBannersType() != OfferBannersType::JourneyPassOffer &&
             banner->CanBeShown(offerPlacementType);
    });
  });
  return canShow;
}

void OfferBanners::OnShown() {
  Engine::RectTransform& rect = PanelRect();
  rect.SetAnchor({0.5f, 0});
  rect.SetSize({887, 348});
  // Only the Y of the caller's position is used; X stays 0 on the horizontally centred anchor.
  rect.SetAnchoredPosition({0, Properties->AnchoredPosition.y});
  rect.SetLocalScale(1);
  CheckAgain();
  _isAnyOfferBannerPressed = false;
}

void OfferBanners::OnIAPInfoUpdated() {
  // While the panel is hidden nothing is lost by skipping, since OnShown checks again.
  if (GetObject().IsActive()) CheckAgain();
}

void OfferBanners::OnOfferPurchaseCompleted() {
  CheckAgain();
  Action<>(Properties->OnOfferPurchaseCompleted)();  // a copy, because the screen may show the panel anew
}

void OfferBanners::HideOffers() {
  for (const Ref<OfferBanner>& banner : offerBanners) banner->GetObject().SetActive(false);
  _displayingBanners.clear();
  // The idle routine steps through _displayingBanners, so it must not go on once the list is
  // empty.
  StopIdleScroll();
  _scrollTween.Kill();
  scrollDotsContainer->SetActive(false);
  bottomPanelScrollRect->SetOn(false);
}

void OfferBanners::CheckForDisplay(OfferPlacementType offerPlacementType, int offeredMoveCount) {
  _lastPlacementType = offerPlacementType;
  // Hiding comes before the settings test, so banners of an earlier placement go away even when
  // this one is switched off.
  HideOffers();
  if (!OfferBannersRemoteSettings::IsActiveOn(offerPlacementType)) return;
  float width = 0;
  for (const Ref<OfferBanner>& banner : offerBanners) {
    Engine::Guarded([&] { banner->CheckForDisplay(offeredMoveCount, offerPlacementType); });
    // What counts is whether the banner's object is active after its own check, not a returned
    // value.
    if (!banner->IsDisplaying()) continue;
    _displayingBanners.push_back(banner);
    width += banner->RectTransform().Width();
  }
  // The part of the screen beyond the canvas width, plus 100. A screen of 2000 with a canvas of
  // 1800 gives 300; a narrower screen gives 100.
  const float spacing =
      std::max(0.0f, Engine::Screen::Current().Size().x - UIFrameHelper::GetUIFrameCanvasWidth()) + 100;
  Engine::RectTransform& content = bottomPanelScrollRect->Content();
  // There is one gap fewer than banners: two of 800 with a spacing of 100 make 1700. The max keeps
  // an empty list from giving a negative gap count.
  content.SetWidth(width + spacing * static_cast<float>(std::max(DisplayingCount() - 1, 0)));
  content.SetAnchoredX(0);
  horizontalLayoutGroup->spacing = spacing;
  // A single banner needs no dots, dragging or idle scrolling, and HideOffers has already turned
  // these off.
  if (DisplayingCount() < 2) return;

  // Lower priorities come first. The sort is stable, so equal priorities keep the order of
  // offerBanners.
  std::ranges::stable_sort(_displayingBanners, {}, [](const Ref<OfferBanner>& banner) {
    return OfferBannersRemoteSettings::GetOfferBannerPriority(banner->GetOfferBannersType());
  });
  // Moving each banner to the end in turn leaves the siblings, and so the layout, in sorted order.
  for (const Ref<OfferBanner>& banner : _displayingBanners) banner->GetObject().SetLastSibling();
  scrollDotsContainer->SetActive(true);
  bottomPanelScrollRect->SetOn(true);
  UpdateScrollDots();
  ScrollToIndex(0, 0);
  RestartIdleScroll();
}

void OfferBanners::UpdateScrollDots() {
  const int count = DisplayingCount();
  if (count < 2) return;
  const float position = bottomPanelScrollRect->HorizontalPosition();
  // Cuts the range into equal parts, one for each banner. With three, 0.5 gives ceil(1.5) - 1 = 1.
  // Position 0 would give -1 and is clamped to 0.
  _lastSelectedOfferBannerIndex =
      std::clamp(static_cast<int>(std::ceil(position * static_cast<float>(count))) - 1, 0, count - 1);
  int index = 0;
  for (const Ref<Engine::Image>& dot : scrollDots) {
    dot->GetObject().SetActive(index < count);
    dot->sprite = index++ == _lastSelectedOfferBannerIndex ? selectedScrollDotSprite : nonSelectedScrollDotSprite;
  }
}

void OfferBanners::ScrollToIndex(int indexToScroll, float duration) {
  const int last = DisplayingCount() - 1;
  if (last < 0) return;
  // The index must be set before SendBundleJoinEvent, which reports the banner it points at.
  const int index = _lastSelectedOfferBannerIndex = std::clamp(indexToScroll, 0, last);
  SendBundleJoinEvent();
  // The ends are exact and the others lie between. With four banners the positions are 0, 0.4, 0.6
  // and 1, which UpdateScrollDots maps back to 0, 1, 2 and 3.
  const float position = index == 0      ? 0
                         : index == last ? 1
                                         : static_cast<float>(index + 1) / static_cast<float>(last + 2);
  // The old tween and any remaining scroll speed would pull against the new tween.
  _scrollTween.Kill();
  bottomPanelScrollRect->Stop();
  _scrollTween = Engine::Tweens::ScrollX(*bottomPanelScrollRect, position, duration);
}

void OfferBanners::RestartIdleScroll() {
  StopIdleScroll();
  if (DisplayingCount() >= 2) _idleRoutine = StartRoutine(ScrollWhileIdle());
}

Engine::Task<> OfferBanners::ScrollWhileIdle() {
  for (;;) {
    co_await Engine::Seconds(IdleScrollWaitDuration);
    // Turns round at the ends: three banners are visited as 0, 1, 2, 1, 0. RestartIdleScroll
    // starts the routine only with two or more, so both ends are never the same banner.
    if (_lastSelectedOfferBannerIndex == DisplayingCount() - 1) _idleScrollDirection = Direction::Left;
    if (_lastSelectedOfferBannerIndex == 0) _idleScrollDirection = Direction::Right;
    ScrollToIndex(_lastSelectedOfferBannerIndex + (_idleScrollDirection == Direction::Right ? 1 : -1), 1);
  }
}

void OfferBanners::OnDragStarted() {
  StopIdleScroll();
  _scrollTween.Kill();
  _indexAtDragStart = _lastSelectedOfferBannerIndex;
}

// The dots follow the drag, so counting from the present index would skip a banner after a long swipe.
void OfferBanners::OnScrollDragEnded() {
  if (DisplayingCount() < 2) return;
  const Direction direction = offerBannersScrollRect->DraggingDirection;
  // One step at most, however long the swipe. From banner 1, Right goes to 2, Left to 0, and None
  // snaps back to 1; ScrollToIndex clamps at the ends.
  ScrollToIndex(_indexAtDragStart + (direction == Direction::Right) - (direction == Direction::Left), 0.25f);
  RestartIdleScroll();
}

void OfferBanners::OnOfferBannerIsPressed() {
  StopIdleScroll();
  _isAnyOfferBannerPressed = true;
}

void OfferBanners::OnFrame() {
  // The release is polled here, so it is noticed wherever the pointer is by then.
  if (!_isAnyOfferBannerPressed || !Brivanta::Utility::GenericUtilities::InputHandler::GetMouseButtonUp()) return;
  _isAnyOfferBannerPressed = false;
  RestartIdleScroll();
}

// Reports a product once, when its banner is first scrolled to. Despite its name,
// ShownRescueOfferIds also takes limited offers.
void OfferBanners::SendBundleJoinEvent() const {
  if (!LimitedTimeOffersEventSaveData::limitedTimeOffersEventData) return;
  const OfferBanner& banner = *_displayingBanners.at(static_cast<std::size_t>(_lastSelectedOfferBannerIndex));
  const std::string productId = banner.DisplayedProductId();
  Iap::OfferItemInfo offer;
  if (!MarketingSDK::IAP().TryGetOfferItem(productId, offer, true)) return;
  if (Game::Common::Contains(IAPManagerSaveData::ShownRescueOfferIds, productId)) return;
  const bool isRescue = banner.GetOfferBannersType() == OfferBannersType::RescueOffer;
  TallymetricEventHelper::SendBundleJoinEvent(
      productId, isRescue ? BundleType::rescue_offer : BundleType::limited_offer,
      StoreUtils::GetBundleContentInfoForEnglish(offer.iapData.bundleContent).title,
      _lastPlacementType == OfferPlacementType::None ? "undefined" : GetOfferScreenName(_lastPlacementType), {},
      offer.iapData.id);
  IAPManagerSaveData::ShownRescueOfferIds.push_back(productId);
  // Saved at once, so the product is not reported again in a later run.
  SaveManager::SaveClass<IAPManagerSaveData>();
}
