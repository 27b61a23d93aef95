/*
 * Plays the ways out of a running level and checks what each costs: buying or watching for more
 * moves, giving up, quitting and the options. `SetUp` has already entered the level, so a test
 * begins on the player's turn, sets what is at stake and then taps through the panels. The checks
 * compare gold, lives and moves with the recorded clicks and the state of the board. That state
 * has to return to the player when a popup is declined and stay paused while one is open.
 */
#include <set>
#include <string>

#include "board/effects/camera/BoardCameraSettings.h"
#include "board/play/BoardManager.h"
#include "engine/canvas/Image.h"
#include "engine/device/Ads.h"
#include "engine/text/Label.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/EventTypes.h"
#include "events/progressive/PlayerEventProgression.h"
#include "events/races/BadgeRaceEventManager.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameState.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/managers/GameStatus.h"
#include "player/GlobalSaveData.h"
#include "ui/LevelFlowFixture.h"
#include "ui/level/lose/ALoseContent.h"
#include "ui/level/out_of_moves/ContinueOffer.h"
#include "ui/widgets/controls/GenericButton.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

// The ways out of a running level, and back into it, by touches.
class LevelExitTest : public LevelFlowFixture {
 protected:
  // A failed ASSERT in the base `SetUp` returns only from there, so it is checked here before the
  // level is entered. The record is cleared last, which leaves the tests only the clicks made
  // inside the level.
  void SetUp() override {
    ASSERT_NO_FATAL_FAILURE(LevelFlowFixture::SetUp());
    ASSERT_TRUE(TapIntoLevel());
    Analytics->Clear();
  }
  // The count is static and would otherwise be carried into the next test as a streak at stake.
  void TearDown() override {
    BadgeRaceEventManager::WinStreakCount = 0;
    LevelFlowFixture::TearDown();
  }
  // Sets up a running event in which 12 are collected and 2 have been given, so 10 are still to be
  // lost. The warning about quitting shows that difference.
  static void CollectForProgressiveEvent() {
    EventItem& event = PlayerEventProgression::CurrentEvent.emplace();
    event.eventName["en"] = "Heart Hunt";
    event.missionType = EventMissionType::CreateRocket;
    PlayerEventProgression::CurrentMission.emplace();
    PlayerEventProgression::VirtualProgress = 12;
    PlayerEventProgression::GivenProgress = 2;
  }
  static BoardState State() { return BoardManager::Instance()->BoardState; }
  static std::string Price() { return TextOf("OutOfMovePanel", "buy/continue/face/price"); }
};

// Each continue bought adds 1000 to the price of the next: 900, 1900, 2900, then 3900. A won level
// keeps the price, and a lost one brings it back to 900.
TEST_F(LevelExitTest, ContinuesGetDearerUntilALevelIsLost) {
  int gold = Gold();
  for (const int price : {900, 1900, 2900}) {
    RunOutOfMoves();
    Look(Format("continue-{}", price), 0);
    // A touch at this point must leave the panel open, since the next tap needs its button.
    Tap("60 1000");
    Tap("OutOfMovePanel/continue");
    ASSERT_TRUE(WaitForTurn());
    EXPECT_EQ(Moves(), 5);
    // Takes the price off the running total as it compares: 10,000 falls to 9,100, 7,200 and
    // 4,300.
    EXPECT_EQ(Gold(), gold -= price);
  }
  EXPECT_THAT(Analytics->Named("diff"),
              Contains(HasMembers(R"({"item_id": "gold", "item_amount": -900, "reason": "out_of_move"})")));
  EXPECT_THAT(Analytics->Named("diff"), Contains(HasMembers(R"({"item_amount": 5, "reason": "level_end"})")));
  EXPECT_EQ(Lives(), 5);

  Do("debug win");
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  Tap("continue");
  Do("debug start");
  RunOutOfMoves();
  EXPECT_EQ(Price(), "3900") << "the price survives a won level";
  Tap("OutOfMovePanel/close");
  ASSERT_TRUE(WaitFor("GameFailPanel"));
  EXPECT_EQ(Lives(), 4);
  Tap("GameFailPanel/confirm");
  RunOutOfMoves();
  EXPECT_EQ(Price(), "900");
}

