// The chain of rewards and the offer of bundles: what the backend's answers change, purchases and grants.
#include "analytics/service/SessionHelperSave.h"
#include "engine/device/DeviceState.h"
#include "events/framework/EventSystemConditionHelper.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"
#include "store/offers/bundles/MultiBundleOfferEventManager.h"
#include "store/offers/bundles/MultiBundleOfferEventPopupProperties.h"
#include "store/offers/chain/ChainRewardsEventManager.h"
#include "store/offers/chain/ChainRewardsEventPopupProperties.h"
#include "support/FakeBackend.h"
#include "support/ShowsScreen.h"
#include "support/StoreFixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Runs both offers against a fake backend and a store catalogue. A test puts its texts into
// Answers, StartOffers starts the game and connects it, and purchases then stay open until the
// test taps confirm or cancel. The outcome is read from the static save data through Steps, Offer,
// State and Bought, and from the gold.
class CalendarOffersTest : public StoreFixture {
 protected:
  // An empty id gives an empty object, which is how a step without a product, a free one, is
  // written.
  static std::string Key(const std::string& id) {
    return id.empty() ? "{}" : Format(R"({"id": "{0}", "android_key": "{0}", "ios_key": "{0}"})", id);
  }
  // The end lies far ahead, so a test that needs an ending chain moves endDateTime in the save
  // data itself or lets the backend answer without a chain.
  static std::string Chain(const std::string& id, const std::string& steps) {
    return Format(R"({"statusCode": 0, "eventMinLevel": 25, "chainReward": {"id": "{0}", "eventType": "type1",
                      "chainRewards": [{1}], "end_time": "2030-01-31 00:00:00 +0000 UTC"}})",
                  id, steps);
  }
  // It gives 100 gold for its number.
  static std::string Step(int id, const std::string& product = {}) {
    // The amount is value times count, so step 3 gives 100 * 3 = 300. Different amounts let a sum
    // of gold tell which steps were paid out: 300 more can be steps 1 and 2 together.
    return Format(R"({"step": {0}, "iapKey": "{1}", "iapKeyData": {2},
                      "rewards": [{"key": "coin", "value": 100, "count": {0}}]})",
                  id, product, Key(product));
  }
  // A bundle holds 100 gold and 2 * 3600 seconds of unlimited health. The key "all" is the product
  // that sells the remaining content in one purchase, so it has to be in the catalogue as well.
  static std::string Bundles(const std::string& id, const std::string& type, const std::vector<std::string>& products) {
    std::string bundles;
    for (const std::string& product : products)
      bundles += Format(R"({0}{"iapKeyData": {1}, "rewards": [{"key": "coin", "value": 100, "count": 1},
                            {"key": "unlimitedHealthBooster", "value": 3600, "count": 2}]})",
                        bundles.empty() ? "" : ",", Key(product));
    return Format(R"({"statusCode": 0, "multiBundleOffer": {"id": "{0}", "eventType": "{1}",
                      "name": [{"lang": "EN", "title": "Baskets"}], "offerList": [{2}], "buyAllIAPKey": {3},
                      "end_time": "2030-01-31 00:00:00 +0000 UTC"}})",
                  id, type, bundles, Key("all"));
  }

  // Starts the game at a level with both offers. The backend answers with the last texts of Answers.
  void StartOffers() {
    // Level 30 is above the eventMinLevel of 25 that Chain asks for.
    StartAtLevel(30);
    Connect();
  }
  // The answers and the catalogue are in place before Fetch, so the first request already finds
  // both. With isReachable false the products are still known, but the backend stays silent.
  void Connect(bool isReachable = true) {
    // The new backend is built before the assignment destroys an old one, so tests that connect
    // again reset Backend first.
    Backend = std::make_unique<FakeBackend>();
    Backend->IsReachable = isReachable;
    for (const auto& [field, text] : Answers) Backend->Answer(field, text);
    MarketingSDK::IAP().UpdateInfo({{}, {Catalogue({"a", "b", "c", "d", "all"})}}, "test");
    Fetch();
  }
  // The products share one price of 1.5, so a test can expect the same price text after an offer
  // is replaced by another.
  static Iap::OfferList Catalogue(const std::vector<std::string>& ids) {
    Iap::OfferList list{{}, "test"};
    for (const std::string& id : ids) list.items.push_back({id, {.id = id, .name = id, .iapKey = {id, id, 1.5f}}});
    return list;
  }
  void Answer(const std::string& field, const std::string& text) {
    // The text is also kept in Answers, so that a later Connect repeats it after a restart.
    // Backend must exist here; before StartOffers or after a reset, write to Answers directly
    // instead.
    Backend->Answer(field, Answers[field] = text);
    Fetch();
  }
  void Fetch() {
    // The change from no network to a local one makes the game ask the backend again, and the
    // short run gives the answer time to arrive.
    MarketingSDK::OnNetworkReachabilityChanged.Raise(Engine::Reachability::None, Engine::Reachability::LocalNetwork);
    World->Run(0.3);
  }
  void AnswerChain(const std::string& text) { Answer("chainRewardAction", text); }
  void AnswerBundles(const std::string& text) { Answer("multiBundleOfferAction", text); }

  // The index counts from 0 while step ids start at 1, so BuyStep(0) buys step 1. A chain with
  // that step must exist, as both pointers are followed unchecked. The purchase is only opened
  // here; Confirm or a tap on cancelPurchase ends it.
  void BuyStep(int index) {
    Send<RequestChainRewardsEventIAPBuyOperation>("test", *Steps()->GetStepData(index), Result());
  }
  void BuyBundle(std::size_t index) {
    Send<RequestMultiBundleOfferEventIAPBuyOperation>(Offer()->multiBundleOfferEventSingleOfferDatas[index], "test",
                                                      Result());
  }
  // Adds one entry for each reported outcome, so Results keeps the order in which purchases ended
  // and stays empty when a request is turned down without a report.
  Action<bool> Result() {
    return {this, [this](bool isSuccess) { Results.push_back(isSuccess); }};
  }
  // Waits for the disk as well, since tests look at the gold and restart the game right after it.
  void Confirm() {
    Do("tap confirmPurchase");
    WaitForDisk();
  }

  // Returns the saved optional by reference, so tests can move the end date or mark a step as
  // collected in place. It is empty when no chain is running.
  static std::optional<ChainRewardsEventData>& Steps() { return ChainRewardsEventSaveData::chainRewardsEventData; }
  static std::optional<MultiBundleOfferEventData>& Offer() {
    return MultiBundleOfferEventSaveData::multiBundleOfferEventData;
  }
  // The step ids, negative for collected ones.
  static std::vector<int> State() {
    // With step 1 of three collected this gives -1, 2, 3; without a chain it is empty.
    std::vector<int> state;
    if (Steps())
      for (const auto& step : Steps()->chainRewardsEventStepDatas)
        state.push_back(step.isCollected ? -step.stepId : step.stepId);
    return state;
  }
  // The flags follow the order of the bundles in the latest answer, not the order of purchase.
  static std::vector<bool> Bought() {
    std::vector<bool> bought;
    if (Offer())
      for (const auto& bundle : Offer()->multiBundleOfferEventSingleOfferDatas) bought.push_back(bundle.isBought);
    return bought;
  }
  static bool IsShown(IBaseEventManager& manager) { return manager.CanShowInMainMenu(EventButtonShowType::Normal); }

  std::unique_ptr<FakeBackend> Backend;
  // Outlives Backend, so the texts are there for the next Connect after a restart.
  std::map<std::string, std::string> Answers;
  std::vector<bool> Results;
};

