// Draws every screen into a folder, to be looked at: KNOTWELL_LOOK=/tmp/look test-ui --gtest_filter=LevelScreensLook.*
#include "app/config/RemoteConfigs.h"
#include "app/save/GlobalSaveData.h"
#include "app/save/SuperPowerSaveData.h"
#include "board/level/LevelManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/data/Templates.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/objects/Objects.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "support/GameTest.h"
#include "support/PictureTest.h"
#include "ui/screens/manager/UIManager.h"

namespace {

// Brings the screens into a wanted state with signals and writes a picture at a chosen moment. It
// compares nothing: the pictures are for the eye.
class LevelScreensLook : public GameTest {
 protected:
  // The window is made at the first call and then shared, so a skipped test opens none.
  static Engine::Window& Window() {
    static Engine::Window window("Knotwell", {1080, 1920}, true);
    return window;
  }
  void Size(int width, int height) {
    Window().SetSize({width, height});
    Window().Measure();
  }
  // The constants come before the copies that may need them, and the player's values are set
  // before the world runs.
  void Begin() {
    Object::New("constants").Add<ConstantsManager>();
    Engine::Templates::Find("board/Levels")->Copy();
    Engine::Templates::Find("screens/parts/Manager")->Copy();
    GlobalSaveData::_playerGold = 1250;
    GlobalSaveData::_playerStar = 7;
    PlayerHealthSaveData::_playerHealth = 5;
    World->Run(0.5);
  }
  // Builds a level in memory instead of loading one. The sizes have to agree: 8 by 8 cells, hence
  // eight column rules and a count of 64 cell metas.
  void Level(const std::string& difficulty, const std::string& missions, int number = 128) {
    GlobalSaveData::_level = number;
    LevelJson json;
    json.id = "T1";
    json.boardSize = "8,8";
    json.maxMoveCount = 24;
    json.boardCellMetas = "64/X";
    json.defaultPieceWeights = "G:10,B:10,R:10";
    json.columnRules = "1,1,1,1,1,1,1,1";
    json.missions = missions;
    json.difficulty = difficulty;
    LevelManager::Instance()->GetLevelWithTestTxt(LevelJson::DeserializeLevelFromLevelJson(json));
  }
  // Announces a state without a real change behind it. The state before is given as None, whatever
  // was sent last.
  void State(GameState state) { Signals::Get<GameStateChanged>().Dispatch(GameState::None, state); }
  void Board(BoardState state) { Signals::Get<BoardStateChanged>().Dispatch(BoardState::None, state); }
  // Time runs before the picture is taken, so the seconds choose the moment of the animation that
  // is seen. The folder variable must be set, which the test checks first.
  void Shoot(const std::string& name, double seconds = 1.2) {
    World->Run(seconds);
    Engine::Drawing::Current().Shoot().Write(std::string(std::getenv("KNOTWELL_LOOK")) + "/" + name + ".png");
  }
};

TEST_F(LevelScreensLook, All) {
  if (!std::getenv("KNOTWELL_LOOK")) GTEST_SKIP();
  Size(1080, 1920);
  Begin();
  // One, two and four missions show the mission panel at different fillings, and each row has its
  // own difficulty. The name starts the file name, as in hard-start.png.
  const std::tuple<const char*, const char*, const char*> levels[] = {
      {"normal", "N", "18_R"}, {"hard", "H", "18_R,12_B"}, {"very-hard", "VH", "18_R,12_B,6_OB,99_G"}};
  for (const auto& [name, difficulty, missions] : levels) {
    const std::string at = std::string(name) + "-";
    Level(difficulty, missions);
    State(GameState::Menu);
    Signals::Get<UIManagerRequestOpenScreen>().Dispatch("LevelStartPopup_WinStreak_Variant_New");
    Shoot(at + "start");
    State(GameState::Gameplay);
    // The level gets half a second to settle before the flag is asked for, so the picture shows
    // the flag 0.6 seconds into its run.
    World->Run(0.5);
    Signals::Get<ShowLast5MoveFlagRequestSignal>().Dispatch();
    Shoot(at + "level", 0.6);
    Board(BoardState::MissionCompleted);
    Shoot(at + "completed", 0.9);
    Board(BoardState::MissionCompletedPieceConversion);
    Shoot(at + "reward", 0.6);
    // Stars and gold have to be in place before GameSuccess is sent, as the success screen may
    // read them when it opens.
    LevelManager::SetLastWonLevelStarGain(1);
    LevelManager::Instance()->CurrentLevel()->SetLevelEndingGoldAmount(45);
    Board(BoardState::GameSuccess);
    Shoot(at + "success", 1.2);
    // Going back to gameplay for a second clears the way for the fail screen, so one level serves
    // for both endings.
    State(GameState::Gameplay);
    World->Run(1);
    GlobalSaveData::PreviousBoosterWinStreakCount = 2;
    State(GameState::FinishFail);
    Shoot(at + "fail", 0.65);
  }
  // At 1080 by 2400 the width is 0.45 of the height instead of 0.56, which shows how the home page
  // copes with a long screen.
  Size(1080, 2400);
  State(GameState::Menu);
  Shoot("narrow-home");
}

}  // namespace
