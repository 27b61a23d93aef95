#pragma once
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameTypes.h"
#include "guidance/tutorials/TutorialBase.h"
#include "guidance/tutorials/TutorialType.h"

// Has the player fire a special piece (step 1), waits for the meter to fill (2) and explains the propeller (3).
class PropellerTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "PropellerTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::Propeller; }
  bool CanShowTutorial(const Meta* meta) override;
  bool IsPlayable(const Meta* meta) const override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

 protected:
  void OnStopped() override;

 private:
  void OnBoardStateChanged(BoardState newState);

  int _tutorialStep = 1;
};

// Has the player select a super power (step 1) and use it for free (2).
class SuperPowerTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "SuperPowerTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::SuperPower; }
  bool IsSingleTapTutorial() const override { return true; }
  bool CanShowTutorial(const Meta* meta) override;
  bool IsPlayable(const Meta* meta) const override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

 protected:
  void OnStopped() override;

 private:
  void TopUpStock() const;
  void OnLevelFinished(bool isWon);

  SuperPowerType _superPowerType = {};
  int _tutorialStep = 1;
};
