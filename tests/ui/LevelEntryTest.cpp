/*
 * Plays the ways from the menu into a level by taps, and checks what each one spends, shows and
 * starts. A test first sets the saved values and remote settings that the popups show, then opens
 * the start popup and goes on to the board, the fail panel, the lives popup or the store. Signals
 * are dispatched by hand where the time of a touch has to be exact or where no tap reaches the
 * case. `Tap` waits for transitions while `Do` does not, so the choice between them decides which
 * moment a check sees.
 */
#include <string>

#include "board/effects/camera/BoardCameraSettings.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/device/Calls.h"
#include "engine/text/Label.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/enums/GameState.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/BoosterData.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/util/TimeManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "support/ShowsScreen.h"
#include "ui/LevelFlowFixture.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/hint/HintLoadingSaveData.h"
#include "ui/level/hint/HintLoadingWindow.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

// The ways into a level, by touches.
class LevelEntryTest : public LevelFlowFixture {
 protected:
  // Counts the pieces on the board that are neither basic nor coins, once the player's turn has
  // come and two more seconds have let the board settle. The test level drops basic colours, so at
  // the start of a try such a piece stands for a booster that was placed. Each bool adds 0 or 1.
  // Call it before any move, because a match could make special pieces of its own.
  int SpecialPiecesPlaced() {
    EXPECT_TRUE(WaitForTurn());
    World->Run(2);
    int count = 0;
    for (const auto& column : BoardManager::Instance()->columnManagers)
      for (int row = 0; row < column->BoardCellCount(); ++row)
        count += !column->GetBoardCell(row).Piece()->IsBasicOrCoin();
    return count;
  }
  // Gives up the running level by way of the options, which costs a life in a normal level. One
  // confirm is enough only while no streak or event is at stake, since each loss shown asks for
  // another. A failed ASSERT returns from this helper alone, so the calling test records the
  // failure and goes on.
  void QuitToFailPanel() {
    Tap("settings");
    Tap("quit");
    Tap("QuitConfirmPopup/confirm");
    ASSERT_TRUE(WaitFor("GameFailPanel"));
  }
};

