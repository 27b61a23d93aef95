#pragma once
#include <string>

#include "app/game/GameManager.h"
#include "foundation/enums/BoardState.h"
#include "support/EngineTest.h"

// A fixture that runs the whole game without a window, starting at the loading screen. Tutorials are off; a test that
// wants them clears TutorialManager::AreTutorialsDisabled before Begin.
class WholeGameTest : public EngineTest, public Tracked {
 protected:
  WholeGameTest();
  ~WholeGameTest() override;

  static GameManager& Game() { return *GameManager::Instance(); }
  bool Begin();  // runs until the menu is shown
  void Kill();   // ends the game without saving, like a crash
  bool WaitFor(GameState state);
  bool StartLevel(const std::string& levelId = {});  // skips the popups and waits for the player's turn

  // For the test's duration; the game reads it when it starts.
  static void SetRemote(const std::string& key, const std::string& value);
  // Runs one line of a script. Throws when the line fails.
  void Do(const std::string& line);
  static bool IsOpen(const std::string& screenId);
  bool WaitFor(const std::string& screenId);  // waits until the screen is open and accepts input
  bool WaitForTurn();
  bool TapIntoLevel();        // from the home screen
  bool CollectRewardPopup();  // taps through it, chest included
  // Joins one of the suggested teams, if the player has none.
  bool JoinTeam(const std::string& otherThan = {});
};

// The numbers of objects, listeners and allocated bytes, for finding leaks.
struct Traces {
  int Objects = 0;
  std::size_t Listeners = 0, Bytes = 0;

  static Traces Of(Engine::Loop& world);
};
