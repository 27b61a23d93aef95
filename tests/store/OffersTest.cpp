/*
 * Checks rescue offers and limited-time offers from the catalogue to the reward: a test publishes
 * offers or uses the shipped ones, opens the panel or popup that shows them, buys, and compares
 * gold, moves, lives and the saved offer. The saved limited offer is shared state that the tests
 * read and sometimes change directly. Levels are chosen for what they unlock: rescues appear from
 * level 11 and shipped limited offers from level 25. A separate search for the cheapest purchase
 * in the shop gives the price against which the advertised discounts are measured.
 */
#include <cmath>
#include <limits>
#include <map>

#include "app/game/SceneReload.h"
#include "board/level/LevelManager.h"
#include "engine/device/DeviceState.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "store/offers/OfferBanners.h"
#include "store/offers/OfferBannersRemoteSettings.h"
#include "store/offers/limited/LimitedTimeOffersEventManager.h"
#include "store/purchases/GoldPack.h"
#include "store/purchases/StoreUtils.h"
#include "support/RecordedAnalytics.h"
#include "support/StoreFixture.h"

namespace {

using testing::ElementsAre;

class OffersTest : public StoreFixture {
 protected:
  static OfferBanners& Carousel() { return *UIFrameHelper::UIFrame->GetObject().GetInChildren<OfferBanners>(true); }
  // Returns the saved offer itself and not a copy, so a change made through it is a change to the
  // save data. It is empty while no offer is there, and a reference taken from it is worth nothing
  // after the offer is replaced.
  static std::optional<LimitedTimeOffersEventData>& Offer() {
    return LimitedTimeOffersEventSaveData::limitedTimeOffersEventData;
  }
  static int Moves() { return LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(); }

  // Publishes one of the shipped limited-time offers as a backend would.
  void PublishOffer(const std::string& id, int remainingTime = 3600) {
    Iap::OfferItemInfo item;
    // Makes a misspelt id fail here; otherwise the loop below would quietly switch off the whole
    // placement.
    ASSERT_TRUE(MarketingSDK::IAP().TryGetOfferItem(id, item, true));
    std::vector<Iap::OfferItemInfo> items;
    MarketingSDK::IAP().TryGetOfferItemsWithPlacement("limited_offers", items, true);
    for (Iap::OfferItemInfo& each : items) {
      // The other offers stay in the list but are inactive, so the manager has just one to choose
      // from. The remaining time counts in seconds from now, and -1 stands for an offer without an
      // end.
      each.iapData.isActive = each.key == id;
      each.iapData.remainingTime = remainingTime;
    }
    MarketingSDK::IAP().UpdateInfo({{}, {{items, "limited_offers"}}}, "limited_offers");
    // Gives the game a few frames to take over the new catalogue. While a purchase is open the
    // saved offer stays as it was, even after this wait.
    World->Run(0.1);
  }
  void RunOutOfMoves() {
    Do("debug start DL3");
    Do("debug lose");
    ASSERT_TRUE(WaitFor("OutOfMovePanel"));
  }
};

TEST_F(OffersTest, ARescueContinuesTheLevelOnlyWhileTheBoardWaitsOutOfMoves) {
  StartAtLevel(11);
  RunOutOfMoves();
  EXPECT_FALSE(Carousel().scrollDotsContainer->IsActive()) << "one banner has no dots";
  RecordedAnalytics analytics;
  const int gold = Gold();
  Buy("buyRescue");
  ASSERT_TRUE(WaitForTurn());
  // The rescue puts 5 moves on the board, where none were left.
  EXPECT_EQ(Moves(), 5);
  EXPECT_EQ(Gold(), gold + 2000);
  EXPECT_THAT(analytics.Clicks(), testing::Contains("out_of_move/first_purchase"));
  EXPECT_TRUE(analytics.EconomyAddsUp());

  // Delivers another rescue while the board is in play and not waiting. The gold is credited
  // again, 2000 + 2000, but the moves stay at 5, because extra moves belong only to a board that
  // has run out.
  IAPManagerSaveData::PurchasedProductIds = {"add_moves_offer_1"};
  World->Run(11);
  EXPECT_EQ(Gold(), gold + 4000);
  EXPECT_EQ(Moves(), 5);
}

TEST_F(OffersTest, RescuesOfTheFailPanelAndTheLivesPopupPlayTheirRewardsInTheMenu) {
  StartAtLevel(11);
  RunOutOfMoves();
  while (IsOpen("OutOfMovePanel")) Tap("OutOfMovePanel/close");
  // With the out-of-moves panel closed the level is lost, so the rescue bought now can no longer
  // continue it; its rewards are played in the menu instead.
  const int gold = Gold();
  Buy("buyRescue");
  CollectRewards();
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(Gold(), gold + 2000);

  Do("debug lives 0");
  Tap("MenuPanel/lives");
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  // Gives the game time to notice that the network is gone. A tap on the button must then start no
  // purchase and raise no warning either.
  World->Run(2.1);
  Tap("buyRescue");
  EXPECT_FALSE(IsOpen("WaitingForPurchasePopup") || IsOpen("StoreWarningPopup"));
  Engine::DeviceState::Current().network = Engine::Reachability::LocalNetwork;
  World->Run(4);
  Buy("buyRescue");
  CollectRewards();
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 5);
  EXPECT_FALSE(IsOpen("NoMoreLivesPopup"));
  // 2000 from the rescue of the fail panel and 1500 from the one for lives.
  EXPECT_EQ(Gold(), gold + 3500);
}

