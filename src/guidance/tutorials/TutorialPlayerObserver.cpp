#include "guidance/tutorials/TutorialSaveData.h"
#include "player/PlayerObserver.h"

namespace {

// Marks a tutorial as done once the player is past its level.
const class TutorialPlayerObserver : PlayerObserver {
  void OnLevelReached() const override { TutorialSaveData::MarkPassedPropellerTutorial(); }
} tutorialPlayerObserver;

}  // namespace