TEST_F(CalendarOffersTest, AnswersKeepWhatWasCollectedAndBrokenOnesChangeNothing) {
  // The steps arrive as 3, 1, 2 and are expected as 1, 2, 3, so index 0 below means step 1.
  Answers["chainRewardAction"] = Chain("first", Step(3) + "," + Step(1) + "," + Step(2, "a"));
  StartOffers();
  ASSERT_THAT(State(), ElementsAre(1, 2, 3));
  const int gold = Gold();
  for (int tap = 0; tap < 2; ++tap) Send<ChainRewardsEventStepDataCollected>(*Steps()->GetStepData(0));
  EXPECT_EQ(Gold(), gold + 100) << "a step is collected once";
  // The same chain arrives again with nothing marked as collected, and the mark of step 1 must
  // survive it.
  Fetch();
  EXPECT_THAT(State(), ElementsAre(-1, 2, 3));

  const std::string next = Chain("second", Step(1));
  // Breaks one part at a time: the end time loses its zone, the list of steps is empty, or the id
  // is empty. Each must report exactly one error and leave the old chain with its collected step
  // untouched.
  for (const char* part : {"+0000 UTC", "\"step\": 1", "\"second\""}) {
    std::string broken = next;
    const std::string member = part;
    if (member == "\"step\": 1")
      broken = Chain("second", "");
    else
      broken.replace(broken.find(member), member.size(), member.front() == '+' ? "" : "\"\"");
    AnswerChain(broken);
    EXPECT_EQ(TakeErrors().size(), 1u) << part;
    EXPECT_THAT(State(), ElementsAre(-1, 2, 3)) << part;
  }
  std::string steps = Step(1);
  // Makes 1001 steps, which is over the limit. The answer has to be refused as a whole rather than
  // cut short.
  for (int i = 0; i < 1000; ++i) steps += "," + Step(2);
  AnswerChain(Chain("second", steps));
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("too many steps")));
  // A backend that can't be reached says nothing about the chain, so it stays. This differs from
  // the "{}" at the end, which is an answer and removes the chain.
  Backend->IsReachable = false;
  Fetch();
  EXPECT_THAT(State(), ElementsAre(-1, 2, 3));
  Backend->IsReachable = true;
  AnswerChain(next);
  EXPECT_THAT(State(), ElementsAre(1));
  AnswerChain("{}");
  EXPECT_FALSE(Steps()) << "an answer without a status";
}

