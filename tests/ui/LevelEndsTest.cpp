// Wins and loses levels in the whole game by touches alone. With KNOTWELL_LOOK=FOLDER every step writes a picture.
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/input/Seen.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "store/offers/OfferBannersRemoteSettings.h"
#include "support/PictureTest.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/end/GameFailPanelController.h"
#include "ui/level/end/GameSuccessPanel.h"
#include "ui/level/hud/BoardGameplayWindow.h"

namespace {

// One shape of window with the level to play in it. Each test below runs once for every case, so a
// case needs both missions that can be won and missions that cannot.
struct Case {
  const char* Name;
  // The win test switches to WindowLater after its first move, so the layout has to adapt in the
  // middle of a level.
  Vec2Int Window, WindowLater;
  const char *Difficulty, *Missions, *MissionsOutOfReach;
  int LostStreak;
  bool LeavesByButton;  // else by a touch beside the panel
};
// The printed name becomes part of the test's name, so it must be unique and consist of letters,
// digits and underscores only.
void PrintTo(const Case& c, std::ostream* out) { *out << c.Name; }

// Plays levels in the running game. A test calls Start with its missions and moves, plays with
// Move or the player's Play, and then follows the panels by waiting for each one before touching
// it.
class LevelEndsTest : public WholeGameTest, public testing::WithParamInterface<Case> {
 protected:
  void SetUp() override {
    Resize(GetParam().Window);
    Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
    ASSERT_TRUE(Begin());
    GlobalSaveData::_level = 18;
    // The loss test starts with 3 moves, so the warning is due right after the first.
    RemoteConfigs::LastMovesWarningCount = 2;
  }

  static void Resize(Vec2Int pixels) {
    PictureTest::Window().SetSize(pixels);
    PictureTest::Window().Measure();
  }
  void Look(const std::string& name, double after) {
    // The time passes whether or not a picture is written. The tests depend on it to let
    // animations proceed, so a call to Look cannot be dropped as mere output.
    World->Run(after);
    if (const char* folder = std::getenv("KNOTWELL_LOOK"))
      Engine::Drawing::Current().Shoot().Write(Format("{}/{}-{}.png", folder, GetParam().Name, name));
  }

  // A failed ASSERT leaves only this helper, which is why the callers wrap it in
  // ASSERT_NO_FATAL_FAILURE. Missions are a comma-separated list such as "12_R,9_B".
  void Start(const std::string& missions, int moves) {
    LevelManager& levels = *LevelManager::Instance();
    levels.isDebugMode = true;
    levels.testLevel = Format(R"({"i": "T1", "d": "{}", "s": "8,11", "mo": {}, "mi": "{}", "me": "88/X",
                                  "dW": "G:10,B:10,R:10,Y:10", "cR": "1,1,1,1,1,1,1,1"})",
                              GetParam().Difficulty, moves, missions);
    ASSERT_TRUE(TapIntoLevel());
  }
  void Move() {
    Player.Draw(AutoPlayer::FindLongestLink());
    // Gives the board time to begin shifting; otherwise the wait below could be over before it had
    // started. Running into the limit of 60 is not reported here, so the callers' loops check for
    // UserControl before each move.
    World->Run(0.7);
    World->RunUntil([] { return BoardManager::Instance()->BoardState != BoardState::Shifting; }, 60);
  }

  template <class T>
  static T& Screen(const std::string& screenId) {
    // The screen found is dereferenced at once, so it has to exist before this is called.
    return *UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().Get<T>();
  }
  static BoardGameplayWindow& Top() { return Screen<BoardGameplayWindow>("BoardGameplayWindow_Meta"); }
  // Throws if nothing of the part can be seen, so reading a position also proves that the part is
  // visible.
  static Engine::Rect Seen(const Component& part) { return Engine::SeenRect(part.GetObject()).value(); }

  AutoPlayer Player{*World};
};

