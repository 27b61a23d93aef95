// Tests that use only touches and the back key.
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/device/Calls.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

class PlayerInputTest : public WholeGameTest {
 protected:
  void SetUp() override { ASSERT_TRUE(Begin()); }

  // Time passes before the press so that a screen from the previous step can settle, and after it
  // so that the effect of the key is there for the check that follows.
  void Back() {
    World->Run(1);
    Do("key back");
    World->Run(1);
  }
  void RunOutOfMoves() {
    // With a count of 100,000 the first mission is out of reach, so the automatic player uses up
    // its moves instead of winning. A failed assertion leaves just this helper, and the calling
    // test goes on.
    LevelManager::Instance()->CurrentLevel()->missions.front()->ChangeMissionCount(100'000);
    ASSERT_EQ(AutoPlayer(*World).Play(), BoardState::OutOfMove);
  }
  // Checks several aspect ratios.
  void ExpectButtonsInReach(const std::string& screenId) {
    ASSERT_TRUE(WaitFor(screenId));
    // The shapes run from a narrow 1:5 to a landscape 16:9. The window is not put back, so the
    // steps after this helper run at 540x960, the last entry.
    for (const Vec2Int window : {Vec2Int(900, 2100), {1200, 1600}, {1920, 1080}, {300, 1500}, {540, 960}}) {
      Engine::Screen::Current().SetWindow(window);
      World->Run(1);
      const auto buttons = UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().GetAllInChildren<GenericButton>();
      // Without this check a screen with no buttons would pass, since the loop below would have
      // nothing to test.
      EXPECT_FALSE(buttons.empty()) << screenId;
      for (const GenericButton* button : buttons)
        EXPECT_TRUE(Engine::TouchablePoint(button->GetObject()))
            << screenId << ": " << button->GetObject().Name() << " at " << window.x << "x" << window.y;
    }
  }
};

TEST_F(PlayerInputTest, ALevelIsWonAndTheNextLostAtSeveralAspectRatios) {
  ExpectButtonsInReach("MenuPanel");
  Do("tap MenuPanel/play");
  ExpectButtonsInReach("LevelStartPopup_WinStreak_Variant_New");
  Do("tap confirm");
  ASSERT_TRUE(WaitForTurn());
  ExpectButtonsInReach("SuperPowerPanel");
  ASSERT_EQ(AutoPlayer(*World).Play(), BoardState::GameSuccess);
  ExpectButtonsInReach("GameSuccessPanel");
  Do("tap continue");
  ASSERT_TRUE(WaitFor("MenuPanel"));
  EXPECT_EQ(GlobalSaveData::Level(), 2);

  ASSERT_TRUE(TapIntoLevel());
  RunOutOfMoves();
  ExpectButtonsInReach("OutOfMovePanel");
  Do("tap OutOfMovePanel/close");
  ExpectButtonsInReach("GameFailPanel");
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 4);
  Do("tap GameFailPanel/popup/content/confirm");
  ASSERT_TRUE(WaitForTurn());
  EXPECT_EQ(GlobalSaveData::Level(), 2);
}

TEST_F(PlayerInputTest, TheBackKeyClosesEveryScreen) {
  Back();
  EXPECT_TRUE(IsOpen("GameQuitPopup"));
  Back();
  EXPECT_FALSE(IsOpen("GameQuitPopup"));
  Do("tap MenuPanel/play");
  Back();
  EXPECT_FALSE(IsOpen("LevelStartPopup_WinStreak_Variant_New"));
  EXPECT_FALSE(IsOpen("GameQuitPopup")) << "one key press closes only one screen";

  ASSERT_TRUE(TapIntoLevel());
  Back();
  EXPECT_TRUE(IsOpen("QuitConfirmPopup"));
  Back();
  EXPECT_FALSE(IsOpen("QuitConfirmPopup"));
  ASSERT_EQ(AutoPlayer(*World).Play(), BoardState::GameSuccess);
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  Back();
  // The back key leads from the success panel to the menu. The same press must not act on the menu
  // as well, where it would open the quit popup as it does at the start of this test.
  ASSERT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_FALSE(IsOpen("GameQuitPopup"));

  ASSERT_TRUE(TapIntoLevel());
  RunOutOfMoves();
  ASSERT_TRUE(WaitFor("OutOfMovePanel"));
  Back();
  // The first press gives up the level and shows the fail panel, and the second leaves that panel
  // for the menu. Together they cost one life.
  EXPECT_TRUE(IsOpen("GameFailPanel"));
  Back();
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 4);
}

TEST_F(PlayerInputTest, ASupportRequestIncludesTheEndOfTheLog) {
  struct Backend : BackendServiceManager {
    Backend() { MarketingSDK::UseBackend(this); }
    ~Backend() override { MarketingSDK::UseBackend(nullptr); }
    std::string GetCachedEventsLog() const override { return Log; }
    std::string Log;
  } backend;
  // The limit counts characters, not bytes: ü takes two bytes in UTF-8, so this text has 100,001
  // bytes but 100,000 characters and is kept whole. With ö in front there is one character too
  // many, and the oldest one must go.
  const std::string fits = "ü" + std::string(99'999, 'x');
  for (const std::string& log : {fits, "ö" + fits}) {
    backend.Log = log;
    Engine::Calls::Current().Take();
    Signals::Get<RequestShowFeedbackPopup>().Dispatch();
    // The comparison stands inside EXPECT_TRUE so that a failure does not print two texts of
    // 100,000 characters.
    EXPECT_TRUE(MarketingSDK::HelpDesk().Fields().at("backend_events_log").Value == fits);
    EXPECT_THAT(Engine::Calls::Current().Take(), testing::ElementsAre(testing::StartsWith("Helpshift.ShowFAQs")));
  }
}

}  // namespace