TEST_F(CalendarOffersTest, AnOfferThatComesBackStillKnowsWhatWasTaken) {
  Answers["chainRewardAction"] = Chain("first", Step(1) + "," + Step(2));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  Send<ChainRewardsEventStepDataCollected>(*Steps()->GetStepData(0));
  BuyBundle(0);
  Confirm();
  // Both an answer without a status and one with a status other than 0 end the offers.
  for (const char* error : {"{}", R"({"statusCode": 1})"}) {
    AnswerChain(error);
    AnswerBundles(error);
  }
  EXPECT_FALSE(Steps() || Offer());
  // Offers with other ids come in between and start with nothing taken, although their steps and
  // products are the same. What was taken belongs to the id of the offer.
  AnswerChain(Chain("other", Step(1) + "," + Step(2)));
  AnswerBundles(Bundles("other", "type2", {"a", "b"}));
  EXPECT_THAT(Bought(), ElementsAre(false, false));
  // The record of the first offers must reach the disk, because the restart below drops what is
  // only in memory. When "first" comes back, step 1 and bundle "a" are still marked.
  SaveManager::SaveAll();
  Backend.reset();
  Restart();
  Answers["chainRewardAction"] = Chain("first", Step(1) + "," + Step(2));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  Connect();
  EXPECT_THAT(State(), ElementsAre(-1, 2));
  EXPECT_THAT(Bought(), ElementsAre(true, false));
}

TEST_F(CalendarOffersTest, APopupThatIsLeftOpenClosesWhenItsOfferEnds) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a"));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  Send<RequestShowChainRewardsEventPopup>(std::make_shared<ChainRewardsEventPopupProperties>());
  ASSERT_TRUE(WaitFor("ChainRewardsEventPopup"));
  // The end is moved ahead first and the purchase is opened within that second. The 3 seconds
  // below then pass the end with the purchase still open, which must hold the popup open.
  Steps()->endDateTime = TimeManager::GetSystemTime() + std::chrono::seconds(1);
  BuyStep(0);
  World->Run(3);
  EXPECT_TRUE(IsOpen("ChainRewardsEventPopup")) << "a purchase is under way";
  Do("tap cancelPurchase");
  // Cancelling brings up a warning, which has to be closed before the popup of the chain can go.
  Tap("StoreWarningPopup/ok");
  World->Run(2);
  EXPECT_FALSE(IsOpen("ChainRewardsEventPopup"));

  Send<RequestShowMultiBundleOfferEventPopup>(std::make_shared<MultiBundleOfferEventPopupProperties>());
  ASSERT_TRUE(WaitFor("MultiBundleOfferEventPopup"));
  Offer()->endDateTime = TimeManager::GetSystemTime() + std::chrono::seconds(1);
  World->Run(3);
  EXPECT_FALSE(IsOpen("MultiBundleOfferEventPopup"));
}