TEST_P(LevelEndsTest, AWinCreditsTheGoldThatItShows) {
  const int gold = GlobalSaveData::PlayerGold();
  ASSERT_NO_FATAL_FAILURE(Start(GetParam().Missions, 24));
  Look("level", 0.6);
  // Sweeps from left to right: each mission must begin where the previous part ended or later,
  // starting from the move count, and the last must end before the background piece on the right.
  float taken = Seen(*Top().movePanel->remainingMoveCountText).Max().x;
  for (const Ref<MissionItem>& item : MissionPanel::MissionItems) {
    EXPECT_GE(Seen(*item).x, taken) << "missions stand in one row";
    taken = Seen(*item).Max().x;
  }
  EXPECT_LE(taken, Seen(*Top().topPanelPortraitBgMirroredSlicedImage).x);

  Move();
  Resize(GetParam().WindowLater);
  Look("resized", 0.1);
  // The static position must follow the text to its new place after the resize instead of keeping
  // the one from the old layout.
  EXPECT_EQ(MovePanel::GetMoveCountPos(), Top().movePanel->remainingMoveCountText->GetTransform().Position());
  while (LevelManager::Instance()->HasOpenMission()) {
    ASSERT_EQ(BoardManager::Instance()->BoardState, BoardState::UserControl);
    Move();
  }

  ASSERT_TRUE(WaitFor("MissionCompletedPanel"));
  for (const Ref<MissionItem>& item : MissionPanel::MissionItems) EXPECT_TRUE(item->reachedTargetImageGo->IsActive());
  Look("completed-1", 0.45);
  Look("completed-2", 0.95);
  Look("completed-3", 0.5);
  ASSERT_TRUE(World->RunUntil([] { return Top().rewardPanel->IsEnabled(); }, 10));
  Look("conversion-1", 2);
  Look("conversion-2", 2.6);
  ASSERT_TRUE(WaitFor("GameSuccessPanel"));
  Look("success-1", 0);
  Look("success-2", 0.6);
  Look("success-3", 1.5);
  // Copied now because the panel is about to be left. The same amount must appear on the reward
  // panel, here, and as the real growth of the player's gold.
  const std::string earned = Screen<GameSuccessPanel>("GameSuccessPanel").goldAmountWithMeta->text;
  EXPECT_EQ(Top().rewardPanel->rewardCount->text, earned);

  Do(GetParam().LeavesByButton ? "tap continue" : "tap 60 60");
  Look("home", 0.08);
  World->Run(5);  // After the first level, input is blocked until the star and the coins have landed.
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(Engine::ToText(GlobalSaveData::PlayerGold() - gold), earned);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
}

TEST_P(LevelEndsTest, TheSkipTouchDoesNotCloseTheSuccessPanel) {
  RemoteConfigs::TapToSkipOffLevel = -1;
  ASSERT_NO_FATAL_FAILURE(Start("3_R", 24));
  while (LevelManager::Instance()->HasOpenMission()) {
    ASSERT_EQ(BoardManager::Instance()->BoardState, BoardState::UserControl);
    Move();
  }
  ASSERT_TRUE(WaitFor("TapToSkipPanel"));
  Look("skip", 0.3);
  // The finger stays at x 60, beside the panel, where a plain touch would close it. Its release
  // must not count as such a touch.
  Do("drag 60 600 60 1800");  // released after the panel has opened
  World->Run(1);
  EXPECT_TRUE(IsOpen("GameSuccessPanel"));
  EXPECT_FALSE(Top().boardGamePlayCanvas->OverridesSorting());
}

