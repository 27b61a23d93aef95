/*
 * Checks what the home page shows for the state of the player: the play, meta and league buttons,
 * the star counter and the diary list. Most steps write static save data or settings directly,
 * send a signal that makes the page arrange itself, and then compare the joined label texts. The
 * signal is needed because the page does not watch those fields. Clicks are checked through
 * recorded analytics, so the recorder has to exist before the first click.
 */
#include "MenuFixture.h"
#include "board/level/LevelManager.h"
#include "engine/input/Seen.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/DoubleRewardsSaveData.h"
#include "meta/scenes/MetaSceneManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "support/RecordedAnalytics.h"
#include "ui/hud/CurrencyHudWidget.h"
#include "ui/menu/diary/MainMenuMetaPanel.h"
#include "ui/menu/home/MainMenuLeagueButton.h"
#include "ui/menu/home/MainMenuMetaButton.h"
#include "ui/menu/home/MainMenuPlayButton.h"

namespace {

class HomePageTest : public MenuFixture {
 protected:
  // These fields are static and outlive the test, so a league joined here would otherwise change
  // the home page of the tests that follow.
  ~HomePageTest() override {
    EndlessLeagueSaveData::_hasJoinedEndlessLeague = EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered = false;
    EndlessLeagueSaveData::_savedEndlessLeagueData = nullptr;
  }

  static MetaSceneManager& Scenes() { return *MetaSceneManager::Instance(); }
  // The texts that the player can read on a button.
  static std::string TextsOn(const Component& button) {
    // Labels are joined with "|" in the order in which they are found, as in "Level 1|Hard". A
    // label too many or too few therefore fails the comparison, which is how the tests notice
    // badges such as "x2" or "!".
    std::string texts;
    for (const Engine::Label* label : button.GetObject().GetAllInChildren<Engine::Label>())
      texts += (texts.empty() ? "" : "|") + label->text;
    return texts;
  }
  // Completes whichever task comes first until none is left, without regard to stars. If the scene
  // were unfinished but offered no task, at(0) would throw instead of looping forever.
  static void CompleteScene() {
    while (!Scenes().IsSceneCompleted()) Scenes().CompleteTask(Scenes().GetAvailableTasks().at(0).taskId);
  }
};

TEST_F(HomePageTest, ThePlayButtonShowsTheLevelAndItsDifficulty) {
  const MainMenuPlayButton& play = *Home().playButtonContainer;
  const struct {
    const char *Difficulty, *Texts;
    // The expected frames are the button's own images, so a case checks which one was picked and
    // not how it looks. "CI" and "B" share the normal frame and differ only in their texts.
    Engine::Sprite Frame;
  } cases[] = {{"H", "Level 1|Hard", play.playButtonHardLevelOuterImage},
               {"VH", "Level 1|Very hard", play.playButtonVeryHardLevelOuterImage},
               {"CI", "Knot puzzle", play.playButtonNormalLevelOuterImage},
               {"B", "Level 1", play.playButtonNormalLevelOuterImage}};
  LevelManager& levels = *LevelManager::Instance();
  // In debug mode CreateLevel builds the level from testLevel, so each difficulty can be tried
  // without a real level that has it.
  levels.isDebugMode = true;
  for (const auto& c : cases) {
    levels.testLevel = Format(R"({"i": "T1", "d": "{}", "s": "8,8", "mo": 9, "mi": "5_G", "me": "64/X",
                                  "dW": "G:10,B:10", "cR": "1,1,1,1,1,1,1,1"})",
                              c.Difficulty);
    levels.CreateLevel();
    EXPECT_EQ(TextsOn(play), c.Texts);
    EXPECT_EQ(play.playButtonFrame->sprite, c.Frame) << c.Difficulty;
  }
}

