/*
 * Starts the whole game for the tests of entering and leaving a level, and gives them short ways
 * to tap, wait and read the screens. `SetUp` brings the game to the menu, fixes the player's level
 * and gold, puts in the test level and only then begins to record. From there on, requests to open
 * the store are kept in `Store`, which `BuyGoldInStore` uses up. The player's values live in
 * static save data, so a test can change them at any time.
 */
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "board/level/LevelManager.h"
#include "engine/draw/Drawing.h"
#include "engine/text/Label.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "store/purchases/StorePopupProps.h"
#include "support/PictureTest.h"
#include "support/RecordedAnalytics.h"
#include "support/WholeGameTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

// The whole game on the home page, with a player who has all boosters unlocked and a level that cannot be won by
// accident. With KNOTWELL_LOOK=FOLDER, `Look` writes pictures.
class LevelFlowFixture : public WholeGameTest {
 protected:
  static constexpr const char* StartPopup = "LevelStartPopup_WinStreak_Variant_New";

  void SetUp() override {
    // The size has to be set before the game begins, so that the screens are laid out for the
    // pictures.
    if (std::getenv("KNOTWELL_LOOK")) {
      PictureTest::Window().SetSize({540, 960});
      PictureTest::Window().Measure();
      Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
    }
    ASSERT_TRUE(Begin());
    ASSERT_TRUE(WaitFor("MenuPanel"));
    GlobalSaveData::_level = 13;
    GlobalSaveData::_playerGold = 10'000;
    GlobalSaveData::CheckForBoosterUnlocking();
    UseLevel("N");
    Analytics.emplace();
    Signals::Get<RequestShowStorePopup>().AddListener(
        this, [this](const std::shared_ptr<StorePopupProps>& props) { Store = props; });
  }

  // Sets the level that is created next. With 9 moves against goals of 900 and 800, play by chance
  // cannot win it. A test that needs another kind of level calls this again before the start popup
  // opens.
  static void UseLevel(const char* difficulty, const char* missions = "900_R,800_B") {
    LevelManager& levels = *LevelManager::Instance();
    levels.isDebugMode = true;
    levels.testLevel = Format(R"({"i": "T1", "d": "{}", "s": "5,5", "mo": 9, "mi": "{}", "me": "25/X",
                                  "dW": "G:10,B:10,R:10", "cR": "1,1,1,1,1"})",
                              difficulty, missions);
  }

  // The time runs whether or not pictures are wanted, so the tests pass through the same moments
  // either way.
  void Look(const std::string& name, double after = 0.7) {
    const char* folder = std::getenv("KNOTWELL_LOOK");
    World->Run(after);
    if (folder) Engine::Drawing::Current().Shoot().Write(Format("{}/{}.png", folder, name));
  }

  // Taps and lets the transitions end.
  void Tap(const std::string& what) {
    Do("tap " + what);
    World->Run(0.7);
  }
  void RunOutOfMoves() {
    Do("debug lose");
    ASSERT_TRUE(WaitFor("OutOfMovePanel"));
  }
  // The gold is written past the recorded economy. The record is cleared with it, or the sums in
  // `EconomyAddsUp` would no longer match.
  void SetGold(int gold) {
    GlobalSaveData::_playerGold = gold;
    Analytics->Clear();
  }
  // Leaves the store as it does after a purchase of gold.
  void BuyGoldInStore(int amount) {
    ASSERT_TRUE(Store);
    Signals::Get<RequestCollectGold>().Dispatch(
        amount, DiffInfo{DiffReason::level_end, DiffReasonAction::complete_level}, true);
    Do("key back");
    World->Run(0.7);
    // `Store` is emptied before the callback runs. The callback may find the gold still short and
    // open the store again, and that new request must not be wiped out.
    std::exchange(Store, nullptr)->reasonAction();
    World->Run(0.7);
  }

  // Takes the path from the root of the screen, while `Shows` and `TextOf` put popup/content/ in
  // front of theirs.
  static Object& Part(const std::string& screenId, const std::string& path) {
    return *Ref<Object>(Ref<UIScreen>(UIFrameHelper::UIFrame->FindScreen(screenId))->GetObject().Find(path));
  }
  static bool Shows(const std::string& screenId, const std::string& path) {
    return Part(screenId, "popup/content/" + path).IsActive();
  }
  static std::string TextOf(const std::string& screenId, const std::string& path) {
    return Part(screenId, "popup/content/" + path).Get<Engine::Label>()->text;
  }
  static int Gold() { return GlobalSaveData::PlayerGold(); }
  static int Lives() { return PlayerHealthSaveData::PlayerHealth(); }
  static int Moves() { return LevelManager::Instance()->CurrentLevel()->RemainingMoveCount(); }
  // Returns the clicks since the last call and forgets them, so a call whose result is dropped
  // serves to start afresh. It also checks that the recorded economy adds up before the record
  // goes.
  std::vector<std::string> TakeClicks() {
    EXPECT_TRUE(Analytics->EconomyAddsUp());
    const std::vector<std::string> clicks = Analytics->Clicks();
    Analytics->Clear();
    return clicks;
  }

  // Empty until the end of `SetUp`, so the helpers that read it cannot be used before then.
  std::optional<RecordedAnalytics> Analytics;
  std::shared_ptr<StorePopupProps> Store;  // of the last request to open the store
};
