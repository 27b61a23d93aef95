#pragma once

// Levels on which pairs are joined; there are none yet.
class ConnectItemsGameModeController {
 public:
  static void Initialize() {}
  static void Update() {}  // each frame
};
