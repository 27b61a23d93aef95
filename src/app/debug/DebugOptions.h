#pragma once

// The debug switches that the game's rules read. Engine::DebugOption puts them on the debug panel.
class DebugOptions {
 public:
  static inline bool IsOpen = false;
  static inline bool areBoostersDisabled = false;
  static inline bool replaySameLevel = false;

  // For the callbacks of debug options; see Engine::DebugOption::Require.
  static void RequireMenu();
  static void RequirePlayersTurn();
};