// Plays three tries in a row and then two through the menu. The stock goes 3, 2 on the first try,
// stays 2 on the plain retry, and falls to 1 when the bomb is picked again on the fail panel. A
// selection that is carried from the fail panel to the start popup must be dropped and cost
// nothing.
TEST_F(LevelEntryTest, ABoosterIsSpentOnlyOnTheTryThatItWasSelectedFor) {
  BoosterData& bomb = GlobalSaveData::BombBooster;
  bomb.boosterCount = 3;
  Tap("MenuPanel/play");
  Tap("bomb");
  Look("start-selected");
  Tap("confirm");
  EXPECT_EQ(SpecialPiecesPlaced(), 1);
  EXPECT_EQ(bomb.boosterCount, 2);

  QuitToFailPanel();
  Tap("GameFailPanel/confirm");
  EXPECT_EQ(SpecialPiecesPlaced(), 0) << "the fail panel clears the selection";

  QuitToFailPanel();
  Tap("GameFailPanel/bomb");
  Look("fail");
  Tap("GameFailPanel/confirm");
  EXPECT_EQ(SpecialPiecesPlaced(), 1);
  EXPECT_THAT(Analytics->Clicks(), Contains("level_fail/booster_select"));

  // Each round picks the bomb on the fail panel but leaves by the menu. The new level is set
  // before play is tapped, so the first round opens the normal start popup and the second the
  // bonus one, which has its own name and play button.
  for (const char* difficulty : {"N", "B"}) {
    QuitToFailPanel();
    Tap("GameFailPanel/bomb");
    UseLevel(difficulty);
    Tap("GameFailPanel/close");
    ASSERT_TRUE(WaitFor("MenuPanel"));
    Tap("MenuPanel/play");
    Look(Format("start-{}", difficulty), 0);
    Tap(*difficulty == 'B' ? "LevelStartPopup_BonusLevel/play" : "confirm");
    EXPECT_EQ(SpecialPiecesPlaced(), 0) << "the start popup clears the selection: " << difficulty;
  }
  EXPECT_EQ(bomb.boosterCount, 1);
  // Four quits have each cost a life: one before the plain retry, one before the retry with the
  // bomb, and two in the loop. That takes 5 lives down to 1.
  EXPECT_EQ(Lives(), 1);
  EXPECT_EQ(Gold(), 10'000);

  Tap("settings");
  Tap("quit");
  Look("quit-bonus", 0);
  // The test level has 9 moves and none has been made, so all 9 are offered as the bonus.
  EXPECT_EQ(TextOf("QuitConfirmPopup", "bonus/moves/count"), "9");
  Tap("QuitConfirmPopup/confirm");
  EXPECT_TRUE(WaitFor("GameSuccessPanel")) << "a bonus level ends early, and is not lost";
  EXPECT_EQ(Lives(), 1);
}

// The booster costs 900. With 899 gold the first visit to the store brings nothing and the offer
// stays open. The second adds 101, and the purchase then completes by itself when the store
// closes, without another tap on buy: 899 + 101 - 900 leaves 100.
TEST_F(LevelEntryTest, AnEmptyBoosterIsBoughtAfterADetourThroughTheStore) {
  GlobalSaveData::RocketBooster.boosterCount = 0;
  SetGold(899);
  Tap("MenuPanel/play");
  Tap("rocket");
  // With a count of 0 the tap opens the offer and must not select the booster.
  EXPECT_FALSE(GlobalSaveData::RocketBooster.isSelected);
  Look("purchase", 0);
  EXPECT_TRUE(Part("PurchasePopup", "background/Shade").IsActive()) << "it dims the start popup";
  Tap("PurchasePopup/buy");
  EXPECT_EQ(Store->callerScreen, "rocket_booster_purchase");
  BuyGoldInStore(0);
  EXPECT_TRUE(IsOpen("PurchasePopup")) << "the gold is still short";
  Tap("PurchasePopup/buy");
  BuyGoldInStore(101);
  EXPECT_FALSE(IsOpen("PurchasePopup"));
  EXPECT_EQ(Gold(), 100);
  EXPECT_EQ(TextOf(StartPopup, "body/boosters/rocket/count/label"), "3");
  EXPECT_TRUE(Analytics->EconomyAddsUp());
}

// The board has its own state while a super power is offered. It has to return to the player when
// the offer is closed, and it must not stay in that state after a purchase either, or the level
// would be stuck.
TEST_F(LevelEntryTest, ASuperPowerIsSoldInALevelAndTheBoardGoesOn) {
  ASSERT_TRUE(TapIntoLevel());
  const SuperPowerType type = SuperPowerType::TileBreaker;
  // Takes away as many as the player owns, so that the count is 0 and the tap on the panel opens
  // the offer.
  SuperPowerSaveData::DecreaseSuperPowerCount(type, SuperPowerSaveData::GetSuperPowerCount(type),
                                              DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, true);
  SetGold(1900);
  Tap("SuperPowerPanel/tile");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::InGamePurchase);
  Tap("PurchasePopup/close");
  EXPECT_EQ(BoardManager::Instance()->BoardState, BoardState::UserControl);
  Tap("SuperPowerPanel/tile");
  Tap("PurchasePopup/buy");
  EXPECT_EQ(Gold(), 0);
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(type), 3);
  EXPECT_NE(BoardManager::Instance()->BoardState, BoardState::InGamePurchase);
  // No super power has the number 7. The panel has to report it with its number and carry on.
  Signals::Get<SuperPowerPanelButtonClickSignal>().Dispatch(static_cast<SuperPowerType>(7));
  EXPECT_THAT(TakeErrors(), ElementsAre("Unknown super power type 7"));
}