TEST_F(LevelExitTest, WhoeverFailsAPuzzleReadsThatItIsFree) {
  // Turns off the fixture's test level, so that the level named in the next line can be played.
  LevelManager::Instance()->isDebugMode = false;
  Do("debug start CI6");
  RunOutOfMoves();
  EXPECT_EQ(TextOf("OutOfMovePanel", "offer/info"), "The puzzle pays 50 gold.\nGo home to start over for free.");
}

// 500 gold and 100 from the store are still short of 900, so the panel stays open and shows 600.
// With 5000 more the continue is bought as the store closes, which leaves 4700.
TEST_F(LevelExitTest, ShortOfGoldTheContinueIsRetriedAfterTheStore) {
  SetGold(500);
  RunOutOfMoves();
  Tap("OutOfMovePanel/continue");
  EXPECT_EQ(Store->callerScreen, "out_of_move_continue");
  BuyGoldInStore(100);
  EXPECT_EQ(State(), BoardState::OutOfMove);
  EXPECT_EQ(Part("OutOfMovePanel", "gold/label").Get<Engine::Label>()->text, "600");
  Tap("OutOfMovePanel/continue");
  // Copied before the store closes, because `BuyGoldInStore` lets go of the stored request.
  // Calling it again later stands for a callback that arrives twice.
  const Action<> retry = Store->reasonAction;
  BuyGoldInStore(5000);
  ASSERT_TRUE(WaitForTurn());
  retry();
  EXPECT_EQ(std::pair(Gold(), Moves()), std::pair(4700, 5)) << "a late second retry buys nothing";
}

// The back key must not close the panel while the free continue is forced. The free one does not
// raise the price either: the next offer asks for the first price of 900.
TEST_F(LevelExitTest, TheFirstContinueCanBeFreeAndForced) {
  RemoteConfigs::FreeFirstPlayOnActive = RemoteConfigs::FreeFirstPlayOnForceTutorial = true;
  SetGold(0);
  RunOutOfMoves();
  Do("key back");
  Look("continue-free");
  Tap("OutOfMovePanel/continue");
  ASSERT_TRUE(WaitForTurn());
  EXPECT_EQ(std::pair(Gold(), Moves()), std::pair(0, 5));
  RunOutOfMoves();
  EXPECT_TRUE(Shows("OutOfMovePanel", "buy/continue/face"));
  EXPECT_EQ(Price(), "900");
}