TEST_F(OffersTest, ALimitedOfferBoughtWhileOutOfMovesRefreshesTheGoldAndLeavesThePanelOpen) {
  // The lower number comes first, so the limited offer stands before the rescue, against the order
  // this test would otherwise depend on.
  SetRemote("OfferBannersPriorities", R"({"RescueOffer": 1, "LimitedTimeOffer": 0})");
  StartAtLevel(25);
  RunOutOfMoves();
  // The amount is read before the purchase because the sale takes the offer out of the save data.
  // It relies on gold being the first reward of the offer.
  const int gold = Gold(), offered = Offer()->GetRewards().front().Amount;
  Buy("buyOffer");
  EXPECT_EQ(Gold(), gold + offered);
  EXPECT_EQ(TextOf("OutOfMovePanel", "gold/label"), std::to_string(Gold()));
  // A limited offer brings no moves, so the level is still lost unless a rescue follows, and the
  // panel has to stay open for that.
  EXPECT_EQ(Moves(), 0);
  EXPECT_FALSE(MenuRewardsManager::IsShowingAnyRewards());
  Buy("buyRescue");  // It has taken the place of the sold offer.
  ASSERT_TRUE(WaitForTurn());
  EXPECT_EQ(Moves(), 5);
}

TEST_F(OffersTest, ARescueWithTooFewRewardsIsLoggedAndHiddenAndTheNextLivesOfferTakesOver) {
  StartAtLevel(11);
  std::vector<Iap::OfferItemInfo> items;
  MarketingSDK::IAP().TryGetOfferItemsWithPlacement("rescue_offers", items);
  // Refers into the list, so the edits below change what the publishing lambda sends. The list
  // must keep its size, and the id must exist in it, since the result of the search is used
  // unchecked.
  IAPProductData& first = std::ranges::find(items, "no_lives_offer_1a", &Iap::OfferItemInfo::key)->iapData;
  const auto publish = [&] { MarketingSDK::IAP().UpdateInfo({{}, {{items, "rescue_offers"}}}, "rescue_offers"); };
  Do("debug lives 0");
  Tap("MenuPanel/lives");
  const OfferBanner& banner = *Carousel().offerBanners.front();
  // One product fewer leaves the offer with too few rewards: it is logged once by its id and its
  // banner disappears.
  first.products.pop_back();
  publish();
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("no_lives_offer_1a")));
  EXPECT_FALSE(banner.IsDisplaying());

  // While the faulty offer is active, no other takes its place. Only when it is switched off does
  // the next offer for lives appear and can be bought.
  first.isActive = false;
  publish();
  Buy("buyRescue");
  EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 3600, 5) << "rescues count seconds";
}