TEST_F(CalendarOffersTest, APurchaseThatIsKilledAtAnyMomentIsGrantedOnce) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a"));
  StartOffers();
  int gold = Gold(), round = 0;
  for (const bool isReplaced : {false, true})
    for (const float secondsAfterPayment : {0.0f, 0.02f, 0.05f, 0.3f}) {
      SCOPED_TRACE(Format("{0} s, replaced: {1}", secondsAfterPayment, isReplaced));
      // A new id in each round gives a chain whose step is not yet collected; otherwise the second
      // round would have nothing to buy.
      AnswerChain(Chain(std::to_string(++round), Step(1, "a")));
      BuyStep(0);
      World->Run(0.1);
      Do("tap confirmPurchase");
      World->Run(secondsAfterPayment);
      Backend.reset();
      Restart();
      // The backend now offers another chain, so the paid step belongs to one that is gone. In the
      // other rounds Answers still holds the chain of the round.
      if (isReplaced) Answers["chainRewardAction"] = Chain("next", Step(1, "a"));
      Connect();
      World->Run(12);
      // The expected gold grows with the rounds, so a purchase granted twice or not at all fails
      // in its own round and also shows in the later ones.
      EXPECT_EQ(Gold(), gold += 100);
      // A purchase left pending could be granted again at the next start.
      EXPECT_THAT(Pending(), IsEmpty());
      WaitForDisk();
    }
}

TEST_F(CalendarOffersTest, APaidStepThatArrivesAfterTheEndBringsTheFreeStepsBehindIt) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a") + "," + Step(2) + "," + Step(3, "b") + "," + Step(4));
  StartOffers();
  const int gold = Gold();
  BuyStep(0);
  // The end passes while the purchase is open. Paid step 1 gives 100 and free step 2 behind it
  // gives 200, together 300. Step 3 costs money, so it stops the run, and free step 4 behind it is
  // left alone too.
  Steps()->endDateTime = TimeManager::GetSystemTime();
  Confirm();
  EXPECT_THAT(State(), ElementsAre(-1, -2, 3, 4));
  EXPECT_EQ(Gold(), gold + 300);
}

TEST_F(CalendarOffersTest, AChainThatEndsWhileTheGameIsClosedBringsTheFreeStepsBehindAPaidOne) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a") + "," + Step(2) + "," + Step(3, "b") + "," + Step(4));
  StartOffers();
  const int gold = Gold();
  BuyStep(0);
  Confirm();
  Backend.reset();
  Restart();
  // Only step 1 was collected before the restart. The answer without a chain ends it, and that
  // must bring the 200 gold of step 2 on top of the 100 already paid out, as gold was read before
  // the purchase.
  Answers["chainRewardAction"] = "{}";
  Connect();
  EXPECT_EQ(Gold(), gold + 300);
}

TEST_F(CalendarOffersTest, AnAnswerDuringAPurchaseWaitsForItsEnd) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a"));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"b", "c"});
  StartOffers();
  const int gold = Gold();
  BuyStep(0);
  // The open purchase is for a step of "first", so the new chain has to wait until the store has
  // answered.
  AnswerChain(Chain("second", Step(1, "d")));
  EXPECT_EQ(Steps()->eventId, "first");
  Confirm();
  EXPECT_THAT(Results, ElementsAre(true));
  EXPECT_EQ(Gold(), gold + 100);
  EXPECT_EQ(Steps()->eventId, "second");
  // The waiting chain must also get its price from the catalogue once it is taken over, or its
  // step could not be sold.
  EXPECT_FLOAT_EQ(Steps()->GetStepData(0)->price, 1.5f);
  BuyStep(0);
  Confirm();
  EXPECT_EQ(Gold(), gold + 200) << "the new chain's product is granted in the same run";

  BuyBundle(1);
  AnswerBundles(Bundles("second", "type2", {"a"}));
  // A cancelled purchase has to let the waiting offer in just like a paid one.
  Do("tap cancelPurchase");
  EXPECT_THAT(Results, ElementsAre(true, true, false));
  EXPECT_EQ(Offer()->eventId, "second");
  EXPECT_EQ(Gold(), gold + 200);
}

TEST_F(CalendarOffersTest, BundlesAreMatchedByProductAndEndTheOfferByItsType) {
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  MultiBundleOfferEventManager& manager = *MultiBundleOfferEventManager::Instance();
  EXPECT_EQ(Offer()->eventLocalizedName, "Baskets");
  // The offer of everything sums up both bundles: 2 * 100 gold and 2 * 2 * 3600 = 14400 seconds of
  // health.
  EXPECT_THAT(Offer()->multiBundleOfferEventBuyAllData->rewards,
              ElementsAre(EventTypeAmount{EventRewardType::Gold, 200},
                          EventTypeAmount{EventRewardType::UnlimitedHealthBooster, 14400}));
  const int gold = Gold();
  BuyBundle(0);
  Confirm();
  EXPECT_EQ(Gold(), gold + 100);
  EXPECT_THAT(Bought(), ElementsAre(true, false));
  EXPECT_TRUE(IsShown(manager));
  // Same id, new order and a new product "c": the mark has to follow product "a" from index 0 to
  // index 2, not stay at its old place.
  AnswerBundles(Bundles("first", "type2", {"c", "b", "a"}));
  EXPECT_THAT(Bought(), ElementsAre(false, false, true));
  AnswerBundles(Bundles("first", "type1", {"c", "b", "a"}));
  EXPECT_FALSE(IsShown(manager)) << "one purchase ends an offer of the first type";
  // Index 2 is "a" again, which has been bought, so the request must be turned down with an error.
  BuyBundle(2);
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Already bought !")));
}

