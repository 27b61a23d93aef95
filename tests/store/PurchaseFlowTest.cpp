/*
 * Drives purchases from the tap on an offer to the grant and checks what happens when a step
 * fails, comes late or meets a scene reload. A product that is paid but not yet granted stays in
 * the pending list until a handler for its id accepts it; since that list is tried again about
 * every ten seconds, many tests run the world slightly longer than that. The last tests turn to
 * what a handler needs before it may sell: offers, fetched store products and a valid catalogue.
 */
#include "app/game/SceneReload.h"
#include "engine/device/Alert.h"
#include "engine/device/DeviceState.h"
#include "engine/storage/Files.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "foundation/signals/StoreSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "store/purchases/IAPPurchaseHandler.h"
#include "store/purchases/StoreRewards.h"
#include "support/StoreFixture.h"

namespace {

using Game::Modules::InAppPurchasing::PurchaseIAPProductSucceeded;
using testing::ElementsAre;
using testing::HasSubstr;

class PurchaseFlowTest : public StoreFixture {
 protected:
  static void PublishOffers(const std::vector<std::string>& ids) {
    Iap::OfferList list{{}, "test"};
    for (const std::string& id : ids) list.items.push_back({id, {.id = id, .name = id, .iapKey = {id, id, 1.5f}}});
    MarketingSDK::IAP().UpdateInfo({{}, {list}}, "test");
  }
  std::shared_ptr<IAPPurchaseHandler> Seller(const std::string& id) {
    // The answer tells the handler whether the purchase is settled: on false nothing is recorded
    // and the id stays pending. CanGrant is read at the time of the call, so a test can change it
    // after the handler exists.
    const auto grant = [this](const std::string& productId) {
      if (CanGrant) Granted.push_back(productId);
      return CanGrant;
    };
    return std::make_shared<IAPPurchaseHandler>(id, grant, nullptr, nullptr);
  }

  static void LeaveOutHuntBonuses() {  // so that a level completes one step of the hunt
    for (const char* bonus :
         {"MoveBasicPieceProgressionReward", "MoveSpecialPieceProgressionReward", "MoveBreakWithSpecialReward"})
      SetRemote(bonus, "0");
  }
  void BreakSaves() {  // From now on no save succeeds.
    // A directory under the name of the key file cannot be opened as a file, so saving fails. The
    // key is moved aside and not deleted, because RepairSaves needs the same one again.
    std::filesystem::rename(_key, _aside);
    std::filesystem::create_directory(_key);
  }
  // Undoes BreakSaves in reverse order: the empty directory has to go before the file can take its
  // name back. SaveAll then writes at once.
  void RepairSaves() {
    std::filesystem::remove(_key);
    std::filesystem::rename(_aside, _key);
    SaveManager::SaveAll();
  }

  bool CanGrant = true;
  std::vector<std::string> Granted;