TEST_F(OffersTest, TheCarouselOrdersScrollsAndReportsEachOfferOnce) {
  StartAtLevel(11);
  PublishOffer("limited_offer_3");
  RecordedAnalytics analytics;
  Do("debug lives 1");
  Tap("MenuPanel/lives");
  const auto position = [] { return Carousel().bottomPanelScrollRect->HorizontalPosition(); };
  // The carousel moves on by itself: it starts at the first banner, has reached the second after 6
  // seconds and is back at the first after 4.6 more.
  for (const float expected : {0.0f, 1.0f, 0.0f}) {
    EXPECT_NEAR(position(), expected, 0.01);
    World->Run(expected == 0 ? 6 : 4.6);
  }
  // The first banner came round again in the loop, yet there are two events for two offers, since
  // an offer is reported only when it is first shown.
  EXPECT_EQ(analytics.Named("bundle_join").size(), 2u);
  EXPECT_THAT(IAPManagerSaveData::ShownRescueOfferIds, ElementsAre("no_lives_offer_1a", "limited_offer_3"));
  // A drag to the right by 120 pixels brings the first banner back.
  Do(Format("drag 300 {0} 340 {0} 420 {0}", Engine::Screen::Current().Height() - 250));
  World->Run(0.4);
  EXPECT_NEAR(position(), 0, 0.01);
  Tap("NoMoreLivesPopup/close");

  // One priority is given as a string and the other as a number, and both must be understood. 10
  // is lower than 30, so the limited offer now leads.
  OfferBannersRemoteSettings::OfferBannersPriorities = R"({"RescueOffer": "30", "LimitedTimeOffer": 10})";
  Tap("MenuPanel/lives");
  const int gold = Gold();
  Buy("buyOffer");
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 15000);
  // 64800 seconds are 18 hours. The wide tolerance leaves room for the time spent collecting the
  // rewards.
  EXPECT_NEAR(PlayerHealthManager::UnlimitedRemainingTime(), 64800, 60) << "offers count seconds";

  // This switch covers the fail popup only; the out-of-moves popup keeps its banner.
  OfferBannersRemoteSettings::FailRetryOffersActive = false;
  EXPECT_FALSE(OfferBanners::CanShowRescueOrLtoBanner(OfferPlacementType::LevelFailPopup));
  EXPECT_TRUE(OfferBanners::CanShowRescueOrLtoBanner(OfferPlacementType::OutOfMovePopup));
}

TEST_F(OffersTest, ACatalogueUpdateDuringAPurchaseWaitsUntilItHasEnded) {
  Start();
  PublishOffer("limited_offer_1");
  const int gold = Gold();
  Tap("LimitedOfferButton");
  // The purchase stays open until it is confirmed further down, so the next update of the
  // catalogue falls into the middle of it.
  Tap("LimitedTimeOffersEventPopup/buy");
  PublishOffer("limited_offer_2", -1);
  // Had the new offer been taken over at once, the player would pay for the first offer with the
  // second in its place. It follows after the purchase has ended.
  EXPECT_EQ(Offer()->iapKeyInfo.androidKey, "limited_offer_1");
  Do("tap confirmPurchase");
  Tap("StoreSuccessPopup/confirm");
  CollectRewards();
  EXPECT_EQ(Gold(), gold + 6000);
  ASSERT_TRUE(Offer());
  EXPECT_EQ(Offer()->iapKeyInfo.androidKey, "limited_offer_2");
  Tap("LimitedOfferButton");
  EXPECT_FALSE(Part("LimitedTimeOffersEventPopup", "popup/timer").IsActive()) << "this offer has no end";
  LimitedTimeOffersEventData copy;
  std::string error;
  ASSERT_TRUE(Engine::ReadJson(Engine::WriteJson(*Offer()), copy, error)) << error;
  // The special end time must survive writing and reading, or an offer without an end would come
  // back from the save with one.
  EXPECT_EQ(copy.expireDateTime, NoEndTime);
}

TEST_F(OffersTest, ThePopupOfALimitedOfferClosesWhenTheOfferEnds) {
  Start();
  for (const bool isPurchasing : {false, true}) {
    PublishOffer("limited_offer_1", 5);
    Tap("LimitedOfferButton");
    if (isPurchasing) Tap("LimitedTimeOffersEventPopup/buy");
    // The offer lasts 5 seconds, so it is over by now. The popup closes by itself, except while a
    // purchase is open; then it waits for the outcome and closes after the cancelled purchase has
    // been acknowledged.
    World->Run(7);
    EXPECT_EQ(IsOpen("LimitedTimeOffersEventPopup"), isPurchasing);
  }
  Do("tap cancelPurchase");
  Tap("StoreWarningPopup/ok");
  EXPECT_FALSE(IsOpen("LimitedTimeOffersEventPopup"));
}