TEST_F(HomePageTest, AfterTheLastLevelThePlayButtonLeadsToTheLeague) {
  // One past the last level: with 50 levels this is 51, for which there is nothing to play.
  GlobalSaveData::_level = LevelManager::Instance()->GetLevelCount() + 1;
  Send<RequestArrangeMainMenuPlayButtons>();
  EXPECT_EQ(TextsOn(*Home().playButtonContainer), "Knot League");
}

TEST_F(HomePageTest, WithoutTheMetaGameTheSingleButtonCarriesTheDoubleBoostUntilItsLastSecond) {
  MetaSceneRemoteSettings::MetaSystemType = static_cast<int>(MetaOptions::None);
  Send<RequestDoubleRewardsBoostDebug>(15, DiffInfo{DiffReason::sign_up, DiffReasonAction::initialize}, false);
  Send<UserDataUpdatedByBackend>();
  const MainMenuPlayButton& single = *Home().singlePlayButtonContainer;
  EXPECT_EQ(MainMenuPanel::GetActivePlayButton(), &single.GetObject());
  EXPECT_FALSE(Home().multipleButtonContainer->IsActive());
  EXPECT_EQ(TextsOn(single), "Level 1|15:00|x2");

  // Moves the end of the boost to one second from now. The update must already drop both the time
  // and the "x2", so the button never counts down to zero.
  DoubleRewardsSaveData::_doubleRewardsDateTime = TimeManager::GetUtcTime() + std::chrono::seconds(1);
  Send<RequestUpdateDoubleBoost>();
  EXPECT_EQ(TextsOn(single), "Level 1");
}

TEST_F(HomePageTest, TheMetaButtonLeadsFromTasksToTheNextChapterAndToComingSoon) {
  const MainMenuMetaButton& button = *Home().metaButtonContainer;
  const int tasks = Scenes().GetCurrentMetaSceneTaskCount();
  RecordedAnalytics analytics;
  // One star short of the cheapest task: the button has no "!" and the star counter reports too
  // few stars. One star more brings the "!", and the same counter then leads to the tasks.
  GlobalSaveData::_playerStar = Scenes().GetMinimumStarToCompleteATask() - 1;
  Send<RequestArrangeMainMenuPlayButtons>();
  EXPECT_EQ(TextsOn(button), Format("Place 1|0/{}", tasks));
  Home().currencyHudWidget->starButton->Click();
  ++GlobalSaveData::_playerStar;
  Send<RequestArrangeMainMenuPlayButtons>();
  EXPECT_EQ(TextsOn(button), Format("Place 1|0/{}|!", tasks));
  Home().currencyHudWidget->starButton->Click();
  button.metaButton->Click();

  CompleteScene();
  bool isFilled = false;
  // With true the progress is played out and the callback tells when it is done, which must be
  // within 0.6 seconds. A scene of 5 tasks then reads "Place 1|5/5". The later calls pass false
  // and an empty action, as nothing waits for them.
  Send<RequestMainMenuPanelMetaSceneProgress>(true, Action<>(this, [&isFilled] { isFilled = true; }));
  World->Run(0.6);
  EXPECT_TRUE(isFilled);
  EXPECT_EQ(TextsOn(button), Format("Place 1|{0}/{0}", tasks));
  Send<RequestMainMenuPanelMetaSceneProgress>(false, Action<>());
  Send<RequestArrangeMainMenuPlayButtons>();
  EXPECT_EQ(TextsOn(button), "Next place|!");
  button.metaButton->Click();
  World->Run(1);

  // The last scene has no successor, so completing it must give "All restored!" where the earlier
  // scene offered the next place. The run after the switch comes before the tasks are completed,
  // so that the new scene is the current one.
  Scenes().SwitchToLastMetaScene__Editor();
  World->Run(1);
  CompleteScene();
  Send<RequestMainMenuPanelMetaSceneProgress>(false, Action<>());
  EXPECT_EQ(TextsOn(button), "All restored!");
  button.metaButton->Click();
  // The five entries match the five clicks above: two on the star counter, then three on the meta
  // button. Other recorded clicks are allowed.
  EXPECT_THAT(analytics.Clicks(),
              testing::IsSupersetOf({"currency_hud_widget/not_enough_star", "currency_hud_widget/meta_popup",
                                     "main_menu/meta_popup", "main_menu/meta_next_chapter",
                                     "main_menu/meta_popup_coming_soon"}));
}

