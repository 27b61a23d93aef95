/*
 * Closes the window at many moments of the game and checks whether it quits at once or asks first,
 * and how many lives are left after a restart. Start gives each case a new player and a freshly
 * started game, since a game that has quit cannot serve the next case. The tests then bring the
 * game to a moment, call Close, and answer the question by its buttons. The number of lives is
 * read after Kill, which saves nothing, so it shows what had been stored by the time the game
 * quit.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/play/BoardManager.h"
#include "engine/device/Alert.h"
#include "engine/device/Application.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/objects/Scenes.h"
#include "engine/storage/Files.h"
#include "foundation/managers/GameStatus.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/save/SaveManager.h"
#include "ui/LevelFlowFixture.h"

using Engine::Alert;
using Engine::Application;

namespace {

// The close button of the window at all moments of the game, and what it costs.
class CloseButtonTest : public LevelFlowFixture {
 protected:
  // Left empty because the tests start several games each and call the fixture's own version
  // through Start, or load a scene themselves.
  void SetUp() override {}
  // A new player, to whom no popup opens by itself.
  void Start(const char* difficulty = "N") {
    // The old game has to end before its files are deleted, and the new one must start after that,
    // or it would read the old player's data.
    Kill();
    std::filesystem::remove_all(Engine::DataRoot());
    ASSERT_NO_FATAL_FAILURE(LevelFlowFixture::SetUp());
    World->Get<Engine::DeviceOverlay>();
    UseLevel(difficulty);
    SuperPowerSaveData::CheckForSuperPowerTypeUnlocking();
    TutorialSaveData::MarkPassedSuperPowerTutorials();
  }
  static bool IsAsked() { return Alert::Current().Shown(); }
  static bool HasQuit() { return Application::Current().HasQuit(); }
  void Close() {
    Application::Current().Close();
    // Long enough for the click to be handled, yet so short that two calls in a row count as a
    // double click.
    World->Run(0.05);
  }
  int LivesAfterRestart() {
    Kill();
    EXPECT_TRUE(Begin());
    World->Run(0.5);
    return Lives();
  }
};

TEST_F(CloseButtonTest, OneClickClosesTheGameOrAsksAndNeverCostsALifeUnasked) {
  const auto enter = [this] { ASSERT_TRUE(TapIntoLevel()); };
  const auto win = [this, enter] {
    enter();
    Do("debug win");
    ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  };
  // Reach brings a fresh game to the moment, and Asks tells whether closing must ask there.
  const struct {
    const char* Name;
    std::function<void()> Reach;
    bool Asks;
  } moments[] = {
      {"home page", [] {}, false},
      {"popup", [this] { Tap("MenuPanel/play"); }, false},
      {"store", [this] { Tap("tab0"); }, false},
      {"level", enter, true},
      {"level that is opening",
       [this] {
         Tap("MenuPanel/play");
         // There is no wait for the player's turn, so the window is closed while the level still
         // opens.
         Do("tap confirm");
       },
       true},
      {"hammer",
       [this, enter] {
         enter();
         Tap("SuperPowerPanel/tile");
         // Makes sure that the moment has really been reached, and the case does not pass in an
         // ordinary turn.
         ASSERT_EQ(BoardManager::Instance()->BoardState, BoardState::SuperPowerSelected);
       },
       true},
      {"falling pieces",
       [this, enter] {
         enter();
         AutoPlayer(*World).Draw(AutoPlayer::FindLongestLink());
         ASSERT_EQ(BoardManager::Instance()->BoardState, BoardState::Shifting);
       },
       true},
      {"options",
       [this, enter] {
         enter();
         Tap("settings");
       },
       true},
      {"question of the back key",
       [this, enter] {
         enter();
         Do("key back");
       },
       true},
      {"out of moves",
       [this, enter] {
         enter();
         RunOutOfMoves();
       },
       true},
      {"lost level",
       [this, enter] {
         enter();
         RunOutOfMoves();
         Tap("OutOfMovePanel/close");
         ASSERT_TRUE(WaitFor("GameFailPanel"));
       },
       false},
      {"level that is being won",
       [this, enter] {
         enter();
         // Without a wait for the panel, the win is still under way. It counts already, so there
         // is nothing to ask.
         Do("debug win");
       },
       false},
      {"well done", win, false},
      {"rewards",
       [this, win] {
         win();
         Do("tap continue");
         World->Run(0.5);
       },
       false},
  };
  for (const auto& [name, reach, asks] : moments) {
    SCOPED_TRACE(name);
    ASSERT_NO_FATAL_FAILURE(Start());
    PlayerHealthSaveData::SetPlayerHealth(5);
    // A failed assertion in a lambda leaves just that lambda; this check ends the test as well.
    ASSERT_NO_FATAL_FAILURE(reach());
    // Read after Reach, because a lost level may have cost a life by itself. Just the price of
    // closing is measured.
    const int lives = Lives();
    const BoardState before = BoardManager::Instance()->BoardState;
    Close();
    // Exactly one of the two must happen: the game quits or the question appears.
    ASSERT_EQ(std::pair(HasQuit(), IsAsked()), std::pair(!asks, asks));
    if (asks) {
      Close();
      EXPECT_FALSE(HasQuit()) << "the second click of a double click";
      EXPECT_EQ(Alert::Current().Shown()->text, "The level would count as lost, and you'd lose a life.");
      Tap("choice1");
      EXPECT_FALSE(IsAsked());
      // Staying must give the turn back, but only where the player had it before.
      if (before == BoardState::UserControl) EXPECT_TRUE(WaitForTurn());
      Close();
      Tap("choice2");
      ASSERT_TRUE(HasQuit());
    }
    // The bool counts as a number: where the game asked and the player left, one life is gone, so
    // 5 become 4.
    EXPECT_EQ(LivesAfterRestart(), lives - asks);
  }
}

TEST_F(CloseButtonTest, TheQuestionTellsWhatIsLostAndASecondClickInsists) {
  ASSERT_NO_FATAL_FAILURE(Start("B"));
  ASSERT_TRUE(TapIntoLevel());
  Close();
  ASSERT_TRUE(IsAsked());
  EXPECT_EQ(Alert::Current().Shown()->text, "You won't lose a life, but the level starts over.");
  // After this pause the next click is no longer part of a double click and counts as an answer.
  World->Run(1);
  Close();
  ASSERT_TRUE(HasQuit());
  EXPECT_EQ(LivesAfterRestart(), 5);

  ASSERT_NO_FATAL_FAILURE(Start());
  ASSERT_TRUE(TapIntoLevel());
  // The question must come before a message that is already open, and that message must return
  // once the question is dismissed.
  Alert::Current().Show({"Another message", "Text", {{"OK", {}}}});
  Close();
  EXPECT_EQ(Alert::Current().Shown()->title, "Leave the game?");
  Do("key back");
  EXPECT_EQ(Alert::Current().Shown()->title, "Another message") << "which had to wait";
  Tap("choice1");
  bool isRaised = false;
  // Tells whether the game signals that it asks, which matters while the window is minimised and
  // the question can't be seen.
  Application::Current().Asking.Add(this, [&isRaised] { isRaised = true; });
  Application::Current().Pause(true);  // minimised
  Close();
  EXPECT_TRUE(IsAsked() && isRaised);
  Application::Current().Pause(false);
  // The level is won while the question is still open, so its text has to follow.
  Do("debug win");
  World->Run(0.5);
  EXPECT_EQ(Alert::Current().Shown()->text, "The town will wait for you.") << "the level has been counted meanwhile";
}

TEST_F(CloseButtonTest, AnUnfinishedTutorialIsNoReasonToLoseALifeUnasked) {
  Kill();
  // Cleared after the constructor has set it and before the scene loads. Begin would not do here,
  // since it waits for the menu, and this test waits for a tutorial.
  TutorialManager::AreTutorialsDisabled = false;
  Engine::Scenes::Load(Engine::Scenes::Loading);
  World->Run(0.1);
  ASSERT_TRUE(World->RunUntil([] { return IsOpen("ForcedMechanicsTutorialPopup"); }, 20));
  Close();
  EXPECT_TRUE(IsAsked());

  Kill();
  Engine::Scenes::Load(Engine::Scenes::Loading);
  // Short enough that the game is still loading, with no level to lose.
  World->Run(0.5);
  Close();
  EXPECT_TRUE(HasQuit()) << "while the game loads";
}

}  // namespace