TEST_F(OffersTest, AnOfferEndsOnTimeAlsoWhenTheSceneWasReloaded) {
  Start();
  PublishOffer("limited_offer_1");
  const DateTime end = Offer()->expireDateTime;
  Do("away 600");
  Engine::Loop::Of<SceneReload>().Begin();
  World->Run(5);
  ASSERT_TRUE(Offer());
  // The end is a fixed moment. If the 3600 seconds were counted again after the reload, it would
  // move by the ten minutes spent away.
  EXPECT_EQ(Offer()->expireDateTime, end);
}

TEST_F(OffersTest, TheEndThatAnotherDeviceHasSavedStays) {
  Start();
  PublishOffer("limited_offer_1");
  // Shifts the saved end by 20 seconds and remembers the result. Publishing the same offer again
  // must not compute a new end from its remaining time.
  const DateTime end = Offer()->expireDateTime += std::chrono::seconds(20);
  PublishOffer("limited_offer_1");
  EXPECT_EQ(Offer()->expireDateTime, end);
}

TEST_F(OffersTest, TheStoreItemLeavesTheGrantToTheManager) {
  Start();
  PublishOffer("limited_offer_3");
  const int gold = Gold();
  Tap("tab0");
  Buy("limited_offer_3/buy");
  CollectRewards();
  // Leaves time for a second grant to arrive, in case the store item and the manager both paid
  // out. Only one payment of 15000 may show.
  World->Run(11);
  EXPECT_EQ(Gold(), gold + 15000);
  EXPECT_FALSE(Offer());
  PublishOffer("limited_offer_3");
  EXPECT_FALSE(Offer()) << "it is sold out";
}

TEST_F(OffersTest, AutomaticPopupRulesAndTheOneBundleJoinEvent) {
  Start();
  RecordedAnalytics analytics;
  PublishOffer("limited_offer_1");
  PublishOffer("limited_offer_2");
  EXPECT_EQ(analytics.Named("bundle_join").size(), 1u);
  const int unlockSession = LimitedTimeOffersEventSaveData::UnlockedSessionId;
  // Type 0 never opens the popup, type 1 does so only in the session that unlocked the offer, and
  // type 2 in any session. Levels still to wait hold it back in both of the latter.
  const struct {
    int Type, LevelsToWait, Session;
    bool Pops;
  } cases[] = {{0, 0, unlockSession, false},
               {1, 0, unlockSession, true},
               {1, 1, unlockSession, false},
               {1, 0, 99, false},
               {2, 0, 99, true},
               {2, 1, 99, false}};
  // Must be a reference: the case number in the message is the distance of this element from the
  // start of the array, which a copy would not have.
  for (const auto& each : cases) {
    LimitedTimeOffersEventRemoteSettings::LimitedTimeOfferAutoPopupType = each.Type;
    Offer()->autoPopupRemainingLevelToShow = each.LevelsToWait;
    EXPECT_EQ(LimitedTimeOffersEventManager::Instance()->CanShowAutoPopup(each.Session), each.Pops)
        << "case " << &each - cases;
  }
}

TEST_F(OffersTest, ShippedOffersPopUpOncePerIntervalAndTakeTurnsByDay) {
  SetRemote("LimitedTimeOfferAutoPopupType", "2");
  SetRemote("ManagerPriorities", R"({"LimitedTimeOffersBundle": -1})");
  StartAtLevel(24);
  EXPECT_FALSE(Offer());
  ASSERT_TRUE(WinLevel());
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("LimitedTimeOffersEventPopup"); }, 20))
      << "the win that reaches the unlock level brings the first offer";
  EXPECT_EQ(Offer()->autoPopupRemainingLevelToShow, 5);
  // A copy, because the saved offer is replaced when the next day's turn begins.
  const LimitedTimeOffersEventData first = *Offer();
  Do("away 600");
  Restart();
  World->Run(2);
  // Five levels must pass before the next automatic popup, and a restart wins none.
  EXPECT_FALSE(IsOpen("LimitedTimeOffersEventPopup"));
  EXPECT_LT(std::chrono::abs(Offer()->expireDateTime - first.expireDateTime), std::chrono::seconds(5))
      << "a restart does not extend the offer";

  // One day later the turn passes to another of the shipped offers.
  Do("away 86400");
  World->Run(1.1);
  EXPECT_TRUE(LimitedTimeOffersEventManager::IsOfferRunning());
  EXPECT_NE(Offer()->iapKeyInfo.androidKey, first.iapKeyInfo.androidKey);
}

