/*
 * Follows the piggy bank from its unlock level through filling by wins and ads to its sale, and
 * checks when its popup opens by itself and what happens to it under unreadable settings. Wins are
 * either played or imitated by storing a gold gain and sending the signal that a level has
 * finished. The remote settings that must hold from the start are set before the game starts,
 * while the popup rules are changed directly in the running game. The jar's amount and the
 * finished cycles are saved, so a later step depends on the earlier ones.
 */
#include "board/level/LevelManager.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "store/piggy_bank/PiggyBankManager.h"
#include "support/RecordedAnalytics.h"
#include "support/ShowsScreen.h"
#include "support/StoreFixture.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

class PiggyBankTest : public StoreFixture {
 protected:
  static PiggyBankManager& Piggy() { return *PiggyBankManager::Instance(); }
  // The gain has to be stored before the signal goes out, because the signal itself carries no
  // amount.
  static void WinGold(int gold) {
    LevelManager::SetLastWonLevelGoldGain(gold);
    Send<ConnectItemGameModeLevelFinished>();
  }
  // The search includes inactive buttons; the button is hidden once the cycles are over, and the
  // test still has to find it to see that.
  static Object& Button() {
    for (Object* each = &Part("MenuPanel", "."); auto* button : each->GetAllInChildren<GenericButton>(true))
      if (button->GetObject().Name() == "PiggyBankButton") return button->GetObject();
    throw std::runtime_error("no piggy bank button");
  }
  static std::string ButtonText() { return Button().Find("plate/explanation")->Get<Engine::Label>()->text; }
};

TEST_F(PiggyBankTest, FillsFromLevelsAndAdsIsBoughtAndClosesAfterItsCycles) {
  SetRemote("PiggyBankDataJson", R"({"breakableMin": 600, "breakableMax": 900, "multiplier": 2})");
  SetRemote("PiggyBankCycleCount", "2");
  SetRemote("PiggyBankUnlockLevel", "4");
  StartAtLevel(3);
  EXPECT_TRUE(Piggy().Locked());
  ASSERT_TRUE(WinLevel());
  Send<WonLevelYieldedMoreGold>(25);
  EXPECT_EQ(ButtonText(), "0") << "the button counts up after the gold has flown in";
  World->Run(9);
  // The multiplier of 2 applies to the extra gold too: a gain of 50 would give 2 * (50 + 25) =
  // 150.
  const int fromLevel = 2 * (LevelManager::LastWonLevelGoldGain() + 25);
  EXPECT_EQ(Piggy().CurrentPiggyBankAmount(), fromLevel);
  EXPECT_EQ(ButtonText(), std::to_string(fromLevel));

  Tap("PiggyBankButton");
  // The content is still below the minimum of 600, so the jar cannot be bought yet.
  EXPECT_FALSE(Part("PiggyBankPopup", "popup/content/withAd/buy").Get<GenericButton>()->interactable);
  Tap("watchAd");
  // The ad is closed at once, so it adds nothing.
  Tap("closeAd");
  EXPECT_EQ(Piggy().CurrentPiggyBankAmount(), fromLevel);
  const auto heapY = [] { return Part("PiggyBankPopup", "popup/content/pit/heap").GetRect().AnchoredPosition().y; };
  EXPECT_LT(heapY(), -50);
  // After 3 seconds the ad has been earned, and it counts whether the player claims the reward or
  // just closes it. The two ads fill the jar to its maximum of 900, and the heap rises to the top.
  for (const char* end : {"claimReward", "closeAd"}) {
    Tap("watchAd");
    World->Run(3);
    Tap(end);
  }
  EXPECT_EQ(Piggy().CurrentPiggyBankAmount(), 900);
  EXPECT_TRUE(Part("PiggyBankPopup", "popup/content/bestValue").IsActive());
  EXPECT_NEAR(heapY(), 0, 1);

  RecordedAnalytics analytics;
  const int gold = Gold();
  Buy("plain/buy");
  CollectRewards();
  // The full jar of 900 pays out 1800, and analytics must report the same sum.
  EXPECT_EQ(Gold(), gold + 1800);
  EXPECT_THAT(analytics.Named("diff"), testing::Contains(HasMembers(R"({"item_id": "gold", "item_amount": 1800})")));
  EXPECT_EQ(ButtonText(), "0");

  // Twice 350 is 700, above the minimum, so the jar is for sale again. The cancelled purchase must
  // leave this content untouched.
  WinGold(350);
  Tap("PiggyBankButton");
  Tap("withAd/buy");
  Tap("cancelPurchase");
  Tap("StoreWarningPopup/ok");
  EXPECT_EQ(Piggy().CurrentPiggyBankAmount(), 700);
  Tap("PiggyBankButton");
  Buy("withAd/buy");
  CollectRewards();
  // This was the second of two cycles: the bank locks, its button goes, and a further win no
  // longer creates a jar.
  EXPECT_TRUE(Piggy().Locked());
  EXPECT_FALSE(Button().IsActive());
  WinGold(100);
  EXPECT_FALSE(Piggy().PiggyBankSaveItem());
}