TEST_F(HomePageTest, TheStarCounterAsksForMoreStarsOnlyIfTheyWouldHelp) {
  RecordedAnalytics analytics;
  // With every task done, more stars would buy nothing here, so the counter must lead to the next
  // chapter, and in the last scene to the coming soon notice.
  CompleteScene();
  Home().currencyHudWidget->starButton->Click();
  World->Run(1);
  EXPECT_TRUE(IsOpen("MetaSceneUnlockNextChapterPopup"));
  Scenes().SwitchToLastMetaScene__Editor();
  World->Run(1);
  CompleteScene();
  Home().currencyHudWidget->starButton->Click();
  World->Run(1);
  EXPECT_FALSE(IsOpen("MetaSceneNotEnoughStarPopup"));
  EXPECT_THAT(analytics.Clicks(),
              testing::IsSupersetOf({"main_menu/meta_next_chapter", "main_menu/meta_popup_coming_soon"}));
}

TEST_F(HomePageTest, TheLeagueButtonCountsDownToItsEnd) {
  EndlessLeagueSaveData::_hasJoinedEndlessLeague = EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered = true;
  EndlessLeagueSaveData::_savedEndlessLeagueData = std::make_shared<EndlessLeagueData>();
  // The end is 3 seconds away. After half a second 2.5 are left, shown as "00:02" because
  // fractions are cut off; after 3 more the end has passed and the text is "Finished".
  EndlessLeagueSaveData::_savedEndlessLeagueData->leagueFinishTime =
      TimeManager::GetUtcTime() + std::chrono::seconds(3);
  Send<RequestArrangeMainMenuPlayButtons>();
  World->Run(0.5);
  EXPECT_EQ(TextsOn(*Home().playButtonContainer), "Round 1");
  EXPECT_EQ(TextsOn(*Home().endlessLeagueButtonContainer), "Rank: 1|00:02");
  EXPECT_FALSE(Home().metaButtonContainer->GetObject().IsActive());
  World->Run(3);
  EXPECT_EQ(TextsOn(*Home().endlessLeagueButtonContainer), "Rank: 1|Finished");
}

TEST_F(HomePageTest, TheDiaryEndsWithAComingSoonRowAndKeepsTheCurrentSceneInView) {
  using Row = MainMenuMetaPanel::MainMenuMetaPanelOptimizedScrollViewItemData;
  const OptimizedScrollRect& list = *ScreenOf<MainMenuMetaPanel>("MainMenuMetaPanel").optimizedScrollRect;
  ASSERT_EQ(list.Data().size(), Scenes().MetaSceneMinifiedInformations().size() + 1);
  // The flag must be set on the last row and on no other, which also accounts for the one row more
  // than there are scenes.
  for (const auto& row : list.Data()) EXPECT_EQ(static_cast<Row&>(*row).isForComingSoon, row == list.Data().back());

  // Three steps on from the first scene make index 3 the current one, which is the row looked for
  // below.
  for (int i = 0; i < 3; ++i) Scenes().SwitchToNextMetaScene__Editor();
  World->Run(0.5);
  Send<MetaSceneIndexChanged>();
  Send<NavigationMenuItemClickedSignal>(4, true);
  World->Run(0.1);
  const auto current =
      std::find_if(list.Rows().begin(), list.Rows().end(), [](const auto& row) { return row->ItemIndex() == 3; });
  // Stops the test before the iterator is dereferenced, should the list hold no row for the
  // current scene.
  ASSERT_NE(current, list.Rows().end());
  EXPECT_NEAR((*current)->GetRect().WorldCenter().y, list.Viewport().WorldCenter().y, 0.01);
}

}  // namespace