// An ad gives 3 moves where gold gives 5. The cancelled ad does not count towards the limit, since
// two more can be watched after it with a limit of 2. After a long absence an ad is offered again.
TEST_F(LevelExitTest, AnAdPaysForOneContinueALevelWithinItsLimit) {
  RemoteConfigs::RewardedMoveADLimit = 2;
  RemoteConfigs::RewardedMoveADInterval = 60;
  RunOutOfMoves();
  Look("continue-ad", 0);
  Tap("watch");
  EXPECT_EQ(State(), BoardState::OutOfMove) << "the ad was cancelled";
  Engine::Ads::Current().watchesToTheEnd = true;
  for (int level = 0; level < 2; ++level) {
    Tap("watch");
    ASSERT_TRUE(WaitForTurn());
    EXPECT_EQ(Moves(), 3);
    // Running out a second time in the same level must not offer an ad again. The loop then loses
    // this level and runs out of moves in the next, so each round starts with the panel open.
    RunOutOfMoves();
    EXPECT_FALSE(Shows("OutOfMovePanel", "ad"));
    Tap("OutOfMovePanel/close");
    ASSERT_TRUE(WaitFor("GameFailPanel"));
    Tap("GameFailPanel/confirm");
    RunOutOfMoves();
  }
  EXPECT_FALSE(Shows("OutOfMovePanel", "ad")) << "the limit is used up";
  Do("away 3600");
  EXPECT_TRUE(ContinueOffer::HasAdLeft());
  EXPECT_EQ(Gold(), 10'000);
}

// The seven streak, the win streak and the event are all at stake, but only the first two are
// shown. The first two taps on close each show a loss and the third gives up. The life is kept
// until then.
TEST_F(LevelExitTest, GivingUpShowsAtMostTwoLosses) {
  SevenStreakEventManager::Instance()->JoinEvent();
  GlobalSaveData::_boosterWinStreakCount = 5;
  CollectForProgressiveEvent();
  RunOutOfMoves();
  TakeClicks();
  Tap("OutOfMovePanel/close");
  Look("lose-seven", 0);
  EXPECT_EQ(TextOf("OutOfMovePanel", "lose/seven streak/icon/progress/label"), "1/7");
  Tap("OutOfMovePanel/close");
  Look("lose-streak");
  EXPECT_FALSE(Shows("OutOfMovePanel", "lose/seven streak"));
  EXPECT_TRUE(Shows("OutOfMovePanel", "lose/win streak/3"));
  EXPECT_EQ(Lives(), 5);
  Tap("OutOfMovePanel/close");
  ASSERT_TRUE(WaitFor("GameFailPanel"));
  EXPECT_EQ(Lives(), 4);
  EXPECT_THAT(TakeClicks(), ElementsAre("out_of_move/confirmation_yes_lose_seven_streak",
                                        "out_of_move/confirmation_yes_lose_win_streak",
                                        "out_of_move/confirmation_yes_lose_win_streak"));
}

// With a higher limit the quit popup goes on through what is at stake, here the badge race and
// then the event, and passes over the streaks that the player does not have. Tapping outside
// declines and gives the board back.
TEST_F(LevelExitTest, QuittingSkipsWhatIsNotAtStakeAndCanBeDeclined) {
  RemoteConfigs::MaximumPlayOnInsistCount = 9;
  EventSystemSaveData::SetHasJoined(KnotwellEventType::BadgeRaceEvent, true);
  BadgeRaceEventManager::WinStreakCount = 2;
  CollectForProgressiveEvent();
  Tap("settings");
  Tap("quit");
  Look("quit", 0);
  Tap("QuitConfirmPopup/confirm");
  Look("lose-badge");
  EXPECT_EQ(State(), BoardState::Options);
  Tap("20 20");
  EXPECT_EQ(State(), BoardState::UserControl);
  EXPECT_THAT(TakeClicks(), testing::IsSupersetOf({"quit_level_confirmation/confirmation_yes_lose_badge_race",
                                                   "quit_level_confirmation/exit_button",
                                                   "quit_level_confirmation/exit_button_background"}));

  // Opens the popup a second time. It has to begin at its main page, not at the loss where it was
  // left. From there two confirms lead to the event and a third quits the level.
  Do("key back");
  ASSERT_TRUE(WaitFor("QuitConfirmPopup"));
  EXPECT_TRUE(Shows("QuitConfirmPopup", "main"));
  Tap("QuitConfirmPopup/confirm");
  Tap("QuitConfirmPopup/confirm");
  Look("lose-progress");
  EXPECT_EQ(TextOf("QuitConfirmPopup", "lose/alert"), "You'll lose what you collected for Heart Hunt!");
  EXPECT_EQ(TextOf("QuitConfirmPopup", "lose/progress/item/amount"), "10");
  Tap("QuitConfirmPopup/confirm");
  ASSERT_TRUE(WaitFor("GameFailPanel"));
  Tap("GameFailPanel/close");
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(std::pair(Gold(), Lives()), std::pair(10'000, 4));
}

// The warning depends on two marks that are set when a level starts. They are written directly
// here, so one running level can serve all three cases. Each round has to end with the board back
// in the player's hands, because the next one opens the popup by the back key.
TEST_F(LevelExitTest, QuittingWarnsAboutTheBoostsThatTheLevelStartedWith) {
  const std::tuple<bool, bool, std::string> cases[] = {
      {true, false, "triple_plane"}, {true, true, "triple_plane_and_double_blaster"}, {false, true, "double_blaster"}};
  std::set<std::string> warnings;
  for (const auto& [planes, blasters, name] : cases) {
    TriplePlaneEventManager::Instance()->HasLevelStartedWithActiveEvent = planes;
    DoubleColorBlasterEventManager::Instance()->HasLevelStartedWithActiveEvent = blasters;
    Do("key back");
    ASSERT_TRUE(WaitFor("QuitConfirmPopup"));
    Tap("QuitConfirmPopup/confirm");
    Look("lose-" + name);
    EXPECT_THAT(TakeClicks(), Contains("quit_level_confirmation/confirmation_yes_lose_" + name));
    const auto icons = Part("QuitConfirmPopup", "popup/content/lose/boosts").GetAllInChildren<Engine::Image>();
    // One icon for each boost at stake. When both are, the blaster comes first.
    ASSERT_EQ(icons.size(), planes && blasters ? 2u : 1u) << name;
    EXPECT_THAT(icons.front()->sprite.Name(), testing::HasSubstr(blasters ? "blaster" : "propeller"));
    warnings.insert(TextOf("QuitConfirmPopup", "lose/alert"));
    Tap("QuitConfirmPopup/close");
    ASSERT_EQ(State(), BoardState::UserControl);
  }
  // Three different texts, so the case with both boosts has a sentence of its own.
  EXPECT_EQ(warnings.size(), 3u);
}

// The season pass cannot be at stake without the backend, so its content is shown directly.
TEST_F(LevelExitTest, TheSeasonPassBarIsNeverFull) {
  Do("key back");
  ASSERT_TRUE(WaitFor("QuitConfirmPopup"));
  // The main page is hidden first, because the content is shown without the popup's own change of
  // page.
  Part("QuitConfirmPopup", "popup/content/main").SetActive(false);
  Part("QuitConfirmPopup", "popup/content/lose/season pass").Get<ALoseContent>()->PrepareAndShow();
  Look("lose-pass");
  EXPECT_EQ(TextOf("QuitConfirmPopup", "lose/season pass/bar/label"), "9/10");
  // The bar is filled to 0.81, less than the 0.9 that the label would give.
  EXPECT_FLOAT_EQ(
      Part("QuitConfirmPopup", "popup/content/lose/season pass/bar/fill").Get<Engine::Image>()->FillAmount(), 0.81f);
}

TEST_F(LevelExitTest, TheOptionsPauseTheBoardUntilTheyHaveFoldedIn) {
  Tap("settings");
  EXPECT_EQ(State(), BoardState::Options);
  TakeClicks();
  // The sound is switched twice and ends up on, while music and vibration are switched once and
  // end up off.
  for (const char* button : {"music", "sound", "vibration", "sound"}) Do(Format("tap BoardOptionsPopup/{}", button));
  Look("options", 0);
  EXPECT_FALSE(GlobalSaveData::_isMusicEnabled || GlobalSaveData::_isVibrationEnabled);
  EXPECT_TRUE(GlobalSaveData::_isSoundEnabled);
  // `Do` does not wait, so the first check falls within the fold and the board is still paused.
  // 0.3 seconds later the fold is over.
  Do("tap 300 900");
  EXPECT_EQ(State(), BoardState::Options);
  World->Run(0.3);
  EXPECT_EQ(State(), BoardState::UserControl);
  EXPECT_THAT(TakeClicks(),
              ElementsAre("board_settings/music_off", "board_settings/sound_off", "board_settings/haptic_off",
                          "board_settings/sound_on", "board_settings/exit_button_background"));

  Tap("settings");
  Do("tap 300 900");
  // Clicks the button directly, so that it does not matter where the folding group stands at that
  // moment.
  Part("BoardOptionsPopup", "group/quit").Get<GenericButton>()->Click();
  World->Run(1);
  EXPECT_EQ(State(), BoardState::Options) << "quit during the fold keeps the board paused";
}

}  // namespace