TEST_F(OffersTest, AnOfferThatWasBoughtIsSoldAgainAtItsNextTurn) {
  StartAtLevel(25);
  const std::string id = Offer()->iapKeyInfo.androidKey;
  // Marks the offer as sold without going through a purchase, since only the return of the stock
  // matters here.
  IAPManagerSave::SoldItems[id].PurchasedCount = 1;
  Do("away 600");
  EXPECT_FALSE(MarketingSDK::IAP().HasStock(id));
  // The moment is the same and only the local date may differ. Stock that followed the local
  // calendar could come back too early in one of these zones.
  for (const int timeZone : {0, 9, -9}) {
    Kill();
    Time::UseSteppedClock(Time::Utc(), std::chrono::hours(timeZone));
    Start();
    EXPECT_FALSE(MarketingSDK::IAP().HasStock(id)) << timeZone;
    EXPECT_NE(Offer()->iapKeyInfo.androidKey, id) << timeZone;
  }
  // The turn comes round again after three days, and the sold offer is in stock once more.
  Restart(Time::Utc() + std::chrono::days(3));
  EXPECT_EQ(Offer()->iapKeyInfo.androidKey, id);
}

TEST_F(OffersTest, TheBackendsOffersAreAlsoSoldAgainAtTheirNextTurn) {
  StartAtLevel(25);
  const std::string id = Offer()->iapKeyInfo.androidKey;
  std::vector<Iap::OfferItemInfo> items;
  ASSERT_TRUE(MarketingSDK::IAP().TryGetOfferItemsWithPlacement("limited_offers", items, true));
  // Plays a reply of the backend. Only the remaining time differs between replies, so a new turn
  // can be recognised only by the end that follows from it.
  const auto answer = [&](int remainingTime) {
    for (Iap::OfferItemInfo& each : items) each.iapData.remainingTime = remainingTime;
    MarketingSDK::RemoteConfig().OnIAPInfoUpdated.Raise(
        std::make_shared<const Iap::IAPInfo>(Iap::IAPInfo{{}, {{items, "limited_offers"}}}), "limited_offers", {});
  };
  answer(3600);
  IAPManagerSave::SoldItems[id].PurchasedCount = 1;
  // The end seems to lie 600 seconds earlier than before. Such a small shift is still the same
  // turn, so the sold offer must not return.
  answer(3000);  // by a server whose clock is ten minutes ahead
  EXPECT_FALSE(MarketingSDK::IAP().HasStock(id));
  // Now the end lies a whole day later, which is a new turn, and the offer may be sold again.
  answer(3600 + 86400);
  EXPECT_TRUE(MarketingSDK::IAP().HasStock(id));
}

TEST_F(OffersTest, ShippedOffersDoNotTakeThePlaceOfTheBackendsOwn) {
  StartAtLevel(25);
  std::vector<Iap::OfferItemInfo> items;
  ASSERT_TRUE(MarketingSDK::IAP().TryGetOfferItemsWithPlacement("limited_offers", items));
  // A new key makes this an offer that the shipped catalogue does not know, so it can be told
  // apart after the shipped offers have been requested below.
  items.front().iapData.iapKey.androidKey = "backend_offer";
  MarketingSDK::IAP().UpdateInfo({{}, {{{items.front()}, "limited_offers"}}}, "limited_offers");
  World->Run(0.5);
  ASSERT_EQ(Offer()->iapKeyInfo.androidKey, "backend_offer");
  Send<RequestSendIAPInfoUpdateForOffers>();
  World->Run(0.5);
  EXPECT_EQ(Offer()->iapKeyInfo.androidKey, "backend_offer");
}

TEST_F(OffersTest, RescuesWithBoostersWaitUntilBoostersCanBeUsed) {
  for (const int level : {10, 11}) {
    StartAtLevel(level);
    for (const auto placement : {OfferPlacementType::OutOfMovePopup, OfferPlacementType::LevelFailPopup})
      EXPECT_EQ(OfferBanners::CanShowRescueOrLtoBanner(placement), level == 11);
  }
}

