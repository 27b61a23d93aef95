/*
 * Shows and sells the product that fits the screen on which the player is stuck. CheckForDisplay
 * looks for an active offer for the placement, fills in rewards, price and theme, and activates
 * the banner last. A click looks up the product's handler in _sellers, which UpdateSellers fills
 * apart from what is displayed. When a purchase arrives, OnPurchased saves the rewards first; if
 * it was begun in this run, FollowUp then shows the bundle or continues the board, and tells the
 * carousel.
 */
#include <algorithm>
#include <map>

#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/Image.h"
#include "engine/data/EnumWords.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/RewardGrants.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "store/offers/OfferBanner.h"
#include "store/purchases/IAPManager.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/purchases/StoreRewards.h"
#include "store/purchases/StoreUtils.h"

namespace {

BOOST_DEFINE_ENUM_CLASS(OutlineType, Red, Green, Blue)

// One colour theme of the rescue banner.
struct OutlineProperty {
  OutlineType outlineType = OutlineType::Red;
  Engine::Sprite firstAndSecondRewardBgSprite, bgGoldFrame, PlusSprite, titleBgSprite, buttonFrameSprite;
  // The background object of this theme; ApplyTheme turns it on and those of the other themes off.
  Ref<Object> textureBgToOpen;
  Color JapaneseColor;

  BOOST_DESCRIBE_CLASS(OutlineProperty, (),
                       (outlineType, firstAndSecondRewardBgSprite, bgGoldFrame, PlusSprite, textureBgToOpen,
                        titleBgSprite, buttonFrameSprite, JapaneseColor),
                       (), ())
};

// The list is returned whether or not the query succeeds, so callers must cope with an empty one.
std::vector<Iap::OfferItemInfo> ActiveRescueOffers() {
  std::vector<Iap::OfferItemInfo> offers;
  MarketingSDK::IAP().TryGetOfferItemsWithPlacement(Engine::EnumName(IAPOfferPlacementNames::rescue_offers), offers);
  return offers;
}

// Counted and timed boosters share a level. Other rewards give 0, which no level of 0 or more
// falls below, so they never block an offer.
int UnlockLevelOf(EventRewardType type) {
  switch (type) {
    case EventRewardType::RocketBooster:
    case EventRewardType::RocketBoosterTimed: return RemoteConfigs::BoosterRocketUnlockLevel;
    case EventRewardType::BombBooster:
    case EventRewardType::BombBoosterTimed: return RemoteConfigs::BoosterBombUnlockLevel;
    case EventRewardType::ColorBlasterBooster:
    case EventRewardType::ColorBlasterBoosterTimed: return RemoteConfigs::BoosterColorBlasterUnlockLevel;
    default: return 0;
  }
}

// A booster that is still locked rescues nobody.
bool HasLockedBooster(const IAPProductData& product) {
  // One locked booster rules out the whole product. With an unlock level of 10, a player at 9 is
  // refused and one at 10 is not.
  return std::ranges::any_of(
      StoreUtils::GetIAPItemRewardsFromIAPProductData(&product),
      [](const IAPItemReward& reward) { return GlobalSaveData::Level() < UnlockLevelOf(reward.RewardType); });
}

std::optional<IAPProductData> FindRescueProduct(OfferPlacementType placement) {
  // Ties offer names to screens. An offer whose name is not listed is passed over, so a new one
  // needs an entry. Both no-lives names serve the same screen, and the first fitting one in the
  // order of the active offers wins.
  static const std::map<std::string, OfferPlacementType> placements{
      {"add_moves_offer_1", OfferPlacementType::OutOfMovePopup},
      {"level_fail_offer_1", OfferPlacementType::LevelFailPopup},
      {"no_lives_offer_1a", OfferPlacementType::NoMoreLivesPopup},
      {"no_lives_offer_1b", OfferPlacementType::NoMoreLivesPopup}};
  for (const Iap::OfferItemInfo& offer : ActiveRescueOffers())
    if (const auto found = placements.find(offer.iapData.name);
        found != placements.end() && found->second == placement && !HasLockedBooster(offer.iapData))
      return offer.iapData;
  return std::nullopt;
}

// Sells the product that helps on the present screen: moves, a package for the next try, or lives.
class RescueOfferBanner : public OfferBanner {
 public:
  Ref<Engine::Label> firstRewardAmountText, extraMoveCountDetailedText, extraLifeCountText;
  std::vector<Ref<Engine::Label>> extraMoveCountTexts;
  Ref<BaseRewardAnimationUIItem> secondBaseRewardAnimationUIItems, thirdBaseRewardAnimationUIItem;
  Ref<Object> extraMoveRewardContainer, extraLifeRewardContainer, thirdRewardContainer;
  Ref<Engine::Image> firstRewardBgImage, secondRewardBgImage, PlusImage, firstRewardJapaneseSunImage,
      secondRewardJapaneseSunImage, goldenFrameBgImage, titleBg, buttonOuterFrame;
  Engine::LocalisedText internetConnectionNeededLocalizedString, extraMoveCountDetailedLocalizedString;
  // Needs at least one entry, because GetOutLineProperty falls back on the first.
  std::vector<OutlineProperty> outlinePropertyList;