TEST_F(CalendarOffersTest, WithoutItsProductsAnOfferSellsNothing) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "late"));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "later"});
  StartOffers();
  int dialogs = 0;
  // Counts the dialogs to show that the two attempts below bring up one between them, with no
  // report to Result and no purchase opened in the store.
  Signals::Get<RequestDialogPanel>().AddListener(this, [&] { ++dialogs; });
  BuyStep(0);
  // Bundle "a" is in the catalogue, but "later" is not, and one missing product keeps the whole
  // offer from being sold.
  BuyBundle(0);
  World->Run(1);
  EXPECT_EQ(dialogs, 1);
  EXPECT_THAT(Results, IsEmpty());
  EXPECT_FALSE(Engine::ProductStore::Current().ProductAwaitingAnswer());

  // The missing products arrive with a new catalogue alone. The test fetches no new answer, so the
  // offers already held must become sellable by themselves.
  MarketingSDK::IAP().UpdateInfo({{}, {Catalogue({"a", "late", "later", "all"})}}, "test");
  World->Run(1);
  const int gold = Gold();
  BuyStep(0);
  Confirm();
  BuyBundle(0);
  Confirm();
  EXPECT_THAT(Results, ElementsAre(true, true));
  EXPECT_EQ(Gold(), gold + 200);
}

TEST_F(CalendarOffersTest, AResetDuringAPurchaseDoesNotLoseIt) {
  Answers["chainRewardAction"] = Chain("first", Step(1, "a"));
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"b", "c"});
  StartOffers();
  const int gold = Gold();
  BuyStep(0);
  // The reset comes while the store is still busy. The step must be paid out and remain marked as
  // collected, so the request may not wipe the chain under the purchase.
  Send<RequestResetChainRewardEventData>();
  Confirm();
  EXPECT_EQ(Gold(), gold + 100);
  EXPECT_THAT(State(), ElementsAre(-1));
  BuyBundle(0);
  Send<RequestMultiBundleOfferEventDataReset>();
  Confirm();
  EXPECT_EQ(Gold(), gold + 200);
  EXPECT_THAT(Bought(), ElementsAre(true, false));

  // With no purchase open the same requests do clear the marks. The backend's offers are back
  // after the short run, with nothing taken even though their ids are the same.
  Send<RequestResetChainRewardEventData>();
  Send<RequestMultiBundleOfferEventDataReset>();
  World->Run(0.3);
  EXPECT_THAT(State(), ElementsAre(1));
  EXPECT_THAT(Bought(), ElementsAre(false, false));
}

TEST_F(CalendarOffersTest, AFinishedChainDoesNotPopUp) {
  SetRemote("ChainRewardsAutoPopConditions", "7");  // little gold
  Answers["chainRewardAction"] = Chain("first", Step(1));
  StartOffers();
  ChainRewardsEventSaveData::IsAutoPopupShown = true;
  // The gold is emptied before the level ends, so the condition set above is met when
  // OnLevelFinished runs.
  GlobalSaveData::_playerGold = 0;
  EventSystemConditionHelper::OnLevelFinished(true);
  ChainRewardsEventManager& manager = *ChainRewardsEventManager::Instance();
  EXPECT_TRUE(manager.WillMakeActionAfterMenuRewards());
  // The chain has this one step, so collecting it finishes the chain and leaves nothing to pop up
  // for.
  Send<ChainRewardsEventStepDataCollected>(*Steps()->GetStepData(0));
  EXPECT_FALSE(manager.WillMakeActionAfterMenuRewards());
}