// The cheapest way to buy some things in the shop, where boosters and super powers are sold for gold.
class ShopPrice {
 public:
  using Things = std::map<EventRewardType, double>;
  ShopPrice() {
    MarketingSDK::IAP().TryGetMarketItemsWithPlacement("market", _market);
    // Dearest first. The search relies on no particular order for its result, but large products
    // cover much at once and the remaining ones have less to fill.
    std::ranges::sort(_market, std::greater(), [](const auto& item) { return item.iapData.iapKey.usdPrice; });
  }

  // Returns the budget if nothing cheaper is found.
  double Of(const Things& wanted, double budget = 100, std::size_t next = 0) const {
    if (CostInGold(wanted) <= 0) return 0;
    if (next == _market.size()) return budget;
    const IAPProductData& product = _market[next].iapData;
    double best = Of(wanted, budget, next + 1);
    Things rest = wanted;
    // Stops at the stock as well: with a stock of 1 the second round is refused, while a negative
    // stock never matches and so sets no limit.
    for (int bought = 1; bought * product.iapKey.usdPrice < best && bought - 1 != product.stockCount; ++bought) {
      const double price = bought * product.iapKey.usdPrice;
      // The rest is kept from round to round, so each round takes off one more unit of the
      // product. Amounts may fall below zero; surplus gold then helps to pay for missing boosters.
      for (const auto& [type, amount] : StoreUtils::GetIAPItemRewardsFromIAPProductData(&product)) rest[type] -= amount;
      best = std::min(best, price + Of(rest, best - price, next + 1));
    }
    return best;
  }

 private:
  // Above 0 as long as something is missing. Only bundles have unlimited lives.
  static double CostInGold(const Things& wanted) {
    double gold = 0;
    for (const auto& [type, amount] : wanted) {
      if (type == EventRewardType::Gold) gold += amount;
      // Gold cannot buy unlimited lives, so while some are missing the cost is infinite and no
      // surplus of gold can make up for it.
      if (type == EventRewardType::UnlimitedHealthBooster && amount > 0) return std::numeric_limits<double>::infinity();
    }
    for (const PurchasePopupType each :
         {PurchasePopupType::RocketBooster, PurchasePopupType::BombBooster, PurchasePopupType::ColorBlasterBooster,
          PurchasePopupType::TileBreaker, PurchasePopupType::RowBreaker, PurchasePopupType::ColumnBreaker}) {
      const GoldPack pack = GoldPack::Of(each);
      // Packs are sold whole: 4 pieces from packs of 3 take two packs. The amount wanted is a
      // double, so the division keeps the fraction that is rounded up.
      if (const auto found = wanted.find(pack.Reward); found != wanted.end() && found->second > 0)
        gold += std::ceil(found->second / pack.Amount) * pack.Cost;
    }
    return gold;
  }

  std::vector<Iap::MarketItemInfo> _market;
};

TEST_F(OffersTest, DiscountsAreNoHigherThanWhatTheShopCharges) {
  StartAtLevel(25);
  std::vector<Iap::OfferItemInfo> offers;
  ASSERT_TRUE(MarketingSDK::IAP().TryGetOfferItemsWithPlacement("limited_offers", offers));
  for (const Iap::OfferItemInfo& offer : offers) {
    ShopPrice::Things things;
    for (const auto& [type, amount] : StoreUtils::GetIAPItemRewardsFromIAPProductData(&offer.iapData))
      things[type] +=
          type == EventRewardType::UnlimitedHealthBooster ? amount / 60 : amount;  // the shop counts minutes
    // Reads the number at the start of the badge title. An offer whose badge has no title, or one
    // that does not begin with a number, ends the test with an exception.
    const double discount =
        std::stod(StoreUtils::GetBadgeTitleFromContent(StoreUtils::GetFirstBadge(&offer.iapData)).value());
    // If the shop charges 50 for the same things and the badge says 80, the offer may cost at most
    // 10. The half cent absorbs rounding. Where the search finds nothing below its budget of 100,
    // the comparison uses 100.
    EXPECT_LE(offer.iapData.iapKey.usdPrice, ShopPrice().Of(things) * (1 - discount / 100) + 0.005) << offer.key;
  }
}

}  // namespace
