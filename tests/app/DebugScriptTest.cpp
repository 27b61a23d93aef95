/*
 * Drives the game through script lines and checks what the debug commands do to levels, autoplay
 * and events. Each test starts the game, sends lines such as "debug level 7" and reads the result
 * from the managers. The last two look at the commands themselves: the message for a wrong line
 * and the form of the option names.
 */
#include <set>

#include "board/connect_items/ConnectItemsGameModeRemoteSettings.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/device/DebugOption.h"
#include "engine/input/Script.h"
#include "events/framework/AEventButton.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

using testing::HasSubstr;
using DebugScriptTest = WholeGameTest;

TEST_F(DebugScriptTest, JumpsToALevelAndWinsOrLosesIt) {
  ASSERT_TRUE(Begin());
  Do("debug level 7");
  Do("debug start");
  EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->id, "DL7");
  Do("debug lose");
  Do("wait 1");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::OutOfMove);

  // No start follows this time: the jump alone makes DL3 the current level, and winning it moves
  // the player on to level 4.
  Do("debug level 3");
  EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->id, "DL3");
  Do("debug win");
  EXPECT_EQ(GlobalSaveData::Level(), 4);
}

TEST_F(DebugScriptTest, AutoplayPlaysUntilTheLevelIsWonOrOutOfMoves) {
  ASSERT_TRUE(Begin());
  Do("debug start DL9");
  // With a single move left autoplay can't finish DL9 and stops out of moves. DL1 keeps its own
  // moves and is won, so both ends of autoplay are covered.
  Do("debug moves 1");
  Do("autoplay");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::OutOfMove);
  Do("debug start DL1");
  Do("autoplay");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::GameSuccess);
}

TEST_F(DebugScriptTest, AConnectLevelIsAutoplayedPastItsPopupButNotReplayed) {
  ASSERT_TRUE(Begin());
  TutorialManager::AreTutorialsDisabled = false;
  ConnectItemsGameModeRemoteSettings::ConnectLevelActive = true;
  // Recording is switched on before the levels start, so the failed replay at the end is due to
  // the kind of level and not to a missing recording. Naming DL9 takes precedence over the connect
  // mode; only the plain start after it opens the connect level.
  for (const char* line : {"debug record on", "debug level 5", "debug start DL9"}) Do(line);
  EXPECT_EQ(LevelManager::Instance()->CurrentLevel()->id, "DL9") << "the level that was asked for";
  Do("debug start");
  ASSERT_TRUE(WaitFor("ConnectItemsGameModeTutorialPopup"));
  Do("autoplay");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::GameSuccess);
  EXPECT_THAT([this] { Do("debug replay"); }, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("trails")));
}

TEST_F(DebugScriptTest, ALevelJumpUnlocksTheEventsAndShowsTheirButtons) {
  using namespace std::chrono_literals;
  // Set before the game begins, so that the events on offer don't depend on the day the test runs.
  Time::UseSteppedClock(std::chrono::sys_days(2026y / 3 / 3) + 20h);
  ASSERT_TRUE(Begin());
  ASSERT_TRUE(WaitFor("MenuPanel"));
  Do("debug level 70");
  std::vector<std::string> shown;
  for (const auto* button : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<AEventButton>())
    if (button->IsActive() && button->ShowType() == EventButtonShowType::Normal)
      shown.emplace_back(button->Type().Name);
  // Other buttons may be shown as well; these three have to be among them.
  EXPECT_THAT(shown, testing::IsSupersetOf({"RushEventButton", "SevenStreakEventButton", "ProgressiveEventButton"}));
}

TEST_F(DebugScriptTest, AWrongLineFailsWithWhatIsPossible) {
  ASSERT_TRUE(Begin());
  // Each line is paired with a part of its message. "debug win 3" is refused for its value
  // although no level is running, so the value is checked first.
  const std::pair<const char*, const char*> cases[] = {
      {"fly", "autoplay"},
      {"debug fly", "level gold stars"},
      {"debug gold", "whole number from 0 to"},
      {"debug gold -1", "whole number from 0 to"},
      {"debug level 1.5", "whole number from 1 to"},
      {"debug no-boosters maybe", "on or off"},
      {"debug win 3", "no value"},
      {"debug start nowhere", "id of a level"},
      {"debug win", "no level is running"},
      {"away -1", "seconds from 0"},
  };
  for (const auto& [line, message] : cases) {
    // A new script for each line, so that the first failure belongs to this line and not to an
    // earlier one.
    Engine::Script script(*World);
    ASSERT_FALSE(script.Run(line)) << line;
    EXPECT_THAT(script.Failures()[0], HasSubstr(message));
  }
}

TEST_F(DebugScriptTest, OptionNamesAreUniqueSingleWords) {
  Engine::DebugPanel& panel = Engine::DebugPanel::Current();
  Engine::DebugOption::AddAllTo(panel);
  std::set<std::string> names;
  for (const auto& group : panel.Groups())
    for (const auto& item : group.Items) {
      // A space would split the name in a script line, where the value follows it, as in "debug
      // no-boosters maybe".
      EXPECT_THAT(item->title, testing::MatchesRegex("[a-z0-9-]+"));
      // One set serves all groups, because a line gives the name without its group. A second
      // insertion of the same name returns false.
      EXPECT_TRUE(names.insert(item->title).second) << item->title;
    }
}

}  // namespace
