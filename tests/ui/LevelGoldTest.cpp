/*
 * Plays one-move levels and checks that the gold paid is the same in the counter, on the success
 * panel, in the menu and in the save. Each case gives a row of pieces and the gold expected from
 * it. Some cases come twice, played out and skipped, and must pay the same.
 */
#include "MenuFixture.h"
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/level/end/GameSuccessPanel.h"
#include "ui/level/hud/BoardGameplayWindow.h"

namespace {

struct GoldCase {
  const char *Name, *Difficulty, *Missions, *Row;
  bool IsSkipped;
  const char* Gold;
};
// The name also becomes the name of the test, so it has to be unique and made of letters and
// digits.
void PrintTo(const GoldCase& c, std::ostream* out) { *out << c.Name; }

class LevelGoldTest : public MenuFixture, public testing::WithParamInterface<GoldCase> {};

TEST_P(LevelGoldTest, TheCounterTheSuccessPanelAndTheMenuShowWhatIsPaid) {
  const GoldCase& c = GetParam();
  GlobalSaveData::_level = 30;
  LevelManager& levels = *LevelManager::Instance();
  levels.isDebugMode = true;
  levels.testLevel = Format(R"({"i": "T", "d": "{}", "s": "8,1", "mo": 1, "mi": "{}", "me": "{}", "dW": "G:1,B:1",
                                "cR": "1,1,1,1,1,1,1,1"})",
                            c.Difficulty, c.Missions, c.Row);
  levels.CreateLevel();
  ASSERT_TRUE(StartLevel());
  const int gold = GlobalSaveData::PlayerGold();
  // Joins the three R at the right end, which uses up the only move. What follows is the game's
  // own doing.
  AutoPlayer(*World).Draw({{5, 0}, {6, 0}, {7, 0}});
  if (c.IsSkipped) {
    ASSERT_TRUE(WaitFor("TapToSkipPanel"));
    Do("tap 60 60");
  }
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  EXPECT_EQ(GlobalSaveData::PlayerGold() - gold, std::stoi(c.Gold));
  EXPECT_EQ(ScreenOf<GameSuccessPanel>("GameSuccessPanel").goldAmountWithMeta->text, c.Gold);
  if (!c.IsSkipped) {
    World->Run(2);  // the last coins land
    EXPECT_EQ(ScreenOf<BoardGameplayWindow>("BoardGameplayWindow_Meta").rewardPanel->rewardCount->text, c.Gold);
  }
  int returns = 0;
  Signals::Get<MenuShownAfterLevelFinished>().AddListener(this, [&returns](bool) { ++returns; });
  // Both calls come before any time runs, so the second meets a panel that is already closing. The
  // menu must be announced only once.
  for (int touch = 0; touch < 2; ++touch) ScreenOf<GameSuccessPanel>("GameSuccessPanel").On_BackgroundClickClose();
  World->Run(5);
  EXPECT_EQ(returns, 1) << "both touches came in one frame";
  EXPECT_EQ(Home().currencyHudWidget->goldAmount->text, Engine::ToText(GlobalSaveData::PlayerGold()));
}

// A bomb pays 3, a propeller's projectile 5 and a won level 10.
const GoldCase GoldCases[] = {
    {"CoinsHitByABombAfterTheLastMove", "B", "0_CP", "CP,CP,Bo,CP,.,R,R,R", false, "6"},
    {"TheSameSkipped", "B", "0_CP", "CP,CP,Bo,CP,.,R,R,R", true, "6"},
    {"AnObstacleFiresAPropeller", "N", "3_R", "Bo,OPS%1,.,.,.,R,R,R", false, "18"},
    {"ThatIsSkipped", "N", "3_R", "Bo,OPS%1,.,.,.,R,R,R", true, "18"},
    {"AnObstacleIsNotHitOftenEnough", "N", "3_R", "Bo,OPS%3,.,.,.,R,R,R", false, "18"},
    {"WithoutSpecialPiecesObstaclesPayNothing", "N", "3_R", "G,OPS%1,.,.,.,R,R,R", false, "10"},
};
// In the N rows with a bomb the sum is 3 + 5 + 10 = 18. With G in its place nothing special goes
// off, and only the 10 for winning remain.
INSTANTIATE_TEST_SUITE_P(After, LevelGoldTest, testing::ValuesIn(GoldCases), testing::PrintToStringParamName());

}  // namespace