  OfferBannersType GetOfferBannersType() const override { return OfferBannersType::RescueOffer; }
  // Tests only that a product exists. CheckForDisplay may still decline it for having too few
  // rewards.
  bool CanBeShown(::OfferPlacementType placement) override { return FindRescueProduct(placement).has_value(); }
  // The Android key is the product id throughout this class. UpdateSellers files the handlers
  // under the same key, so a change here must be made there too.
  std::string DisplayedProductId() const override { return IapProductData.iapKey.androidKey; }

  void CheckForDisplay(int offeredMoveCount, ::OfferPlacementType placement) override {
    // Count and placement are stored before anything can return, because Initialize, the click
    // report and FollowUp read them from the members.
    OfferedMoveCount = offeredMoveCount;
    OfferPlacementType = placement;
    // Each early return below therefore leaves the banner hidden, and the carousel skips it.
    GetObject().SetActive(false);
    const std::optional<IAPProductData> product = FindRescueProduct(placement);
    if (!product) return;
    IapProductData = *product;
    const std::vector<IAPItemReward> rewards = StoreUtils::GetIAPItemRewardsFromIAPProductData(&*product);
    // Guards the indexing in Initialize, which reads rewards 0 and 1 in any case and reward 2
    // except on the out-of-moves screen. There the third place shows the move count, so two are
    // enough.
    if (rewards.size() < (placement == ::OfferPlacementType::OutOfMovePopup ? 2u : 3u))
      return Log::Error("The rescue offer {} has too few rewards", product->name);
    Iap::ProductInfo info;
    Game::Modules::InAppPurchasing::IAPManager::TryGetProductInfo(DisplayedProductId(), info);
    Initialize(TitleOf(*product), StoreUtils::GetDisplayEndTimeForIAPProductData(*product), StoreUtils::GetMeta(info),
               rewards);
    GetObject().SetActive(true);
  }

  // Every product has its handler from the start, so a purchase of an earlier run is granted without a lost level.
  void OnCreated() override {
    OfferBanner::OnCreated();
    // The two events may come in either order and more than once; UpdateSellers waits for the
    // config and adds only the handlers that are lacking.
    MarketingSDK::RemoteConfig().OnLoadingCompleted.Add(this, &RescueOfferBanner::UpdateSellers);
    MarketingSDK::IAP().OnIAPInfoUpdated.Add(this, &RescueOfferBanner::UpdateSellers);
  }

 protected:
  void OnActivateButtonClicked() override {
    const auto seller = _sellers.find(DisplayedProductId());
    // A product without a handler and a lost connection end in the same dialog.
    if (seller == _sellers.end() || !MarketingSDK::IsConnectedToInternet())
      return ShowInfoDialog(internetConnectionNeededLocalizedString);
    seller->second.Handler->Purchase("rescue_banner");
  }

 private:
  // The product is kept beside its handler, because a purchase may outlive its catalogue record.
  struct Seller {
    IAPProductData Product;
    std::shared_ptr<IAPPurchaseHandler> Handler;
  };

  static std::string TitleOf(const IAPProductData& product) {
    return StoreUtils::GetBundleContentInfoForLanguage(product.bundleContent).title;
  }