TEST_F(PiggyBankTest, AutomaticPopupRules) {
  ShowsScreen("NewPiggyBankPopup");
  SetRemote("PiggyBankUnlockLevel", "1");
  Start();
  using Config = PiggyBankRemoteConfig;
  const int otherSession = 99;
  EXPECT_FALSE(Piggy().CanShowAutoPopup(PiggyBankSaveData::unlockedSessionId)) << "type 0 never pops";
  Config::PiggyBankAutoPopType = 1;
  EXPECT_TRUE(Piggy().CanShowAutoPopup(PiggyBankSaveData::unlockedSessionId)) << "the unlock announcement";
  // With type 1 the popup needs 2000 in the jar when ads are offered and 3000 when they are not,
  // and no levels left to wait. With type 2 it opens up to the maximum of 2500 set below, so 2501
  // is too much; type 1 ignores that maximum.
  const struct {
    int Type, Amount, LevelsToWait;
    bool HasAds, Pops;
  } cases[] = {{1, 1900, 0, true, false},  {1, 2000, 0, true, true},  {1, 2000, 1, true, false},
               {1, 2999, 0, false, false}, {1, 3000, 0, false, true}, {2, 2500, 0, true, true},
               {2, 2501, 0, true, false}};
  Config::PiggyBankAutoPopMaxGold = 2500;
  for (const auto& each : cases) {
    Config::PiggyBankAutoPopType = each.Type;
    Config::PiggyBankRewardedAdActive = each.HasAds;
    Piggy().PiggyBankSaveItem()->amount = each.Amount;
    PiggyBankSaveData::autoPopupRemainingLevelToShow = each.LevelsToWait;
    EXPECT_EQ(Piggy().CanShowAutoPopup(otherSession), each.Pops) << "case " << &each - cases;
  }
  Piggy().ShownAutoPiggyBankPopup();
  EXPECT_TRUE(WaitFor("PiggyBankPopup"));
  WinGold(1000);
  // The last case left 2501 in the jar and the first win filled it, so this one adds nothing.
  WinGold(1000);
  EXPECT_EQ(Piggy().LastLevelGainAmount(), 0) << "the jar is full";
  EXPECT_EQ(PiggyBankSaveData::autoPopupRemainingLevelToShow, 3);

  UIFrameHelper::UIFrame->OpenWindow("NewPiggyBankPopup");
  Tap("NewPiggyBankPopup/continue");
  EXPECT_FALSE(IsOpen("NewPiggyBankPopup"));
}

TEST_F(PiggyBankTest, UnreadableSettingsTurnItOffAndKeepTheJarAndItsPurchase) {
  SetRemote("PiggyBankUnlockLevel", "1");
  Start();
  WinGold(3000);
  // The purchase is reported just before the settings become unreadable, so it cannot be paid out
  // while the bank is off.
  IAPManagerSaveData::ReceivePurchaseCompletedEvent("piggy_bank_kw");
  const int gold = Gold();
  SetRemote("PiggyBankDataJson", "{");
  Restart();
  World->Run(10);
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("PiggyBankDataJson")));
  EXPECT_FALSE(Piggy().Available());

  SetRemote("PiggyBankDataJson", R"({"breakableMax": 2000})");
  Restart();
  World->Run(10);
  // The jar held 3000 when it was sold. The new maximum of 2000 limits later filling but does not
  // cut what was already paid for, and the purchase is honoured once the settings can be read
  // again.
  EXPECT_EQ(Gold(), gold + 3000) << "a lower capacity keeps the content";
  Tap("StoreSuccessPopup/confirm");
  CollectRewards();
  EXPECT_EQ(TextOf("StorePanel", "gold/label"), std::to_string(Gold()));
}

}  // namespace
