/*
 * Declares tutorials that explain a panel or a kind of level through a popup that the player
 * closes. MovePanelTutorial derives from TargetPanelTutorial and reuses its check and window
 * properties, replacing the panel, the type, the signal it waits for and the default delay.
 */
#pragma once
#include "guidance/tutorials/TutorialBase.h"
#include "guidance/tutorials/TutorialType.h"

// Points out the mission panel.
class TargetPanelTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "TargetPanelTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::TargetPanel; }
  // MovePanelTutorial doesn't override this answer or the next one, so a change here reaches it
  // too.
  bool IsCheckTutorialAfterFinish() const override { return true; }
  bool ShouldBeClosedFromManager() const override { return false; }
  bool CanShowTutorial(const Meta* meta) override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

 protected:
  // Applies only when the meta is not a TargetPanelTM, whose own SkipDelay otherwise counts. It is
  // virtual so that the inherited GetWindowProperties picks up the derived class's value.
  virtual float DefaultSkipDelay() const { return 0.66f; }
};

// Points out the move counter.
class MovePanelTutorial : public TargetPanelTutorial {
 public:
  const char* TutorialPanelName() const override { return "MovePanelTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::TargetReminder; }
  void StartTutorial(const Meta* meta) override;

 protected:
  float DefaultSkipDelay() const override { return 1.5f; }
};

// Explains the first bonus level.
class BonusLevelTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "BonusLevelTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::BonusLevel; }
  bool CanShowTutorial(const Meta* meta) override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

  void OnLevelFinished();  // won or lost

 private:
  bool _isShowingThisLevel = false;
};