TEST_F(CalendarOffersTest, TheSecondSessionPointsAtTheButtonOfTheChain) {
  Answers["chainRewardAction"] = Chain("first", Step(1));
  for (const bool endsEarly : {false, true}) {
    SCOPED_TRACE(endsEarly);
    StartOffers();
    // Both rounds use the chain "first", so what the round before left behind is cleared.
    Send<RequestResetChainRewardEventData>();
    World->Run(0.3);
    // The chain counts as unlocked in the session that is saved here, which makes the one after
    // Restart the second.
    ChainRewardsEventSaveData::unlockedSessionId = SessionHelperSave::SessionCount;
    SaveManager::SaveAll();
    Backend.reset();
    Restart();
    TutorialManager::AreTutorialsDisabled = false;
    ASSERT_TRUE(WaitFor("TutorialPopup"));
    // The pointer is already on screen; switching tutorials off again keeps further ones out of
    // the rest of the test.
    TutorialManager::AreTutorialsDisabled = true;
    if (endsEarly) {
      // The chain disappears while the pointer is still at its button, and the pointer must go
      // with it. The other round has not connected and works with the saved chain.
      Connect();
      AnswerChain("{}");
      World->Run(1);
    } else {
      Do("tap ChainRewardsButton");
      EXPECT_TRUE(WaitFor("ChainRewardsEventPopup"));
    }
    EXPECT_FALSE(IsOpen("TutorialPopup"));
    Backend.reset();
    Kill();
  }
}

TEST_F(CalendarOffersTest, ASavedOfferIsSoldWhileTheBackendDoesNotAnswer) {
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  SaveManager::SaveAll();
  Backend.reset();
  Restart();
  // The catalogue arrives but no answer does, so the bundle bought below can only come from the
  // save.
  Connect(false);
  const int gold = Gold();
  BuyBundle(0);
  Confirm();
  EXPECT_EQ(Gold(), gold + 100);
}

TEST_F(CalendarOffersTest, TheBackKeyClosesTheChainButNotWhileAStepIsCollected) {
  ShowsScreen("ChainRewardsEventPopup");
  Answers["chainRewardAction"] = Chain("first", Step(1) + "," + Step(2));
  StartOffers();
  Send<RequestShowChainRewardsEventPopup>(std::make_shared<ChainRewardsEventPopupProperties>());
  ASSERT_TRUE(WaitFor("ChainRewardsEventPopup"));
  Do("tap ChainRewardsEventPopup/popup/content/tiles/step0/price/buy");
  // The first press falls into the collecting of step 1 and must have no effect, not even a late
  // one, hence the 5 seconds before the check.
  Do("key back");
  World->Run(5);
  EXPECT_TRUE(IsOpen("ChainRewardsEventPopup"));
  Do("key back");
  World->Run(1);
  EXPECT_FALSE(IsOpen("ChainRewardsEventPopup"));
  // The press that closes the popup must not also reach the screen behind it and ask to quit.
  EXPECT_FALSE(IsOpen("GameQuitPopup"));
}

TEST_F(CalendarOffersTest, ThePopupOfTheChainMovesOnWithEachStepAndClosesAfterTheLast) {
  ShowsScreen("ChainRewardsEventPopup");
  for (const char* type : {"type1", "type2"}) {
    SCOPED_TRACE(type);
    std::string steps = Step(1);
    for (int i = 2; i <= 6; ++i) steps += "," + Step(i, i == 2 ? "a" : "");
    // The type also serves as the id, so the second round gets a new chain with nothing collected.
    Answers["chainRewardAction"] = Chain(type, steps);
    std::string& answer = Answers["chainRewardAction"];
    // The 19 characters run up to and including type1 and leave out its closing quote, so the new
    // text has none either. The reference changes the text inside Answers, which has to happen
    // before StartOffers.
    answer.replace(answer.find("\"eventType\": \"type1"), 19, Format("\"eventType\": \"{0}", type));
    StartOffers();
    int gold = Gold();
    Send<RequestShowChainRewardsEventPopup>(std::make_shared<ChainRewardsEventPopupProperties>());
    ASSERT_TRUE(WaitFor("ChainRewardsEventPopup"));
    const std::string items =
        Format("ChainRewardsEventPopup/popup/content/{0}/step", type[4] == '1' ? "tiles" : "cards");
    const std::size_t count = type[4] == '1' ? 5 : 4;
    Tap(items + "1/price/buy");
    EXPECT_THAT(State(), ElementsAre(1, 2, 3, 4, 5, 6)) << "a later step is locked";
    World->Run(3);
    for (std::size_t i = 0; i < 6; ++i) {
      // The places are reused in turn: with 5 tiles the sixth step is in place 0 again, with 4
      // cards the fifth is in place 0 and the sixth in place 1.
      const std::string button = items + std::to_string(i % count) + "/price/buy";
      // Index 1 is step 2, the only one with a product, so it goes through the store and its
      // success popup.
      if (i == 1) {
        Do("tap " + button);
        Do("tap confirmPurchase");
        WaitForDisk();
        Tap("StoreSuccessPopup/confirm");
      } else {
        Tap(button);
      }
      // The steps give 100, 200 and so on up to 600, which adds up to 2100 for the whole chain.
      EXPECT_EQ(Gold(), gold += 100 * (static_cast<int>(i) + 1));
      World->Run(5);
    }
    EXPECT_FALSE(IsOpen("ChainRewardsEventPopup"));
    Backend.reset();
    Kill();
  }
}

