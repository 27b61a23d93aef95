#pragma once

class GameManager;

// The way from the loading screen to the menu. A step that fails is logged, and the others still happen.
class GameStartUp {
 public:
  static void Run(GameManager& game);
};
