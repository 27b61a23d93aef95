#include <iostream>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/base/Random.h"
#include "engine/device/Application.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

class SoakTest : public WholeGameTest {
 protected:
  void SetUp() override { ASSERT_TRUE(Begin()); }

  // Plays a level, starting and ending on the home screen.
  void PlayOneLevel() {
    // What comes after the last level needs the backend.
    if (LevelManager::Instance()->IsFinishedNormalLevels()) GlobalSaveData::SetLevelForDebug(3);
    ASSERT_TRUE(TapIntoLevel());
    const BoardState end = AutoPlayer(*World).Play();
    Engine::Drawing::Current().Collect();  // as a window would
    if (end == BoardState::GameSuccess) {
      ASSERT_TRUE(WaitFor("GameSuccessPanel"));
      Do("tap continue");
    } else {
      ASSERT_TRUE(WaitFor("OutOfMovePanel"));
      while (IsOpen("OutOfMovePanel")) Do("tap OutOfMovePanel/close");  // past what would be lost
      ASSERT_TRUE(WaitFor("GameFailPanel"));
      Do("tap GameFailPanel/popup/close");
      GlobalSaveData::SetLevelForDebug(GlobalSaveData::Level() +
                                       1);  // otherwise one hard level would be played all the time
    }
    ASSERT_TRUE(WaitFor("MenuPanel"));
    World->Run(3);
  }
};

// Pools grow to what the largest level needs, so the second half of the time is compared with the first.
TEST_F(SoakTest, TwoHoursThroughMenuAndLevels) {
  constexpr double Hour = 3600;
  int played = 0;
  const auto playFor = [&](double seconds) {
    for (const double end = Time::Now() + seconds; Time::Now() < end && !HasFatalFailure();) {
      PlayerHealthSaveData::SetPlayerHealth(5);
      PlayOneLevel();
      if (++played == 20) std::cout << Traces::Of(*World).Bytes / 1000 << " kB allocated after twenty levels\n";
    }
    const Traces traces = Traces::Of(*World);
    std::cout << played << " levels played: " << traces.Objects << " objects, " << traces.Bytes / 1000 << " kB\n";
    return traces;
  };
  const Traces first = playFor(Hour), second = playFor(Hour);
  EXPECT_LE(second.Objects, first.Objects * 21 / 20);
  EXPECT_LE(second.Bytes, first.Bytes * 21 / 20);
  EXPECT_EQ(second.Listeners, first.Listeners);
}

// Random touches at any time cause no error, and the back key and a few taps always lead home.
TEST_F(SoakTest, RandomTouchesNeverTrapThePlayer) {
  auto& random = Engine::LooksRandom();

  const auto tap = [&](Vec2 place) {
    Engine::Touches::Current().Press(place);
    Engine::Touches::Current().Release(place);
  };
  const auto tapAButton = [&] {
    std::vector<Vec2> places;
    for (const GenericButton* button : UIFrameHelper::UIFrame->GetObject().GetAllInChildren<GenericButton>())
      if (const auto place = Engine::TouchablePoint(button->GetObject())) places.push_back(*place);
    if (!places.empty()) tap(places[static_cast<std::size_t>(random.Range(0, static_cast<int>(places.size())))]);
  };
  for (int round = 0; round < 60; ++round) {
    SCOPED_TRACE(round);
    PlayerHealthSaveData::SetPlayerHealth(round % 3);
    PlayerHealthSaveData::SetUnlimitedHealth(TimeManager::UnsetDateTime);  // the last round may have bought some
    for (int action = 0; action < 150; ++action) {
      const int kind = random.Range(0, 10);
      if (kind == 0)
        Engine::Touches::Current().Press(Engine::Key::Back);
      else if (kind == 1)
        tap({random.Range(0.0f, Engine::Screen::Width), random.Range(0.0f, Engine::Screen::Current().Height())});
      else if (kind < 5 || GameManager::CurrentGameState != GameState::Gameplay)
        tapAButton();
      else
        AutoPlayer(*World).Play(random.Range(0.1f, 6.0f));
      World->Run(random.Range(0, 3) ? random.Range(0.02f, 0.2f) : 0.8);
      if (!Engine::Application::Current().HasQuit()) continue;
      Kill();
      ASSERT_TRUE(Begin());
    }
    const auto canTap = [](std::string_view name) {
      const std::vector<Object*> found = Engine::FindActive(name);
      return !found.empty() && Engine::TouchablePoint(*found.front());
    };
    const std::string tapToCollect = Format("tap 540 {}", Engine::Screen::Current().Height() / 2 + 700);
    const auto isHome = [&] { return canTap("MenuPanel/play"); };
    for (int tries = 0; tries < 40 && (World->Run(2), !isHome()); ++tries)
      Do(IsOpen("QuitConfirmPopup")      ? "tap QuitConfirmPopup/popup/content/confirm"
         : IsOpen("BaseRewardEarnPopup") ? tapToCollect
         : canTap("tab2")                ? "tap tab2"
                                         : "key back");
    ASSERT_TRUE(isHome());
    ASSERT_THAT(Errors, testing::IsEmpty());
  }
}

}  // namespace
