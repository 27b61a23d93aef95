#pragma once
#include <string>

#include "foundation/Names.h"
#include "foundation/managers/Singleton.h"

// Reminds the player once of the mission panel and then of the move counter, when moves run low in an early level.
class TargetMoveReminderTutorialManager : public Singleton<TargetMoveReminderTutorialManager> {
 public:
  std::string targetPanelTranslationKey, movePanelTranslationKey;

  bool CheckTutorial();  // true when the reminder starts

  void OnFrame() override;

 private:
  void ShowReminder();

  BOOST_DESCRIBE_CLASS(TargetMoveReminderTutorialManager, (Component),
                       (targetPanelTranslationKey, movePanelTranslationKey), (), ())
};
