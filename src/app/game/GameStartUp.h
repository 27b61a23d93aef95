#pragma once
#include <string>

class GameManager;

// Runs the start-up steps between the loading screen and the menu. A step that throws is logged and the others still
// run.
class GameStartUp {
 public:
  // Runs the first half of the steps. All of them would hold up a frame for too long.
  static void Begin(GameManager& game);
  // Runs the second half, after the first one if Begin was not called.
  static void Run(GameManager& game);

  // Set before the game is loaded, this level begins in place of the home page. The player is moved to its number.
  static inline std::string FirstLevelId;
};