// Puts the three boosters into three states at once: the rocket is locked, the bomb runs on time,
// and the colour blaster is free because its unlock level equals the fixture's level 13. None of
// them is selected, yet the timed and the free one are placed, which makes the 2 special pieces at
// the end. The free one works with a count of 0 and leaves it there.
TEST_F(LevelEntryTest, LockedTimedAndFreeBoostersCannotBeToggled) {
  GlobalSaveData::RocketBooster.isUnlocked = false;
  RemoteConfigs::BoosterRocketUnlockLevel = 19;
  // Two seconds more than an hour, so that the label crosses the hour while the popup is open.
  // After the first tap about 3601 seconds are left and the text is set in size 18. The waits that
  // follow add up to more than three seconds, which brings it under 3600 and the size to 25.
  GlobalSaveData::BombBooster.unlimitedTime = TimeManager::GetUtcTime() + std::chrono::seconds(3602);
  RemoteConfigs::FreeBoostersAtUnlock = true;
  RemoteConfigs::BoosterColorBlasterUnlockLevel = 13;
  GlobalSaveData::ColorBlasterBooster.boosterCount = 0;
  UseLevel("H");
  Tap("MenuPanel/play");
  const Engine::Label& timer = *Part(StartPopup, "popup/content/body/boosters/bomb/timed/label").Get<Engine::Label>();
  EXPECT_EQ(timer.size, 18);
  EXPECT_EQ(TextOf(StartPopup, "body/boosters title"), "Pick your boosters");
  // `Do` leaves out the wait of `Tap`, so the picture and the checks see the bubble soon after the
  // touch. The next tap, on another booster, closes it.
  Do("tap rocket");
  Look("start-locked", 0.4);
  EXPECT_TRUE(Shows(StartPopup, "body/boosters/tooltip/bubble"));
  EXPECT_EQ(TextOf(StartPopup, "body/boosters/tooltip/bubble/label"), "Opens at level 19");
  Tap("bomb");
  EXPECT_FALSE(Shows(StartPopup, "body/boosters/tooltip/bubble"));
  EXPECT_FALSE(GlobalSaveData::BombBooster.isSelected);
  World->Run(2);
  EXPECT_EQ(timer.size, 25) << timer.text;
  Tap("confirm");
  EXPECT_EQ(SpecialPiecesPlaced(), 2);
  EXPECT_EQ(GlobalSaveData::ColorBlasterBooster.boosterCount, 0);
}

// With only some boosters locked the title invites the player to pick, as the test before this one
// reads. It changes to the opening level when all three are locked, so the loop has to undo each
// unlock that the fixture made.
TEST_F(LevelEntryTest, WhileAllBoostersAreLockedTheirTitleSaysWhenTheyOpen) {
  for (BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster})
    booster->isUnlocked = false;
  Tap("MenuPanel/play");
  EXPECT_EQ(TextOf(StartPopup, "body/boosters title"), "Boosters open at level 11");
}

// The time of the tap on play decides whether a timed booster counts, not the time at which the
// board appears. The hint between the two lasts longer than the booster has left.
TEST_F(LevelEntryTest, ATimedBoosterThatRunsWhenPlayIsTappedIsPlaced) {
  GlobalSaveData::_level = 6;  // a hint comes first
  Tap("MenuPanel/play");
  // After the run of one second below, about half a second is left when play is tapped.
  GlobalSaveData::RocketBooster.unlimitedTime = TimeManager::GetUtcTime() + std::chrono::milliseconds(1500);
  GlobalSaveData::RocketBooster.isUnlocked = true;
  // The popup is already open when the booster is given, so it has to be told to read the new
  // state.
  Signals::Get<UIManagerBoosterCountsChangedSignal>().Dispatch(BoosterType::Rocket);
  World->Run(1);
  ASSERT_TRUE(Shows(StartPopup, "body/boosters/rocket/timed"));
  Do("tap confirm");
  EXPECT_TRUE(IsOpen("HintLoadingWindow"));
  EXPECT_EQ(SpecialPiecesPlaced(), 1);
}

// They can end while the game asks what the player has done on his other devices.
TEST_F(LevelEntryTest, UnlimitedLivesThatRunWhenPlayIsTappedAreEnough) {
  // The signal carries the time at which play was tapped. By the clock the unlimited lives are
  // over at both dispatches, so only that time can make a difference. A tap exactly at the end is
  // too late, and one 500 milliseconds earlier is in time.
  const DateTime end = Time::Utc();
  Signals::Get<RequestSetHealthLastGained>().Dispatch(end);
  PlayerHealthSaveData::SetPlayerHealth(0);
  PlayerHealthSaveData::SetUnlimitedHealth(end);
  Signals::Get<LevelStartPlaySignal>().Dispatch(end);
  EXPECT_TRUE(IsOpen("NoMoreLivesPopup"));
  EXPECT_FALSE(GameStatus::IsInLevel());
  Signals::Get<LevelStartPlaySignal>().Dispatch(end - std::chrono::milliseconds(500));
  EXPECT_TRUE(GameStatus::IsInLevel());
  EXPECT_TRUE(PlayerHealthSaveData::IsGameplayStartedWithUnlimitedHealth());
}

