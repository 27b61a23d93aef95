#pragma once

// Tells the attribution service how much the game means to the player.
class PlayerValueSystem {
 public:
  static void CheckAndSendSkanPlayerValueEvent() {}
};
