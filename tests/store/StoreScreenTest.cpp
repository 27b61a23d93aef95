/*
 * Plays the store through the running game: the tests tap objects by their paths, then compare the
 * listed products, the gold, the analytics and the positions on screen. A purchase is followed
 * from the buy button through the confirmation and the success popup to the collected rewards, and
 * these steps have to be made in that order. The gold that the player owns and the gold that the
 * counter shows are read separately, because they differ while rewards are still waiting. One test
 * brings its own catalogue and checks which entries are listed, in what order and with what texts.
 */
#include "engine/draw/Screen.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/iap/IAPManager.h"
#include "store/purchases/StorePopupProps.h"
#include "store/shop/BaseStoreItem.h"
#include "store/shop/StoreArea.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "support/StoreFixture.h"

namespace {

using testing::Contains;
using testing::ElementsAre;

class StoreScreenTest : public StoreFixture {
 protected:
  void SetUp() override { Start(); }

  static StoreArea& Area() { return *UIFrameHelper::UIFrame->GetObject().GetInChildren<StoreArea>(true); }
  // Keeps the order in which the items are found, so that the tests can check the sorting as well
  // as the selection.
  static std::vector<std::string> VisibleItems() {
    std::vector<std::string> ids;
    for (const AStoreUIItem* item : Area().GetObject().GetAllInChildren<AStoreUIItem>())
      ids.push_back(item->ProductId());
    return ids;
  }
  // `path` starts with the product id, as in "pack/buy/label". The result is dereferenced at once,
  // so the part has to exist.
  static Object& ItemPart(const std::string& path) { return *Ref<Object>(Area().scrollRect->content->Find(path)); }
  static std::string ShownGold() { return TextOf("StorePanel", "gold/label"); }

  // A failed ASSERT in a helper leaves only the helper: the calling test would run on without the
  // popup.
  void OpenPopup() {
    Send<RequestShowStorePopup>(
        std::make_shared<StorePopupProps>(true, false, Action<>(this, [this] { ++Continued; }), "test_screen"));
    ASSERT_TRUE(WaitFor("StorePopup"));
  }

  // Adds up over all popups that a test opens, which is why the last test of the popup expects 0,
  // then 1, then 2. Each test gets a new fixture and so starts again at 0.
  int Continued = 0;
};

TEST_F(StoreScreenTest, ABundleFromThePageIsGrantedAtOnceAndShownOnTheHomePage) {
  ShowsScreen("PrematureBoosterInfoPopup");
  RecordedAnalytics analytics;
  Tap("tab0");
  EXPECT_THAT(VisibleItems(), ElementsAre("bundle_one_time_offer", "bundle_offer_1", "coin_offer_1", "coin_offer_2"));
  const int gold = Gold();
  // Remembered as text before the purchase: the gold rises by 3000 at once, but the label has to
  // keep this text until the rewards have been collected.
  const std::string shownGold = ShownGold();
  Do("tap bundle_one_time_offer/buy");
  Do("tap confirmPurchase");
  EXPECT_EQ(Gold(), gold + 3000);
  // The tolerance of 2 leaves room for the time that passes between the grant and this check.
  EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 3600, 2);
  EXPECT_EQ(ShownGold(), shownGold) << "the counter waits for the coins";
  Tap("StoreSuccessPopup/confirm");
  CollectRewards();
  ASSERT_TRUE(WaitFor("PrematureBoosterInfoPopup"));
  EXPECT_THAT(TextOf("PrematureBoosterInfoPopup", "popup/content/text"),
              testing::AllOf(testing::HasSubstr("boosters from level 11"), testing::HasSubstr("powers from level 17")));
  Tap("PrematureBoosterInfoPopup/ok");
  EXPECT_NE(ShownGold(), shownGold);

  Tap("tab0");
  // The one-time offer is gone once it has been bought, and "bundle_offer_2" moves up, so the page
  // still lists four items.
  EXPECT_THAT(VisibleItems(), ElementsAre("bundle_offer_1", "bundle_offer_2", "coin_offer_1", "coin_offer_2"));
  Area().scrollRect->SetVerticalPosition(0);
  Tap("moreOffers");
  EXPECT_EQ(VisibleItems().size(), 9u);
  EXPECT_TRUE(analytics.EconomyAddsUp());
  EXPECT_EQ(analytics.Named("iap").size(), 1u);
  EXPECT_THAT(analytics.Clicks(), testing::IsSupersetOf({"menu_navigation_bar/market", "store/more_offers"}));
}

TEST_F(StoreScreenTest, ThePopupOfTheGoldCounterClosesAfterAPurchaseAndPlaysTheRewards) {
  RecordedAnalytics analytics;
  Tap("MenuPanel/gold");
  Buy("coin_offer_1/buy");
  EXPECT_FALSE(IsOpen("StorePopup"));
  CollectRewards();
  EXPECT_FALSE(IsOpen("PrematureBoosterInfoPopup"));
  EXPECT_THAT(analytics.Clicks(), testing::IsSupersetOf({"currency_hud_widget/market", "store/exit_button"}));
}

