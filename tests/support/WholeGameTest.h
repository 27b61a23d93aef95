#pragma once
#include <string>

#include "app/game/GameManager.h"
#include "foundation/enums/BoardState.h"
#include "support/EngineTest.h"

// The whole program without its window: it begins with the loading screen.
class WholeGameTest : public EngineTest, public Tracked {
 protected:
  WholeGameTest();

  static GameManager& Game() { return *GameManager::Instance(); }
  bool Begin();  // until the menu
  void Kill();   // nobody is asked to save anything
  bool WaitFor(GameState state);
  bool StartLevel(const std::string& levelId = {});  // past the screens, until the player's turn

  // As a player does it. What cannot be reached throws.
  void Do(const std::string& line);
  static bool IsOpen(const std::string& screenId);
  bool WaitFor(const std::string& screenId);  // until it stands and takes touches
  bool WaitForTurn();
  bool TapIntoLevel();  // from the home screen
};

// What stands, what listens and what is allocated.
struct Traces {
  int Objects = 0;
  std::size_t Listeners = 0, Bytes = 0;

  static Traces Of(Engine::Loop& world);
};