  void UpdateSellers() {
    // Store info may arrive before the remote config. The sellers are then made when loading
    // completes.
    if (!MarketingSDK::RemoteConfig().IsLoadingCompleted()) return;
    for (const Iap::OfferItemInfo& offer : ActiveRescueOffers()) {
      const std::string& productId = offer.iapData.iapKey.androidKey;
      // Creates an empty entry the first time and finds the old one later. Entries are not
      // removed, so a product that is no longer on offer keeps its handler.
      Seller& seller = _sellers[productId];
      // An existing handler is kept, since replacing it would drop a purchase that is under way.
      if (!seller.Handler)
        seller.Handler = std::make_shared<IAPPurchaseHandler>(
            productId, [this](const std::string& id) { return OnPurchased(id); }, nullptr, nullptr);
      // The record stands still during a purchase, so the rewards granted are those of the product
      // as it was when the purchase began.
      if (!seller.Handler->IsPurchasing()) seller.Product = offer.iapData;
    }
  }

  // Relies on CheckForDisplay having stored placement and move count and having checked the number
  // of rewards.
  void Initialize(const std::string& title, DateTime endTime, const IAPProductMeta& meta,
                  const std::vector<IAPItemReward>& rewards) {
    titleText->text = title;
    StoreRewards::ShowOfferTimer(*timerWidget, endTime);
    // Only the amount of the first reward is shown, not its type, so the order of rewards in the
    // product matters.
    firstRewardAmountText->text = Format("x{}", rewards[0].RewardAmount);
    ArrangeBaseRewardAnimationUIItem(rewards[1], *secondBaseRewardAnimationUIItems);

    const bool offersMoves = OfferPlacementType == ::OfferPlacementType::OutOfMovePopup;
    // The placement is tested first, so rewards[2] is not read for a moves offer, which may have
    // only two. A no-lives product whose third reward is not Health is drawn as an ordinary item.
    const bool offersLives = OfferPlacementType == ::OfferPlacementType::NoMoreLivesPopup &&
                             rewards[2].RewardType == EventRewardType::Health;
    // Exactly one of the three containers is on, since the placements behind the two flags exclude
    // each other.
    extraMoveRewardContainer->SetActive(offersMoves);
    extraLifeRewardContainer->SetActive(offersLives);
    thirdRewardContainer->SetActive(!offersMoves && !offersLives);
    if (offersMoves) {
      // The count comes from the screen, not from the product: an offer of 5 moves shows "+5", and
      // the detailed text gets 5 in place of its marker.
      for (const Ref<Engine::Label>& count : extraMoveCountTexts) count->text = Format("+{}", OfferedMoveCount);
      extraMoveCountDetailedText->text = Engine::Replace(extraMoveCountDetailedLocalizedString.Text(), "{[MovesCount]}",
                                                         Engine::ToText(OfferedMoveCount));
    } else if (offersLives) {
      extraLifeCountText->text = Engine::ToText(rewards[2].RewardAmount);
    } else {
      ArrangeBaseRewardAnimationUIItem(rewards[2], *thirdBaseRewardAnimationUIItem);
    }
    costText->text = StoreUtils::GetIAPCostText(meta);
    // Moves are blue, the level-fail package is green, and what remains, the no-lives offer, is
    // red.
    ApplyTheme(GetOutLineProperty(offersMoves                                                  ? OutlineType::Blue
                                  : OfferPlacementType == ::OfferPlacementType::LevelFailPopup ? OutlineType::Green
                                                                                               : OutlineType::Red));
  }

  static void ArrangeBaseRewardAnimationUIItem(const IAPItemReward& reward, BaseRewardAnimationUIItem& item) {
    StoreRewards::ShowOfferReward(item, reward.RewardType, reward.RewardAmount);
  }

  const OutlineProperty& GetOutLineProperty(OutlineType outlineType) const {
    const auto found = std::ranges::find(outlinePropertyList, outlineType, &OutlineProperty::outlineType);
    // An unlisted colour takes the first theme; at(0) throws if the list is empty.
    return found == outlinePropertyList.end() ? outlinePropertyList.at(0) : *found;
  }

  void ApplyTheme(const OutlineProperty& theme) {
    // All backgrounds go off before the chosen one goes on, so the result is right even if two
    // themes share an object.
    for (const OutlineProperty& each : outlinePropertyList) each.textureBgToOpen->SetActive(false);
    theme.textureBgToOpen->SetActive(true);
    goldenFrameBgImage->sprite = theme.bgGoldFrame;
    firstRewardBgImage->sprite = secondRewardBgImage->sprite = theme.firstAndSecondRewardBgSprite;
    PlusImage->sprite = theme.PlusSprite;
    titleBg->sprite = theme.titleBgSprite;
    buttonOuterFrame->sprite = theme.buttonFrameSprite;
    firstRewardJapaneseSunImage->color = secondRewardJapaneseSunImage->color = theme.JapaneseColor;
  }

