/*
 * Drives the store, notification, analytics, ad and network services through the SDK's public
 * calls and checks what reaches the game's handlers, the static save data or the simulated device.
 * Results arrive over time, so tests issue a request, let World->Run advance, and only then look.
 * Handlers have to be added before the step that triggers them. Tests that change settings or
 * assets call Start again, because the fixture has already started the SDK once.
 */
#include <fcntl.h>

#include <cstdio>

#include "ModuleTest.h"
#include "engine/device/Calls.h"
#include "engine/device/ProductStore.h"
#include "engine/objects/Objects.h"
#include "engine/storage/Files.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AnalyticsManager.h"
#include "sdk/core/iap/IAPManager.h"
#include "sdk/core/iap/IAPManagerSave.h"
#include "sdk/core/notification/NotificationManager.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AdManager.h"
#include "sdk/core/util/TimeManager.h"

using namespace Brivanta::MarketingSDK::Core;
using std::chrono::hours;
using testing::ElementsAre;

namespace {

class ServicesTest : public ModuleTest {
 protected:
  ServicesTest() { Start(); }
};

// Builds one "Store" placement with three cases: "small" keeps the default stock, "rare" can be
// sold once, and "gone" is inactive. The price 2.5 is exact in binary, so the tests can compare it
// with ==.
IAP::IAPInfo Catalogue() {
  IAP::IAPInfo info;
  IAP::MarketList& list = info.marketList.emplace_back();
  list.placement = "Store";
  for (const char* id : {"small", "rare", "gone"}) {
    IAP::IAPProductData& data = list.items.emplace_back().iapData;
    data.iapKey.androidKey = id;
    data.iapKey.usdPrice = 2.5;
  }
  list.items[1].iapData.stockCount = 1;
  list.items[2].iapData.isActive = false;
  return info;
}

TEST_F(ServicesTest, ASaleIsCountedOnceHoweverOftenItIsDelivered) {
  IAP::IAPManager& iap = MarketingSDK::IAP();
  MarketingSDK::RemoteConfig().SetLoadingCompleted();
  iap.UpdateInfo(Catalogue(), "");
  World->Run(0.1);
  std::vector<std::string> sold;
  // Packs id, screen and price into one string, so a single comparison checks both the number of
  // deliveries and their contents.
  iap.OnPurchaseCompleted.Add(
      this, [&](const std::string& id, const IAP::ProductInfo& info, const std::string&, const std::string& screen,
                bool) { sold.push_back(id + " " + screen + " " + Engine::ToText(info.meta.price)); });
  iap.PurchaseProduct("rare", "store");
  World->Run(0.1);
  EXPECT_THAT(sold, ElementsAre("rare store 2.5"));
  // The one sale used up the stock of 1. "gone" has no stock either, although nobody bought it,
  // because it is inactive.
  EXPECT_FALSE(iap.HasStock("rare"));
  EXPECT_TRUE(iap.HasStock("small"));
  EXPECT_FALSE(iap.HasStock("gone"));

  // Delivers the receipt that was just handled a second time, as a store may do. It must be
  // recognised by its receipt: neither the handler nor PurchasedCount may go beyond 1.
  const std::string receipt = IAPManagerSave::HandledReceipts.back();
  Engine::ProductStore::Current().Bought.Raise({"rare", receipt, false});
  World->Run(0.1);
  EXPECT_EQ(sold.size(), 1u);
  EXPECT_EQ(IAPManagerSave::SoldItems["rare"].PurchasedCount, 1);

  std::vector<IAP::MarketItemInfo> items;
  EXPECT_TRUE(iap.TryGetMarketItemsWithPlacement("Store", items));
  // Two of three items are listed although HasStock is false for two of them, so a lack of stock
  // alone does not hide an item.
  EXPECT_EQ(items.size(), 2u);
  EXPECT_FALSE(iap.TryGetMarketItemsWithPlacement("Elsewhere", items));
}

TEST_F(ServicesTest, APurchaseIsRedeliveredUntilItsRewardsAreSaved) {
  // The catalogue goes into an asset instead of UpdateInfo, so that both sessions of this test
  // find it when they start.
  Assets.Write("Constants/RemoteConfig.json", R"({"IAPInfoConfig": )" + Engine::WriteJson(Catalogue()) + "}");
  int given = 0;
  // The handler is added before loading is reported complete, so a purchase released by that step
  // already has a listener.
  const auto listen = [&] {
    MarketingSDK::IAP().OnPurchaseCompleted.Add(this, [&] { ++given; });
    MarketingSDK::RemoteConfig().SetLoadingCompleted();
  };
  Start();
  listen();
  MarketingSDK::IAP().PurchaseProduct("small", "store");
  const std::filesystem::path key = Engine::DataRoot() / "saves.key", aside = Engine::DataRoot() / "aside";
  create_directory(aside);
  // RENAME_EXCHANGE swaps two existing paths in one step, which is why the directory is created
  // first. With a directory where the key file belongs, saving fails; a second call puts the file
  // back.
  const auto swap = [&] { return renameat2(AT_FDCWD, key.c_str(), AT_FDCWD, aside.c_str(), RENAME_EXCHANGE); };
  ASSERT_EQ(swap(), 0);  // from now on no save succeeds
  World->Run(0.1);
  SaveManager::SaveAll();
  World->Run(0.1);
  EXPECT_EQ(given, 1);
  // Ends the first session with the reward given but not saved. The key must be swapped back
  // before the next Start, or that session could not save either.
  World.reset();
  EXPECT_FALSE(TakeErrors().empty());
  ASSERT_EQ(swap(), 0);

  Start();
  EXPECT_TRUE(IAPManagerSave::SoldItems.empty()) << "the game does not listen yet";
  listen();
  World->Run(0.1);
  SaveManager::SaveAll();
  World->Run(0.1);
  // The counter spans both sessions: one delivery before the restart and one after it.
  // TotalPayment is 2.5 and not 5, since the first session's record was never stored.
  EXPECT_EQ(given, 2);
  EXPECT_EQ(IAPManagerSave::SoldItems["small"].TotalPayment, 2.5);
  EXPECT_THAT(Engine::Calls::Current().Take(), testing::Contains("Confirm(small)"));
}

TEST_F(ServicesTest, WithoutAStoreNothingIsSold) {
  UseSettings(R"({"useTestStore": false})");
  Start();
  // Stays empty unless the failure handler runs, so a missing callback cannot pass for a reported
  // reason.
  std::optional<IAP::PurchaseFailureReason> failure;
  MarketingSDK::IAP().OnPurchaseFailed.Add(
      this, [&](const std::string&, auto reason, const std::string&) { failure = reason; });
  MarketingSDK::IAP().PurchaseProduct("small", "store");
  World->Run(0.1);
  EXPECT_FALSE(MarketingSDK::IAP().IsInitialized());
  EXPECT_EQ(failure, IAP::PurchaseFailureReason::PurchasingUnavailable);
}

TEST_F(ServicesTest, ReturningToTheGameCancelsNotifications) {
  // Noon two days ahead keeps every time used here in the future and outside the quiet period. If
  // it is now 15:00 on day 0, "shown" is due at 12:00 on day 1, 21 hours away.
  const Engine::DateTime noon = TimeManager::ChangeTime(TimeManager::GetSystemTime() + hours(48), 12, 0, 0);
  auto& notifications = MarketingSDK::NotificationManager();
  auto& device = Engine::LocalNotifications::Current();
  Engine::Objects::Current().ChangeFocus(false);
  notifications.SendNotification("shown", "", noon - hours(24));
  notifications.SendNotification("dropped", "", noon);
  // The final true exempts this notification from the cancelling that happens when focus returns.
  notifications.SendNotification("kept", "", noon, "", 0, {}, true);
  // Moves the clock to 16:00 on day 1: past "shown", but 20 hours short of the other two.
  Time::UseSteppedClock(noon - hours(20));
  ASSERT_EQ(device.Shown().size(), 1u);
  Engine::Objects::Current().ChangeFocus(true);
  EXPECT_TRUE(device.Shown().empty());
  ASSERT_EQ(device.Scheduled().size(), 1u);
  EXPECT_EQ(device.Scheduled()[0].title, "kept");
  EXPECT_EQ(device.Scheduled()[0].channel, "default");

  // Disabling also removes "kept", which had survived the return of focus, and later requests get
  // -1 instead of an id.
  notifications.SetIsEnabled(false);
  EXPECT_EQ(notifications.SendNotification("unwanted", "", noon), -1);
  EXPECT_TRUE(device.Scheduled().empty());
}

TEST_F(ServicesTest, NotificationsInTheQuietPeriodAreDelayedOrDropped) {
  const Engine::DateTime midnight = std::chrono::floor<std::chrono::days>(TimeManager::GetSystemTime()) + hours(48);
  auto& notifications = MarketingSDK::NotificationManager();
  const auto& scheduled = Engine::LocalNotifications::Current().Scheduled();
  // Hours count from the chosen midnight, so 33 is 09:00 on the next day. A notification for 23:00
  // with priority 0 moves to between 09:00 and 10:00, while priority -1 is dropped there but
  // passes at 12:00. The entries for 9 and 21 show that both edges lie outside the quiet period.
  const struct {
    int Hour, Priority;
    int Earliest, Latest;  // 0: dropped
  } cases[] = {{12, -1, 12, 12}, {23, -1, 0, 0}, {23, 0, 33, 34}, {3, 1, 9, 10}, {9, 0, 9, 9}, {21, 0, 21, 21}};
  for (const auto& [hour, priority, earliest, latest] : cases) {
    const int id = notifications.SendNotification("Come", "and play", midnight + hours(hour), "", priority);
    ASSERT_EQ(id == -1, latest == 0) << hour;
    if (id == -1) continue;
    EXPECT_GE(scheduled.back().time, midnight + hours(earliest)) << hour;
    EXPECT_LE(scheduled.back().time, midnight + hours(latest)) << hour;
  }
  const int most = MarketingSDK::Settings().maximumDelayedNotifications;
  // Midnight is in the quiet period, so each of these needs a delay. Sending twice the maximum
  // surely fills the quota, and even priority 5 does not get past it.
  for (int i = 0; i < 2 * most; ++i) notifications.SendNotification("Come", "again", midnight, "", 5);
  EXPECT_EQ(notifications.SendNotification("Come", "too late", midnight, "", 5), -1);
}

TEST_F(ServicesTest, AnalyticsEventsAreQueuedUntilThePlatformIsInitialized) {
  struct Service : AnalyticsPlatformBase {
    explicit Service(std::vector<std::string>& calls) : Calls(calls) {}
    AnalyticPlatform PlatformID() const override { return AnalyticPlatform::Firebase; }
    void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
    void LogGenericEventWithParams(const std::string& key, const Params&) override { Calls.push_back(key); }
    std::vector<std::string>& Calls;
  };
  std::vector<std::string> calls;
  auto service = std::make_unique<Service>(calls);
  // Taken before the move, because the pointer is empty afterwards while the object stays at the
  // same address.
  Service& known = *service;
  AnalyticsManager& analytics = MarketingSDK::Analytics();
  analytics.AddPlatform(std::move(service));
  analytics.LogGenericEvent("one");
  analytics.LogGenericEventWithParams("elsewhere", AnalyticPlatform::Facebook, {});
  analytics.LogGenericEventWithParams("two", AnalyticPlatform::Firebase, {});
  EXPECT_TRUE(calls.empty());
  // Initialising releases the queue in its original order, ahead of "three". The Facebook event
  // never reaches this Firebase platform.
  known.Initialize({});
  analytics.LogGenericEvent("three");
  EXPECT_THAT(calls, ElementsAre("one", "two", "three"));
}

TEST_F(ServicesTest, AnAdThatWasNotShownEarnsNothing) {
  // An empty optional differs from false, so the test also fails if the callback is never called.
  std::optional<bool> isWatched;
  MarketingSDK::Ads().ShowRewarded({this, [&](bool watched) { isWatched = watched; }}, "moves", "out_of_moves");
  World->Run(0.1);
  EXPECT_EQ(isWatched, false);
}

TEST_F(ServicesTest, NetworkChangesAreDetectedByPolling) {
  std::vector<bool> seen;
  MarketingSDK::OnNetworkReachabilityChanged.Add(
      this, [&](Engine::Reachability, Engine::Reachability now) { seen.push_back(now != Engine::Reachability::None); });
  EXPECT_TRUE(MarketingSDK::IsConnectedToInternet());
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  // Changing the device state raises nothing by itself; the run gives the polling time to notice
  // it.
  World->Run(3);
  EXPECT_FALSE(MarketingSDK::IsConnectedToInternet());
  Engine::DeviceState::Current().network = Engine::Reachability::CarrierData;
  World->Run(3);
  EXPECT_THAT(seen, ElementsAre(false, true));

  MarketingSDK::ShowInfoDialogPanel("Hello");
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Info Dialog Panel not initialized")));
}

}  // namespace
