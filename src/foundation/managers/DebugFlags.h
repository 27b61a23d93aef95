#pragma once
#include "engine/device/DebugPanel.h"
#include "foundation/managers/GameStatus.h"

// What the debug panel has switched on. DebugOptions sets it; everybody may read it.
struct DebugFlags {
  static inline bool IsOpen = false;
  static inline bool areBoostersDisabled = false;
  static inline bool replaySameLevel = false;  // a win does not advance the player

  static bool AreDebugKeysAllowed() {
    return Engine::DebugPanel::Current().IsAllowed && GameStatus::IsKeyboardShortcutAllowed;
  }
};