TEST_F(CalendarOffersTest, AStepWithManyRewardsIsAChestThatTellsWhatItHolds) {
  ShowsScreen("RewardMiniPopup");
  std::string rewards;
  for (const char* key : {"coin", "rocketBooster", "bombBooster", "hammerPower"})
    rewards += Format(R"({0}{"key": "{1}", "value": 1, "count": 2})", rewards.empty() ? "" : ",", key);
  // The step has no product key at all, so it is free. Each of its four rewards has value 1 and
  // count 2, hence 2 gold and 2 rockets below.
  Answers["chainRewardAction"] = Chain("first", Format(R"({"step": 1, "rewards": [{0}]})", rewards));
  StartOffers();
  Send<RequestShowChainRewardsEventPopup>(std::make_shared<ChainRewardsEventPopupProperties>());
  ASSERT_TRUE(WaitFor("ChainRewardsEventPopup"));
  const std::string step = "ChainRewardsEventPopup/popup/content/tiles/step0/";
  for (const char* button : {"chest/button", "chest/info"}) {
    Tap(step + button);
    EXPECT_TRUE(IsOpen("RewardMiniPopup")) << button;
    Do("key back");
    World->Run(1);
  }
  const int gold = Gold(), rockets = GlobalSaveData::RocketBooster.boosterCount;
  Tap(step + "price/buy");
  World->Run(6);
  EXPECT_EQ(Gold(), gold + 2);
  EXPECT_EQ(GlobalSaveData::RocketBooster.boosterCount, rockets + 2);
  EXPECT_FALSE(IsOpen("ChainRewardsEventPopup"));
}

TEST_F(CalendarOffersTest, NewBundlesPopUpAfterTheNextWin) {
  ShowsScreen("MultiBundleOfferEventPopup");
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  ASSERT_TRUE(WinLevel());
  EXPECT_TRUE(WaitFor("MultiBundleOfferEventPopup"));
  // The count of levels to the next automatic popup must be at its full setting once the popup has
  // been shown.
  EXPECT_EQ(Offer()->autoPopupRemainingLevelToShow, MultiBundleOfferEventRemoteSettings::MultiOfferLevelAutoPopActive);
}

TEST_F(CalendarOffersTest, ThePopupOfTheBundlesShowsWhatIsBoughtAndSellsTheRest) {
  ShowsScreen("MultiBundleOfferEventPopup");
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  const int gold = Gold();
  const auto open = [this] {
    Send<RequestShowMultiBundleOfferEventPopup>(std::make_shared<MultiBundleOfferEventPopupProperties>());
    return WaitFor("MultiBundleOfferEventPopup");
  };
  ASSERT_TRUE(open());
  const auto isActive = [](const char* path) { return Part("MultiBundleOfferEventPopup", path).IsActive(); };
  EXPECT_TRUE(isActive("popup/content/all"));
  Do("tap MultiBundleOfferEventPopup/popup/content/tiles/medium/price/buy");
  Confirm();
  EXPECT_EQ(Gold(), gold + 100);
  CollectRewards();
  // The popup is opened again after the rewards. The tile medium shows bundle "a" with its tick,
  // large still sells "b", and the button for everything is gone because one bundle is already
  // bought.
  ASSERT_TRUE(open());
  EXPECT_TRUE(isActive("popup/content/tiles/medium/tick"));
  EXPECT_FALSE(isActive("popup/content/all"));
  EXPECT_TRUE(isActive("popup/content/tiles/large/price/buy"));

  // The popup stays open while a new offer arrives, and its button for everything returns. The
  // purchase adds 2 * 100 gold to the 100 from before, hence 300.
  AnswerBundles(Bundles("second", "type2", {"c", "d"}));
  Do("tap MultiBundleOfferEventPopup/popup/content/all/buy");
  Confirm();
  EXPECT_EQ(Gold(), gold + 300);
  CollectRewards();
  EXPECT_FALSE(IsShown(*MultiBundleOfferEventManager::Instance())) << "everything is bought";
}