 private:
  const std::filesystem::path _key = Engine::DataRoot() / "saves.key", _aside = Engine::DataRoot() / "aside";
};

TEST_F(PurchaseFlowTest, EveryFailureEndsTheWaitWithItsMessageAndGrantsNothing) {
  Start();
  Tap("tab0");
  const int gold = Gold();
  // ASSERT_TRUE leaves the lambda and not the test, so the remaining cases still run after a
  // missing popup.
  const auto expectWarning = [&](const char* text) {
    ASSERT_TRUE(WaitFor("StoreWarningPopup"));
    EXPECT_FALSE(IsOpen("WaitingForPurchasePopup"));
    EXPECT_THAT(TextOf("StoreWarningPopup", "popup/content/text"), HasSubstr(text));
    Tap("StoreWarningPopup/ok");
  };
  Tap("coin_offer_1/buy");
  EXPECT_TRUE(IsOpen("WaitingForPurchasePopup"));
  Send<PurchaseIAPProductSucceeded>("unowned", "undefined");
  EXPECT_TRUE(IsOpen("WaitingForPurchasePopup")) << "the result of another product does not end the wait";
  Do("tap cancelPurchase");
  expectWarning("cancelled");

  Tap("coin_offer_1/buy");
  Do("key back");
  expectWarning("cancelled");

  // Goes through the reasons by number, which needs Unknown to stay the last enumerator with no
  // gaps before it.
  for (int reason = 0; reason <= static_cast<int>(Engine::PurchaseFailure::Unknown); ++reason) {
    Engine::ProductStore::Current().refuses = static_cast<Engine::PurchaseFailure>(reason);
    Do("tap coin_offer_1/buy");
    expectWarning("cancelled");
  }
  Engine::DeviceState::Current().network = Engine::Reachability::None;
  Do("tap coin_offer_1/buy");
  expectWarning("connection");
  // The device is still offline here, so the text about stock shows that stock is checked before
  // the connection.
  Seller("unlisted")->Purchase("test");
  expectWarning("sold out");
  EXPECT_EQ(Gold(), gold);
}

TEST_F(PurchaseFlowTest, PendingPurchasesWaitForAnOwnerThatGrantsAndAreSentLastToFirst) {
  Start();
  PublishOffers({"a", "b"});
  // Written straight into the list, as if left over from earlier purchases. From the last entry to
  // the first this grants b, a, a, while nobody has no handler and stays.
  IAPManagerSaveData::PurchasedProductIds = {"a", "nobody", "a", "b"};
  const auto a = Seller("a"), b = Seller("b");
  CanGrant = false;
  World->Run(10.1);
  EXPECT_EQ(Pending().size(), 4u);
  CanGrant = true;
  World->Run(10);
  EXPECT_THAT(Granted, ElementsAre("b", "a", "a"));
  EXPECT_THAT(Pending(), ElementsAre("nobody"));

  a->Dispose();
  Send<PurchaseIAPProductSucceeded>("a", "undefined");
  EXPECT_EQ(Granted.size(), 3u);
}

TEST_F(PurchaseFlowTest, APurchaseThatCompletesWhileTheSceneReloadsIsGrantedAfterwards) {
  Start();
  Tap("tab0");
  const int gold = Gold();
  for (int purchase = 1; purchase <= 2; ++purchase) {
    Do("tap coin_offer_1/buy");
    SceneReload& reload = Engine::Loop::Of<SceneReload>();
    reload.Begin();
    // Waits for the gap in which the old scene is gone and the new one does not exist yet, so that
    // the store answers when no scene can grant the purchase.
    ASSERT_TRUE(World->RunUntil([] { return !GameManager::Instance(); }, 5));
    Engine::ProductStore::Current().Answer(true);
    ASSERT_TRUE(World->RunUntil([&reload] { return !reload.IsRunning(); }, 60));
    // Covers one retry after the reload. The total is gold + 1000 in the first round and gold +
    // 2000 in the second, so a doubled grant fails as well as a lost one.
    World->Run(10.5);
    EXPECT_EQ(Gold(), gold + purchase * 1000);
    EXPECT_THAT(Pending(), testing::IsEmpty());
    WaitForDisk();
    Tap("StoreSuccessPopup/confirm");
    CollectRewards();
    Tap("tab0");
  }
}

TEST_F(PurchaseFlowTest, WhileSavingFailsThePlayerIsWarnedAndAPurchaseWaits) {
  Start();
  Tap("tab0");
  const int gold = Gold();
  Do("tap coin_offer_1/buy");
  // Saving breaks after the purchase has begun and before it is paid, so the payment is what fails
  // to reach the disk.
  BreakSaves();
  Do("tap confirmPurchase");
  World->Run(0.2);
  EXPECT_FALSE(IsOpen("WaitingForPurchasePopup"));
  ASSERT_TRUE(Engine::Alert::Current().Shown());
  EXPECT_THAT(Engine::Alert::Current().Shown()->title, HasSubstr("cannot be saved"));
  Do("tap choice1");
  World->Run(11);
  EXPECT_EQ(Gold(), gold);
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("saves.key")));

  RepairSaves();
  World->Run(10.5);
  EXPECT_EQ(Gold(), gold + 1000);
  EXPECT_THAT(Pending(), testing::IsEmpty());
}

