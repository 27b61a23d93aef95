#pragma once
#include "foundation/enums/GameState.h"

// What the game is doing at the moment. GameManager sets it; everybody may read it.
struct GameStatus {
  static inline GameState CurrentGameState = GameState::None;
  static bool IsInLevel() { return CurrentGameState >= GameState::Gameplay; }  // until the player is back home
  static inline bool IsReloadDestroy = false;  // the scene is being destroyed for a reload
  static inline bool IsKeyboardShortcutAllowed = true;
  static void SetIsKeyboardShortcutAllowed(bool status) { IsKeyboardShortcutAllowed = status; }
};