TEST_F(CalendarOffersTest, TheOpenPopupOfTheChainChangesToANewChain) {
  ShowsScreen("ChainRewardsEventPopup");
  Answers["chainRewardAction"] = Chain("first", Step(1, "a") + "," + Step(2));
  StartOffers();
  Send<RequestShowChainRewardsEventPopup>(std::make_shared<ChainRewardsEventPopupProperties>());
  ASSERT_TRUE(WaitFor("ChainRewardsEventPopup"));
  const std::string tile = "popup/content/tiles/step0", buy = tile + "/price/buy";
  const auto shownPrice = [&] { return TextOf("ChainRewardsEventPopup", buy + "/label"); };
  const std::string price = shownPrice();
  EXPECT_THAT(price, testing::HasSubstr("1.5"));
  AnswerChain(Chain("second", Step(1, "d") + "," + Step(2)));
  EXPECT_EQ(shownPrice(), price);

  const int gold = Gold();
  Do("tap ChainRewardsEventPopup/" + buy);
  // The step being bought belongs to "second", which this answer replaces. The purchase must still
  // pay 100 for step 1 and 200 for step 2, while the steps of "third" stay uncollected.
  AnswerChain(Chain("third", Step(1, "b") + "," + Step(2)));
  Confirm();
  Tap("StoreSuccessPopup/confirm");
  World->Run(5);
  EXPECT_EQ(Gold(), gold + 300) << "with the free step behind it, which the player can no longer collect";
  EXPECT_THAT(State(), ElementsAre(1, 2));
  EXPECT_TRUE(Part("ChainRewardsEventPopup", buy).IsActive()) << "the new first step is still for sale";
  EXPECT_EQ(shownPrice(), price);

  // Copied before the mark is set, so the request below carries the step as the popup still shows
  // it. It must open no purchase, and the popup has to move on to the next step.
  const ChainRewardsEventStepData shown = *Steps()->GetStepData(0);
  Steps()->chainRewardsEventStepDatas[0].isCollected = true;  // as by a purchase of an earlier run
  Send<RequestChainRewardsEventIAPBuyOperation>("test", shown, Result());
  EXPECT_FALSE(ChainRewardsEventManager::Instance()->IsPurchasing());
  World->Run(1.2);
  EXPECT_NE(shownPrice(), price) << "the second step is free";
}

TEST_F(CalendarOffersTest, TheOpenPopupOfTheBundlesChangesToANewOffer) {
  ShowsScreen("MultiBundleOfferEventPopup");
  Answers["multiBundleOfferAction"] = Bundles("first", "type2", {"a", "b"});
  StartOffers();
  Send<RequestShowMultiBundleOfferEventPopup>(std::make_shared<MultiBundleOfferEventPopupProperties>());
  ASSERT_TRUE(WaitFor("MultiBundleOfferEventPopup"));
  const std::string tile = "popup/content/tiles/medium", buy = tile + "/price/buy";
  const auto shownPrice = [&] { return TextOf("MultiBundleOfferEventPopup", buy + "/label"); };
  const std::string price = shownPrice();
  EXPECT_THAT(price, testing::HasSubstr("1.5"));
  AnswerBundles(Bundles("second", "type2", {"c", "d"}));
  EXPECT_EQ(shownPrice(), price);

  Do("tap MultiBundleOfferEventPopup/" + buy);
  // The offer changes while the purchase is open. After the cancel the popup must show "third"
  // with a price and a button that can be used again.
  AnswerBundles(Bundles("third", "type2", {"a", "b"}));
  Do("tap cancelPurchase");
  EXPECT_EQ(Offer()->eventId, "third");
  EXPECT_EQ(shownPrice(), price);

  // The copy still says unbought, like the tile on screen. The request must be checked against the
  // saved offer, and the tile then has to change to its tick.
  const MultiBundleOfferEventSingleOfferData shown = Offer()->multiBundleOfferEventSingleOfferDatas[0];
  Offer()->multiBundleOfferEventSingleOfferDatas[0].isBought = true;  // as by a purchase of an earlier run
  Send<RequestMultiBundleOfferEventIAPBuyOperation>(shown, "test", Result());
  EXPECT_THAT(TakeErrors(), ElementsAre(testing::HasSubstr("Already bought !")));
  World->Run(1.2);
  EXPECT_TRUE(Part("MultiBundleOfferEventPopup", tile + "/tick").IsActive());
}

}  // namespace