// The popup stays open while the game is away, so it has to notice by itself that the boost is
// over. The short run after the return gives it time to do so.
TEST_F(LevelEntryTest, TheDoubleBoostDisappearsAlsoWhenItEndsInTheBackground) {
  Signals::Get<RequestDoubleRewardsBoost>().Dispatch(
      1, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, false);
  Tap("MenuPanel/play");
  EXPECT_TRUE(Shows(StartPopup, "double"));
  Do("away 60");
  World->Run(1.1);
  EXPECT_FALSE(Shows(StartPopup, "double"));
}

// The saved count is held between 0 and the maximum before it is shown: -1 of 3 reads 0/3, 9 of 3
// reads 3/3, and a maximum of 0 gives 0/0. The popup is closed and opened again for each case so
// that it takes in the new values.
TEST_F(LevelEntryTest, TheWinStreakIsShownWithinItsBounds) {
  RemoteConfigs::WinStreakUnlockLevel = 12;
  UseLevel("VH", "10_R,10_B,10_G");
  Signals::Get<RequestDoubleRewardsBoost>().Dispatch(
      30, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, false);
  // The order matters at the end: the last case leaves the popup open with a streak of 2 out of 3,
  // and the info popup below is checked against it, with step 2 ticked and step 3 not.
  const struct {
    int Saved, Most;
    const char* Text;
  } cases[] = {{-1, 3, "0/3"}, {9, 3, "3/3"}, {7, 8, "7/8"}, {1, 0, "0/0"}, {2, 3, "2/3"}};
  for (const auto& c : cases) {
    if (IsOpen(StartPopup)) Tap("close");
    GlobalSaveData::_boosterWinStreakCount = c.Saved;
    RemoteConfigs::MaxWinStreakCount = c.Most;
    Tap("MenuPanel/play");
    EXPECT_EQ(TextOf(StartPopup, "body/streak/bar/label"), c.Text);
  }
  Look("start-streak", 0);
  Tap("double");
  Look("start-double", 0);
  Tap("streak/info");
  Look("streak-info", 0);
  EXPECT_TRUE(Shows("WinStreak_Info_PopUp_New", "steps/2/check"));
  EXPECT_FALSE(Shows("WinStreak_Info_PopUp_New", "steps/3/check"));
  Tap("WinStreak_Info_PopUp_New/confirm");
  EXPECT_TRUE(IsOpen(StartPopup));
}

TEST_F(LevelEntryTest, TheTutorialsOfTheStartPopupReleaseTheInputAlsoWhenTheyAreCutShort) {
  // Both unlock levels equal the fixture's level, which makes both tutorials due in the same
  // popup.
  RemoteConfigs::WinStreakUnlockLevel = RemoteConfigs::BoosterRocketUnlockLevel = 13;
  int requests = 0;
  Signals::Get<RequestBoosterTutorialSignal>().AddListener(this, [&] { ++requests; });
  Signals::Get<WinStreakTutorialRequested>().AddListener(this, [&] { ++requests; });
  Signals::Get<ShowLevelStartPopup>().Dispatch();
  EXPECT_EQ(GlobalSaveData::_boosterWinStreakCount, 1);
  // Hides the popup before any time has run. The tutorials that were waiting must then neither
  // start later nor keep the input blocked.
  UIFrameHelper::UIFrame->FindScreen(StartPopup)->Hide(false);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  World->Run(2);
  EXPECT_EQ(requests, 0);

  Signals::Get<ShowLevelStartPopup>().Dispatch();
  // Both tutorials have been requested by now, but the input is still held. It comes back within
  // the next second.
  World->Run(0.9);
  EXPECT_EQ(requests, 2);
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  World->Run(1);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
  EXPECT_TRUE(TutorialSaveData::_isBoosterTutorialCompleted);
}

// Follows level 6 through a first start, a retry and a second start from the menu. Only the first
// one shows the hint. While the hint is up the game still counts as being in the menu, and the
// back key must not open the quit popup.
TEST_F(LevelEntryTest, TheHintComesOncePerLevelAndNeverOnARetry) {
  GlobalSaveData::_level = 6;
  Tap("MenuPanel/play");
  Tap("confirm");
  Do("key back");
  Look("hint");
  EXPECT_TRUE(IsOpen("HintLoadingWindow"));
  EXPECT_FALSE(IsOpen("GameQuitPopup"));
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  ASSERT_TRUE(WaitForTurn());
  QuitToFailPanel();
  // The state is read straight after the touch, without the wait of `Tap`. If it is already
  // Gameplay, no hint stood in between. The same check ends the test for the start from the menu.
  Do("tap GameFailPanel/confirm");
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Gameplay);
  ASSERT_TRUE(WaitForTurn());
  QuitToFailPanel();
  Tap("GameFailPanel/close");
  Tap("MenuPanel/play");
  Do("tap confirm");
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Gameplay);
}

