/*
 * Opens popups by dispatching the signals that the game itself uses, touches them as a player
 * would, and checks what follows: callbacks run, texts shown, calls made to the device, or input
 * let through again. What a popup does to the outside is caught in local strings and vectors
 * through callbacks and listeners, so those must not fire after the test or loop round that owns
 * the locals. The tests also read state shared by the whole game, such as the UI frame and the
 * saved super power counts.
 */
#include <string>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/device/Calls.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "meta/rewards/MenuRewardsData.h"
#include "player/SuperPowerSaveData.h"
#include "store/purchases/WarningProps.h"
#include "support/ShowsScreen.h"
#include "ui/LevelFlowFixture.h"
#include "ui/framework/InfoDialog.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/start/DoubleBoosterTooltip.h"
#include "ui/popups/ConfirmationPopup.h"
#include "ui/popups/NoNewLevelsYetPopup.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

class GeneralPopupsTest : public LevelFlowFixture {};

TEST_F(GeneralPopupsTest, AConfirmationCallsOnlyTheChosenCallback) {
  ShowsScreen("ConfirmationPopup");
  for (const std::string button : {"yes", "no", "close"}) {
    std::string answers;
    // Answers are appended, not assigned, so a second callback would show: "yes" followed by
    // "close" gives "yesclose" and fails the comparison. The pointer is captured by value because
    // the parameter is gone once note returns, while answers is held by reference and lives for
    // one round of the loop.
    const auto note = [&](const char* answer) { return Action<>(this, [&answers, answer] { answers += answer; }); };
    Signals::Get<RequestShowConfirmationPopup>().Dispatch(std::make_shared<ConfirmationPopupProperties>(
        "Leave team?", "Your friends will miss you.", note("yes"), note("no"), note("close")));
    Look("confirmation");
    Tap("ConfirmationPopup/" + button);
    EXPECT_EQ(answers, button);
    EXPECT_FALSE(IsOpen("ConfirmationPopup"));
  }
}

TEST_F(GeneralPopupsTest, AForcedUpdateCannotBeClosed) {
  ShowsScreen("NoNewLevelsYetPopup");
  Signals::Get<RequestShowForceUpdateNeeded>().Dispatch();
  Look("update");
  // Neither the back key nor the corner touch is checked at once. The last two expectations of
  // this part cover them: the popup must still be open, and the back key must not have brought up
  // the quit question instead.
  Do("key back");
  Tap("20 20");
  Tap("NoNewLevelsYetPopup/confirm");
  EXPECT_TRUE(UIFrameHelper::UIFrame->infoDialog->GetObject().IsActive()) << "tells where the new version is";
  // Set only after the first confirm, so one button is tried both ways: before this it opens the
  // info dialog, and from here on it hands the address to the device.
  UpdateRemoteSettings::UpdateAddress = "https://example.com/knotwell";
  Tap("NoNewLevelsYetPopup/confirm");
  EXPECT_THAT(Engine::Calls::Current().Take(), Contains(HasSubstr("https://example.com/knotwell")));
  EXPECT_TRUE(IsOpen("NoNewLevelsYetPopup"));
  EXPECT_FALSE(IsOpen("GameQuitPopup"));

  // The same popup with another message type can be closed, and its confirm leads to a help topic.
  // HelpPopup is closed first, so that the next touch goes to the popup that asked for it.
  UIFrameHelper::UIFrame->OpenWindow(
      "NoNewLevelsYetPopup",
      std::make_shared<NoNewLevelsYetPopupProperties>(NoNewLevelMessageTypes::CannotJoinDueToWaitingForResults));
  Tap("NoNewLevelsYetPopup/confirm");
  EXPECT_THAT(Engine::Calls::Current().Take(), Contains(HasSubstr("endless-league-waiting-for-results")));
  Tap("HelpPopup/close");
  Tap("NoNewLevelsYetPopup/close");
  EXPECT_FALSE(IsOpen("NoNewLevelsYetPopup"));
}