TEST_F(PurchaseFlowTest, ALatePurchaseWaitsUntilTheRewardOnTheHomePageIsCollected) {
  SetRemote("PiggyBankUnlockLevel", "1");
  SetRemote("PiggyBankDataJson", R"({"breakableMin": 600, "breakableMax": 900, "multiplier": 2})");
  LeaveOutHuntBonuses();
  Time::UseSteppedClock(Day(5));
  StartAtLevel(40);
  // 900 is the breakableMax from above; with the multiplier of 2 the purchase brings the 1800 gold
  // that is checked below.
  PiggyBankManager::Instance()->PiggyBankSaveItem()->amount = 900;
  Tap("PiggyBankButton");
  Tap("plain/buy");
  BreakSaves();
  Tap("confirmPurchase");
  Tap("choice1");
  Tap("PiggyBankPopup/close");
  ASSERT_TRUE(StartLevel());
  // Puts the hunt at the full count of its mission, so that the win completes a step and leaves a
  // reward waiting on the home page.
  PlayerEventProgression::VirtualProgress = PlayerEventProgression::CurrentMission->missionCount;
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60) && LeaveSuccessPanel());
  const auto waitsForCollect = [] {
    const Object* panel = MenuRewardsManager::Instance()->GetObject().Find("huntRewards/reward/panel");
    return panel && panel->IsActive();
  };
  ASSERT_TRUE(World->RunUntil(waitsForCollect, 20));
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("saves.key")));

  RepairSaves();
  // Read after the rewards of the level, so that the difference is the piggy bank alone. The gold
  // itself comes while the reward still waits; it is the success popup that holds back until the
  // tap has collected it.
  const int gold = Gold();
  World->Run(10.5);
  EXPECT_EQ(Gold(), gold + 1800);
  EXPECT_FALSE(IsOpen("StoreSuccessPopup"));
  Do("tap 540 1400");
  World->Run(2);
  EXPECT_FALSE(waitsForCollect());
  Tap("StoreSuccessPopup/confirm");
  CollectRewards();
}

TEST_F(PurchaseFlowTest, ALatePurchaseAlsoWaitsForRewardsThatAreAboutToCome) {
  LeaveOutHuntBonuses();
  SetRemote("RushEventUnlockLevel", "1000");
  Time::UseSteppedClock(Day(5));
  StartAtLevel(71);
  SevenStreakEventManager::Instance()->JoinEvent();
  SevenStreakSave::IsTutorialShown = true;
  ASSERT_TRUE(StartLevel());
  PlayerEventProgression::VirtualProgress = PlayerEventProgression::CurrentMission->missionCount;
  Do("debug win");
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("GameSuccessPanel"); }, 60) && LeaveSuccessPanel());
  ASSERT_TRUE(WaitFor(SevenStreakEventManager::EventPopupName));
  World->Run(5);
  Do("tap 7StreakEvent_Popup/top/close");
  // Asks for the popup directly and without rewards, since the test is about when it appears and
  // not about what was bought.
  StoreRewards::ShowSuccessPopup({});
  World->Run(8);
  EXPECT_TRUE(MenuRewardsManager::HoldsInput());
  EXPECT_FALSE(IsOpen("StoreSuccessPopup"));
  Do("tap 540 1400");
  World->Run(2);
  Tap("StoreSuccessPopup/confirm");
}