TEST_F(LevelEntryTest, EveryHintComesOnceBeforeAnyIsRepeated) {
  TutorialSaveData::IsPropellerTutorialCompleted = true;
  // A set drops repeats, so six titles after six showings mean that no hint came twice. The index
  // is back at 0 by then, ready for the next round.
  std::set<std::string> titles;
  for (int i = 0; i < 6; ++i) {
    Signals::Get<RequestShowHintLoadingWindow>().Dispatch(
        std::make_shared<HintLoadingWindowProperties>(HintLoadingReason::MetaLoadingWait));
    Look(Format("hint-{}", i), 0.4);
    titles.insert(Part("HintLoadingWindow", "title").Get<Engine::Label>()->text);
    Signals::Get<RequestHideHintLoadingWindow>().Dispatch();
  }
  EXPECT_EQ(titles.size(), 6u);
  EXPECT_EQ(HintLoadingSaveData::HintLoadingShowIndex, 0);
}

// The lives popup can be opened on its own or by a tap on play. In the first case a refill must
// leave the player in the menu; in the second it goes on into the level, even after a detour
// through the store.
TEST_F(LevelEntryTest, ARefillStartsTheLevelOnlyWhenThePlayerWantedToPlay) {
  Do("debug lives 0");
  SetGold(900);
  Signals::Get<RequestShowNoMoreLivesPopup>().Dispatch();
  Look("no-lives", 1.1);
  Tap("refill");
  EXPECT_EQ(std::pair(Gold(), Lives()), std::pair(0, 5));
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  // Only the refill was tapped, but the closing of the popup counts as a click too and is recorded
  // first.
  EXPECT_THAT(TakeClicks(), ElementsAre("no_more_lives/exit_button", "no_more_lives/refill"));

  Do("debug lives 0");
  PlayerHealthSaveData::SetIsGameplayStartedWithUnlimitedHealth(true);  // left from an earlier level
  Tap("MenuPanel/play");
  Tap("confirm");
  Tap("refill");
  EXPECT_EQ(Store->callerScreen, "no_more_lives_refill");
  BuyGoldInStore(1000);
  ASSERT_TRUE(WaitForTurn());
  // The refill costs 900, so 1000 bought gold leaves 100. The quit that follows has to cost a
  // life, which shows that starting the level replaced the old mark of unlimited lives.
  EXPECT_EQ(std::pair(Gold(), Lives()), std::pair(100, 5));
  QuitToFailPanel();
  EXPECT_EQ(Lives(), 4);
}

// A life or unlimited lives can arrive while the store is open for a refill. The refill that is
// tried again on the way back must then keep the 1000 gold.
TEST_F(LevelEntryTest, ARefillIsNotPaidOnceTheLevelCanStart) {
  // The round with one life has to come first. Unlimited lives would still be running in a later
  // round, and the lives popup would not open.
  for (const bool isUnlimited : {false, true}) {
    SCOPED_TRACE(isUnlimited ? "unlimited lives" : "one life");
    Do("debug lives 0");
    SetGold(0);
    if (!IsOpen(StartPopup)) Tap("MenuPanel/play");
    Tap("confirm");
    Tap("refill");
    const DiffInfo reason{DiffReason::store_iap, DiffReasonAction::buy};
    if (isUnlimited)
      Signals::Get<RequestUnlimitedHealthBoost>().Dispatch(60, reason, false);
    else
      Signals::Get<RequestIncreasePlayerHealth>().Dispatch(1, reason, false);
    World->Run(0.7);
    BuyGoldInStore(1000);
    EXPECT_EQ(Gold(), 1000);
    EXPECT_EQ(IsOpen("NoMoreLivesPopup"), !isUnlimited);
    if (!isUnlimited) Tap("NoMoreLivesPopup/close");
  }
  Tap("confirm");
  EXPECT_TRUE(GameStatus::IsInLevel());
}

