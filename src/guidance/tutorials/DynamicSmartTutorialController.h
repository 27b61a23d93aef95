#pragma once

// Explains what a player seems not to know; nothing as yet.
class DynamicSmartTutorialController {
 public:
  static bool IsPossibleShowTutorial() { return false; }
};