// Goes through three cases: a purchase that arrives after the popup was closed, one made inside
// the popup, and one that is confirmed only after its popup has closed. Only the last two may call
// the opener's action.
TEST_F(StoreScreenTest, TheOpenerIsContinuedOnlyByAPurchaseMadeInItsPopup) {
  OpenPopup();
  Tap("StorePopup/close");
  const int gold = Gold();
  const std::string shownGold = ShownGold();
  // Puts the product straight into the save data, without a tap on any buy button. Running the
  // world then grants its 1000 gold, although no popup is open to be continued.
  IAPManagerSaveData::PurchasedProductIds = {"coin_offer_1"};
  World->Run(11);
  EXPECT_EQ(Gold(), gold + 1000);
  EXPECT_NE(ShownGold(), shownGold) << "nothing has held the counter back";
  Tap("StoreSuccessPopup/confirm");
  CollectRewards();
  EXPECT_EQ(Continued, 0);

  OpenPopup();
  Buy("coin_offer_1/buy");
  EXPECT_EQ(Continued, 1);
  EXPECT_FALSE(IsOpen("StorePopup") || MenuRewardsManager::IsShowingAnyRewards());

  OpenPopup();
  Tap("coin_offer_1/buy");
  // Closing the window between the buy tap and the confirmation shows that the opener's action
  // outlives the popup.
  UIFrameHelper::UIFrame->CloseWindow("StorePopup");
  Tap("confirmPurchase");
  EXPECT_EQ(Continued, 2) << "a purchase that was under way when the popup closed still continues";
}

TEST_F(StoreScreenTest, TheDailyGiftAndAStoreEntrySlideInFromTheRight) {
  const auto dailyX = [] { return Part("StorePanel", "daily/slide").GetTransform().LocalPosition().x; };
  Do("tap tab0");
  World->Run(0.05);
  // Shortly after the tap the gift is still far to the right of 540, where it comes to rest.
  // Without this check a gift that never moved would pass too.
  EXPECT_GT(dailyX(), 700);
  World->Run(1);
  EXPECT_NEAR(dailyX(), 540, 0.5);

  Object& card = Part("StorePanel", "daily/slide/card");
  // The entry is added by hand to an existing card, so its rect and its resting place `InitialX`
  // are set here before `Animate` is called.
  BaseStoreItem& entry = card.Add<BaseStoreItem>();
  entry.itemRect = card;
  entry.InitialX = 12;
  entry.Animate(0.3f, 0.2f);
  World->Run(0.1);
  // Checks a point on the way: on a screen 1080 wide, x would be (1080 + 1010) / 2 = 1045. The
  // later check expects the resting place, 12.
  EXPECT_NEAR(card.GetRect().AnchoredPosition().x, (Engine::Screen::Current().Size().x + 1010) / 2, 0.5);
  World->Run(0.5);
  EXPECT_NEAR(card.GetRect().AnchoredPosition().x, 12, 0.5);
}

TEST_F(StoreScreenTest, TheListFollowsTheCatalogue) {
  // The number after the product data falls as the price rises: 9 for a price of 1, 6 for a price
  // of 4. The bundles are expected with the higher numbers first: "mixed" (8), "timed" (7),
  // "lives" (6).
  const auto item = [](const char* id, Iap::ItemType type, float price, std::vector<Iap::ProductContent> rewards) {
    return Iap::MarketItemInfo{type,
                               {.id = id, .name = id, .iapKey = {id, id, price}, .products = rewards},
                               static_cast<int>(10 - price),
                               true};
  };
  using enum Iap::ItemType;
  Iap::MarketList list{
      {item("pack", IapItem, 1, {{"coin", 1, 12500}}), item("lives", Bundle, 4, {{"unlimitedHealthBooster", 1, 120}}),
       item("mixed", Bundle, 2, {{"bombBoosterTimer", 1, 60}, {"rocketBooster", 2, 1}}),
       item("timed", Bundle, 3, {{"bombBoosterTimer", 1, 180}}), item("locked", Bundle, 5, {})},
      "market",
      Iap::SortType::None,
      2};
  // "locked" requires "pack", which this test never buys, so it is missing from every expected
  // list, even after "moreOffers" has been tapped.
  list.items.back().iapData.preRequisiteItemIds = {{"pack"}};
  MarketingSDK::IAP().UpdateInfo({{list}, {}}, "");
  // The settings are handed out as const, hence the cast. The source is changed only while the tab
  // is being opened and is then set to Firebase for the rest of the test.
  auto& source = const_cast<MarketingSettings&>(MarketingSDK::Settings()).IAPInfoSource;
  source = Iap::IAPInfoSource::Brivanta;
  Tap("tab0");
  source = Iap::IAPInfoSource::Firebase;
  EXPECT_THAT(VisibleItems(), ElementsAre("mixed", "timed", "pack"));
  Tap("moreOffers");
  EXPECT_THAT(VisibleItems(), ElementsAre("mixed", "timed", "lives", "pack"));
  // Timed rewards are given in minutes here: 180 is shown as "3h" and 120 as "2h". The bundle that
  // mixes a timed booster with counted ones shows "x2" and no infinity sign.
  for (const auto& [path, text] : {std::pair{"mixed/rewards/cells/boosters/amount", "x2"},
                                   {"timed/rewards/cells/boosters/amount", "3h"},
                                   {"lives/rewards/cells/lives/amount", "2h"},
                                   {"pack/amount", "12 500"},
                                   {"pack/buy/label", "$ 1"}})
    EXPECT_EQ(ItemPart(path).Get<Engine::Label>()->text, text);
  EXPECT_FALSE(ItemPart("mixed/rewards/cells/boosters/infinity").IsActive());

  list.sort = Iap::SortType::HighToLowPrice;
  // Index 3 is "timed". The tab stays open during the update, so the list has to change in place:
  // by falling price, "lives" (4) now comes before "mixed" (2).
  list.items[3].iapData.isActive = false;
  MarketingSDK::IAP().UpdateInfo({{list}, {}}, "market");
  EXPECT_THAT(VisibleItems(), ElementsAre("lives", "mixed", "pack"));
}

}  // namespace
