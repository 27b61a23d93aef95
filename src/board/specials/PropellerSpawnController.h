#pragma once

// Counts what the player has done for the next propeller; nothing as yet.
class PropellerSpawnController {
 public:
  static void Initialize() {}
  static bool CanGeneratePropeller() { return false; }
  static int GetNumberOfGeneratablePropellerCount() { return 0; }
};