// The first absence brings one life and the popup stays open, because the lives are not full yet.
// The second fills them and closes it. The unchanged gold shows that nothing was paid for this.
TEST_F(LevelEntryTest, TheLivesPopupClosesWhenWaitingHasFilledTheLives) {
  Do("debug lives 0");
  Tap("MenuPanel/play");
  Tap("confirm");
  Do("away 1900");
  World->Run(1.1);
  EXPECT_EQ(TextOf("NoMoreLivesPopup", "heart/amount"), "1");
  Do("away 9000");
  World->Run(1.1);
  EXPECT_FALSE(IsOpen("NoMoreLivesPopup"));
  EXPECT_EQ(Gold(), 10'000);
}

// Leaves a connect level in each way: by skipping its popup, from the options, by running out of
// moves and by confirming a quit. None of them costs a life or the streak, and none asks about a
// loss.
TEST_F(LevelEntryTest, AConnectLevelHasItsOwnPopupAndIsLeftWithoutAQuestion) {
  ShowsScreen("LevelStartPopup_ConnectItemsMode");
  UseLevel("CI");
  Tap("MenuPanel/play");
  Look("start-connect", 0);
  EXPECT_EQ(TextOf("LevelStartPopup_ConnectItemsMode", "reward/label"), "+50");
  int skips = 0;
  // Counts the skip on the start popup and the quit from the options, which sends the same signal.
  // Both have happened when the count is compared with 2.
  Signals::Get<ConnectItemGameModeSkipClicked>().AddListener(this, [&] { ++skips; });
  Tap("LevelStartPopup_ConnectItemsMode/skip");
  EXPECT_FALSE(IsOpen("LevelStartPopup_ConnectItemsMode"));

  Tap("MenuPanel/play");
  Tap("LevelStartPopup_ConnectItemsMode/play");
  ASSERT_TRUE(WaitForTurn());
  Do("key back");
  ASSERT_TRUE(WaitFor("QuitConfirmPopup"));
  EXPECT_TRUE(Shows("QuitConfirmPopup", "main/unlimited")) << "the level costs no life";
  EXPECT_TRUE(GlobalSaveData::_isGameplayFinished) << "nor does closing the game";
  Tap("QuitConfirmPopup/close");
  Tap("SuperPowerPanel/connectSettings");
  Tap("quit");
  EXPECT_EQ(skips, 2);
  ASSERT_TRUE(WaitFor("MenuPanel"));

  Tap("MenuPanel/play");
  Tap("LevelStartPopup_ConnectItemsMode/play");
  RunOutOfMoves();
  // Set before the panel is closed, so that a streak is there to lose. It must still be 2 after
  // this exit and after the confirmed quit at the end of the test.
  GlobalSaveData::_boosterWinStreakCount = 2;
  Tap("OutOfMovePanel/close");
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(Lives(), 5);

  Tap("MenuPanel/play");
  Tap("LevelStartPopup_ConnectItemsMode/play");
  ASSERT_TRUE(WaitForTurn());
  Do("key back");
  ASSERT_TRUE(WaitFor("QuitConfirmPopup"));
  Tap("QuitConfirmPopup/confirm");
  EXPECT_FALSE(IsOpen("QuitConfirmPopup")) << "no streak is lost";
  EXPECT_EQ(GlobalSaveData::_boosterWinStreakCount, 2);
}

TEST_F(LevelEntryTest, AfterTheLastLevelTheLeagueNeedsAConnection) {
  ShowsScreen("InternetNeededPopup");
  // One past the last level, where the start popup gives way to the league.
  GlobalSaveData::_level = LevelManager::Instance()->GetLevelCount() + 1;
  EndlessLeagueManager::FetchLeaderboardData(5);
  World->Run(6);
  Signals::Get<ShowLevelStartPopup>().Dispatch();
  ASSERT_TRUE(WaitFor("InternetNeededPopup"));
  Look("internet", 0);
  EXPECT_FALSE(IsOpen("LoadingPopup"));
  EXPECT_FALSE(IsOpen(StartPopup));
  // Empties the list of recorded calls, so that the check below sees only what the tap on confirm
  // has caused.
  Engine::Calls::Current().Take();
  Tap("InternetNeededPopup/confirm");
  EXPECT_THAT(Engine::Calls::Current().Take(), Contains(testing::HasSubstr("endless-league-connection-check")));
}

}  // namespace
