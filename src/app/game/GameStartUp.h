#pragma once

class GameManager;

// Runs the start-up steps between the loading screen and the menu. A step that throws is logged and the others still
// run.
class GameStartUp {
 public:
  static void Run(GameManager& game);
};