  bool OnPurchased(const std::string& productId) {
    namespace Utils = Game::Common::Utils;
    // The entry must exist, because the calling handler was made for it in UpdateSellers.
    // References into a std::map stay valid when other products are added.
    const Seller& seller = _sellers.at(productId);
    const MenuRewardsDatas records =
        Utils::GetMenuRewardsDatas(StoreUtils::GetEvenTypeAmountsFromIAPItemRewards(
                                       StoreUtils::GetIAPItemRewardsFromIAPProductData(&seller.Product)),
                                   true);
    // The screen that a purchase of an earlier run was made on is gone.
    const bool hasFollowUp = seller.Handler->IsPurchasing();
    // Saving comes before any popup, so the rewards do not depend on the player closing one. The
    // flag after the records is true only for a purchase begun in this run and finished in the
    // menu.
    Utils::SaveRewards(records, hasFollowUp && GameStatus::CurrentGameState == GameState::Menu,
                       DiffInfo{DiffReason::rescue_banner, DiffReasonAction::iap_buy, seller.Product.id, 1}, true);
    // Records and title are copied into the callback, because UpdateSellers may replace the
    // seller's product before the popup calls back. A late purchase only has its rewards shown,
    // without FollowUp.
    if (hasFollowUp)
      StoreRewards::ShowSuccessPopup(
          {this, [this, records, title = TitleOf(seller.Product)] { FollowUp(records, title); }});
    else
      StoreRewards::ShowLatePurchase(records, TitleOf(seller.Product));
    return true;
  }

  // The game state is read when the popup calls back, not at the purchase. In the menu the bundle
  // is shown at once, whatever the placement.
  void FollowUp(const MenuRewardsDatas& records, const std::string& title) {
    PopupShowProperties look = StoreRewards::PurchaseLook(MenuRewardsAcquireType::Default, title);
    if (GameStatus::CurrentGameState == GameState::Menu) {
      ShowBundle(records, look);
    } else if (OfferPlacementType == ::OfferPlacementType::LevelFailPopup) {
      // The menu is not up yet, so the bundle is handed on by signal, with its popup delayed by
      // the length of the menu's move animation.
      look.PopupDelay = ConstantsManager::UIAnimationConstants().mainMenuMoveAnimationDuration;
      Signals::Get<RequestAddPreWaitingMenuRewardsData>().Dispatch(MakeBundle(records, look));
    } else if (OfferPlacementType == ::OfferPlacementType::OutOfMovePopup && OfferedMoveCount >= 1 &&
               GameStatus::CurrentGameState == GameState::Gameplay &&
               BoardManager::Instance()->BoardState == BoardState::OutOfMove) {
      // Reached only if the board still stands out of moves and at least one move was offered, so
      // the -1 that other screens pass cannot get here. An offer of 5 continues the level with 5
      // moves.
      BoardManager::Instance()->ContinueWithExtraMove(
          OfferedMoveCount, {},
          DiffInfo{DiffReason::level_end, DiffReasonAction::purchase_move_count,
                   LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::Level()});
    }
    // Raised after every branch. The carousel answers by checking its banners again and then
    // calling the screen's own action, so the board has already been continued by then.
    OnOfferPurchaseCompleted.Raise();
  }

  // The product last displayed. It stays when the banner is hidden, and a click buys by its key.
  IAPProductData IapProductData;
  std::map<std::string, Seller> _sellers;  // by product id

  BOOST_DESCRIBE_CLASS(RescueOfferBanner, (OfferBanner),
                       (firstRewardAmountText, firstRewardBgImage, PlusImage, secondBaseRewardAnimationUIItems,
                        secondRewardBgImage, internetConnectionNeededLocalizedString, firstRewardJapaneseSunImage,
                        secondRewardJapaneseSunImage, extraMoveRewardContainer, extraMoveCountTexts,
                        extraMoveCountDetailedText, extraMoveCountDetailedLocalizedString, extraLifeRewardContainer,
                        extraLifeCountText, thirdRewardContainer, thirdBaseRewardAnimationUIItem, goldenFrameBgImage,
                        titleBg, buttonOuterFrame, outlinePropertyList),
                       (), ())
};
// The class has no name outside this file; assets reach it through this registration, and the
// carousel through the OfferBanner base.
ENGINE_COMPONENT(RescueOfferBanner);

}  // namespace