TEST_F(GeneralPopupsTest, TheLoginSaysHowItEnded) {
  ShowsScreen("ConnectionStatusInformationPopup");
  const std::string popup = "ConnectionStatusInformationPopup";
  Signals::Get<RequestFacebookLoginStatusPopup>().Dispatch(false, "test", "");
  Look("login-failed");
  EXPECT_THAT(TextOf(popup, "message"), HasSubstr("couldn't log you in"));
  EXPECT_TRUE(Shows(popup, "retry"));
  // Nothing closes the popup after the failed login, so the success has to replace the contents of
  // one that is already open.
  Signals::Get<RequestFacebookLoginStatusPopup>().Dispatch(true, "test", "Name/Saved");
  EXPECT_EQ(TextOf(popup, "message"), "Nice to meet you!");
  Tap(popup + "/continue");
  EXPECT_FALSE(IsOpen(popup));
}

TEST_F(GeneralPopupsTest, ClaimingUnlockedSuperPowersOnlyShowsThem) {
  const int owned = SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker);
  std::vector<EventTypeAmount> shown;
  Signals::Get<RequestShowMenuRewardsDataImmediate>().AddListener(
      this, [&](const MenuRewardsDatas& datas, const Action<>&) {
        // A payload that is empty or of another type fails here, since at() and the cast to a
        // reference both throw.
        shown = dynamic_cast<BoardElementEarnData&>(*datas.at(0)).EventRewardTypes;
      });
  Signals::Get<RequestShowSuperPowerUnlockedPopup>().Dispatch(SuperPowerType::RowBreaker);
  Look("super-power");
  Tap("20 20");
  Tap("claim");
  // Four separate entries of amount 1 are expected, not one entry of amount 4. The saved count
  // stays as it was, because the popup only announces the powers.
  EXPECT_EQ(shown, std::vector<EventTypeAmount>(4, {EventRewardType::RowBreakerPower, 1}));
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker), owned);
}

TEST_F(GeneralPopupsTest, TheDoubleBoosterTooltipStaysOnTheScreenUntilTheNextTouch) {
  ShowsScreen("DoubleBoosterTooltip");
  // Half the canvas height in world units, at 100 canvas units each: a height of 1920 gives 9.6,
  // so the screen spans -9.6 to 9.6 and the tooltip is tried at 0, 8.6 and -8.6.
  const float top = UIFrameHelper::GetUIFrameCanvasHeight() / 200;
  for (const float y : {0.0f, top - 1, 1 - top}) {
    Signals::Get<RequestShowDoubleBoosterTooltip>().Dispatch(
        std::make_shared<DoubleBoosterTooltipProperties>(5.0f, y, nullptr, nullptr, nullptr));
    Look("double-tooltip");
    const Rect bubble = Part("DoubleBoosterTooltip", "container/bubble").GetRect().WorldBounds();
    EXPECT_LE(bubble.Max().x, 5.41f);
    EXPECT_LE(bubble.Max().y, top);
    EXPECT_GE(bubble.Min().y, -top);
    // Being pushed back inside the screen must not make the bubble cover the very point that it
    // was opened for.
    EXPECT_FALSE(bubble.Contains({5, y}));
    Tap("540 600");
    EXPECT_FALSE(IsOpen("DoubleBoosterTooltip"));
  }
}

TEST_F(GeneralPopupsTest, OnlyTheStartedPurchaseEndsTheWait) {
  using namespace Game::Modules::InAppPurchasing;
  Signals::Get<PurchaseIAPStarted>().Dispatch("gold");
  // A success for another product must leave the wait in place. The failure of "gold" then ends
  // it, so a cancelled purchase frees the input just as the end of the wait requires.
  Signals::Get<PurchaseIAPProductSucceeded>().Dispatch("an earlier one", "");
  World->Run(1);
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  Signals::Get<PurchaseIAPProductFailed>().Dispatch("gold", IAPFailureReason::PurchaseCancelled);
  World->Run(1);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
}

}  // namespace