TEST_P(LevelEndsTest, ALostLevelCanBeRetriedOrLeft) {
  ASSERT_NO_FATAL_FAILURE(Start(GetParam().MissionsOutOfReach, 3));
  GlobalSaveData::_boosterWinStreakCount = GetParam().LostStreak;
  OfferBannersRemoteSettings::FailRetryOffersActive = false;  // an offer would replace a short streak's loss
  Move();
  EXPECT_TRUE(Top().last5MovesFlagTransform->IsActive());
  EXPECT_EQ(Top().last5MovesText->text, "Last 2 moves!");
  Look("warning", 0.1);
  ASSERT_EQ(Player.Play(), BoardState::OutOfMove);
  ASSERT_TRUE(WaitFor("OutOfMoveFlag"));
  Look("out-1", 0.6);
  ASSERT_TRUE(WaitFor("OutOfMovePanel"));
  Look("out-2", 0);
  Do("tap 60 60");
  EXPECT_TRUE(IsOpen("OutOfMovePanel")) << "a stray touch costs no life";
  // With a streak the first close only warns, so it takes two to give up; without one a single
  // close is enough.
  if (GetParam().LostStreak > 0) Do("tap close");  // shows the streak that would be lost
  Do("tap close");
  Look("fail-1", 0.55);
  ASSERT_TRUE(IsOpen("GameFailPanel"));
  const WinStreakLostContent& streak = *Screen<GameFailPanelController>("GameFailPanel").winStreakLostContent;
  // Hidden streak content is read as "0/3", so one comparison serves all cases. With a streak of 2
  // the panel first shows "2/3", though the saved count is already 0, and reaches "0/3" by the
  // next look.
  EXPECT_EQ(streak.GetObject().IsActive() ? streak.progressText->text : "0/3", Format("{}/3", GetParam().LostStreak));
  EXPECT_EQ(GlobalSaveData::PreviousBoosterWinStreakCount, 0);
  Look("fail-2", 1.6);
  if (GetParam().LostStreak > 0) EXPECT_EQ(streak.progressText->text, "0/3");
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 4);
  EXPECT_EQ(Screen<GameFailPanelController>("GameFailPanel").livesText->text, "4");

  // Without lives, confirm must open the popup about them instead of a new try. The fail panel
  // stays open beneath it, out of sight, and has to come back once the popup is closed.
  PlayerHealthSaveData::SetPlayerHealth(0);
  Do("tap confirm");
  Look("no-lives", 0.6);
  EXPECT_TRUE(IsOpen("NoMoreLivesPopup"));
  const Object& failTitle = *Screen<GameFailPanelController>("GameFailPanel").basePopupHeaderRT;
  EXPECT_FALSE(Engine::SeenRect(failTitle)) << "two cards of nearly the same shape";
  Do("tap close");
  World->Run(0.5);
  EXPECT_TRUE(Engine::SeenRect(failTitle));
  // Four lives again, so the 3 expected at the end shows that the retry itself is free and only
  // the second loss costs one.
  PlayerHealthSaveData::SetPlayerHealth(4);
  Do("tap confirm");
  Look("retry-1", 0.1);
  ASSERT_TRUE(WaitForTurn());
  Look("retry-2", 0.5);
  EXPECT_EQ(Top().movePanel->remainingMoveCountText->text, "3");
  ASSERT_EQ(Player.Play(), BoardState::OutOfMove);
  // One close is enough this time in every case, because the streak went with the first loss.
  Do("tap close");
  World->Run(1);
  Do(GetParam().LeavesByButton ? "tap close" : "tap 60 60");
  World->Run(1);
  EXPECT_EQ(GameStatus::CurrentGameState, GameState::Menu);
  EXPECT_EQ(PlayerHealthSaveData::PlayerHealth(), 3);
  EXPECT_TRUE(UIFrameHelper::CanUserGiveInput());
}

// The shapes run from tall to wide, and the streaks cover 0 to 3. The missions out of reach ask
// for far more than 3 moves can give, and "Wide" has five of them in one row.
const Case Cases[] = {
    {"Normal", {1080, 1920}, {1080, 1920}, "N", "18_R", "120_R,99_B", 0, true},
    {"Hard", {900, 1200}, {720, 1680}, "H", "12_R,9_B", "120_R,99_B,64_Y", 2, false},
    {"VeryHard", {720, 1680}, {1600, 900}, "VH", "18_R,12_B,6_Y,10_G", "120_R,99_B,64_Y,108_G", 3, true},
    {"Wide", {1600, 900}, {900, 1200}, "N", "12_R,9_B,10_G", "120_R,99_B,64_Y,108_G,5_P", 1, false},
};
// Four cases and three tests make twelve runs, with names ending in the case, such as "/Normal".
INSTANTIATE_TEST_SUITE_P(Shapes, LevelEndsTest, testing::ValuesIn(Cases), testing::PrintToStringParamName());

}  // namespace