TEST_F(PurchaseFlowTest, AHandlerIsAvailableOnlyWithARecordAndStoreInformation) {
  Start();
  int initializations = 0;
  float price = 0;
  // Sends a purchase result from inside the callback, before the handler has finished its
  // initialization; nothing may be granted for it.
  const auto onInitialized = [&](IAPPurchaseHandler&) {
    ++initializations;
    Send<PurchaseIAPProductSucceeded>("late", "undefined");
  };
  const auto handler = std::make_shared<IAPPurchaseHandler>(
      "late", [this](const std::string& id) { return Granted.push_back(id), true; },
      Action<IAPProductMeta>(this, [&](const IAPProductMeta& meta) { price = meta.price; }),
      Action<IAPPurchaseHandler&>(this, onInitialized));
  EXPECT_EQ(handler->ProductId(), "");

  // Set before the offers are published, because from then on the handler tries to fetch its
  // product.
  Engine::ProductStore::Current().refusesToFetch = Engine::FetchFailure::FetchingError;
  PublishOffers({"late"});
  World->Run(2.5);
  EXPECT_FALSE(handler->IsAvailable());
  Engine::ProductStore::Current().refusesToFetch.reset();
  World->Run(1.2);
  EXPECT_TRUE(handler->IsAvailable()) << "the fetch is retried every second";
  EXPECT_EQ(price, 1.5f);
  Send<Game::Modules::InAppPurchasing::IAPManagerInitialized>();
  EXPECT_EQ(initializations, 1);
  EXPECT_THAT(Granted, testing::IsEmpty()) << "it listens only after OnInitialized";

  PublishOffers({});
  EXPECT_FALSE(handler->IsAvailable());
  Send<PurchaseIAPProductSucceeded>("late", "undefined");
  EXPECT_THAT(Granted, ElementsAre("late")) << "it goes on granting";
}

TEST_F(PurchaseFlowTest, AnUnknownFetchFailureDoesNotBlockLaterFetches) {
  Start();
  Engine::ProductStore::Current().refusesToFetch = static_cast<Engine::FetchFailure>(9);
  Engine::ProductStore::Current().answerFrames = 1;
  PublishOffers({"a", "b"});
  World->Run(0.2);
  const auto a = Seller("a");
  World->Run(0.2);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("AdditionalProductsFetchingFailed")));
  Engine::ProductStore::Current().refusesToFetch.reset();
  // The fetch for b has to bring a as well: the 0.2 s that follow are far shorter than the second
  // between retries in the test above.
  const auto b = Seller("b");
  World->Run(0.2);
  EXPECT_TRUE(a->IsAvailable() && b->IsAvailable());
}

TEST_F(PurchaseFlowTest, ARemoteCatalogueReplacesTheShippedOneUnlessItIsBroken) {
  for (const char* broken : {R"({"marketList": [)", "{}", R"({"marketList": [{"items": [{"iapData": {}}]}]})"}) {
    SetRemote("IAPInfoConfig", broken);
    Restart();
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Invalid IAPInfoConfig")));
    EXPECT_TRUE(MarketingSDK::IAP().HasStock("coin_offer_1")) << broken;
  }
  SetRemote("IAPInfoConfig", R"({"marketList": [{"placement": "market", "items": [
      {"iapData": {"iapKey": {"android_key": "remote_pack", "price": 1}, "products": [{"key": "coin", "count": 1, "value": 7}]}}]}]})");
  Restart();
  Send<RequestSendIAPInfoUpdateForOffers>();
  EXPECT_TRUE(MarketingSDK::IAP().HasStock("remote_pack"));
  EXPECT_FALSE(MarketingSDK::IAP().HasStock("coin_offer_1"));
  EXPECT_THAT(MarketingSDK::IAP().IAPInfo().offerList, testing::IsEmpty());

  // Each call goes on from the catalogue that the previous one left stored, so the order of the
  // calls below is part of the test.
  const auto sellsAfterRestartWith = [this](const char* catalogue, const char* productId) {
    SetRemote("IAPInfoConfig", catalogue);
    Restart();
    return MarketingSDK::IAP().HasStock(productId);
  };
  // The second start would fail if the first had stored the broken text over the good catalogue.
  for (int start = 0; start < 2; ++start) {
    EXPECT_TRUE(sellsAfterRestartWith("{", "remote_pack")) << "the last good catalogue stays";
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Invalid IAPInfoConfig")));
  }
  EXPECT_TRUE(sellsAfterRestartWith("", "coin_offer_1")) << "an empty value withdraws the remote catalogue";
  EXPECT_TRUE(sellsAfterRestartWith("{", "coin_offer_1")) << "and a broken one does not bring it back";
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Invalid IAPInfoConfig")));
}

}  // namespace
