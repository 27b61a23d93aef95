#pragma once
#include <optional>
#include <string>
#include <vector>

#include "support/WholeGameTest.h"

class TutorialManager;

// The whole game with its tutorials on, and a player who follows them by what the screen shows.
// With KNOTWELL_LOOK=FOLDER, `Obey` writes a picture of each step, in the size of KNOTWELL_LOOK_SIZE=270x630 if that is
// set.
class TutorialTest : public WholeGameTest {
 protected:
  TutorialTest();

  static TutorialManager& Tutorials();
  static void SetWindow(Vec2Int pixels);
  static int MovesLeft();

  static std::string OpenTutorial();  // the screen id of the tutorial that waits for the player, or empty
  static std::string Sentence();      // of that tutorial
  bool WaitForTutorial(const std::string& screenId);

  // Checks the text box, then touches only what the hand or the arrow shows; a mere text is tapped away.
  void Obey();
  void TapScreen(Vec2 point);
  void TapCell(Vec2Int cell);
  void DrawCells(const std::vector<Vec2Int>& cells);

 private:
  std::vector<Vec2> WatchHand(const Object& finger);
  void ExpectTextBoxIsClear() const;
  void Look();

  int _pictureCount = 0;
};
