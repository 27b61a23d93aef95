/*
 * Runs tutorials that explain something instead of asking for a move. Each one starts by listening
 * for its own popup's signal and finishes when that arrives. The bonus level tutorial also keeps a
 * flag from its start to the end of the level, which is when it is saved as shown.
 */
#include "guidance/tutorials/kinds/PanelTutorials.h"

#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"

// The cast yields null for a null meta or one of another type, which becomes false.
// MovePanelTutorial inherits this check and so needs a TargetPanelTM as well.
bool TargetPanelTutorial::CanShowTutorial(const Meta* meta) { return dynamic_cast<const TargetPanelTM*>(meta); }

void TargetPanelTutorial::StartTutorial(const Meta*) {
  Listen<TargetPanelTutorialContinueClicked>([this] { FinishTutorial(); });
}

std::shared_ptr<WindowProperties> TargetPanelTutorial::GetWindowProperties(const Meta* meta) const {
  const auto* panel = dynamic_cast<const TargetPanelTM*>(meta);
  // Without a TargetPanelTM the delay comes from the virtual default: 0.66 here, 1.5 when the
  // object is a MovePanelTutorial.
  return panel ? std::make_shared<TargetPanelTutorialPopupProperties>(panel->customTranslationKey, panel->SkipDelay)
               : std::make_shared<TargetPanelTutorialPopupProperties>("", DefaultSkipDelay());
}

void MovePanelTutorial::StartTutorial(const Meta*) {
  Listen<MovePanelTutorialContinueClicked>([this] { FinishTutorial(); });
}

bool BonusLevelTutorial::CanShowTutorial(const Meta*) { return !TutorialSaveData::IsBonusLevelTutorialShown(); }

void BonusLevelTutorial::StartTutorial(const Meta*) {
  Listen<BonusLevelTutorialPopupClosed>([this] { FinishTutorial(); });
  _isShowingThisLevel = true;
}

std::shared_ptr<WindowProperties> BonusLevelTutorial::GetWindowProperties(const Meta*) const {
  const auto properties = std::make_shared<ForcedMechanicProperties>();
  properties->Locations = TutorialBoardUtils::AllLocations();
  properties->ShowSingleTapWidget = true;
  properties->Description = TutorialManager::Instance()->BonusLevelTutorialInfo->description.Text();
  return properties;
}

void BonusLevelTutorial::OnLevelFinished() {
  // Reads and clears the flag in one step, so a level that didn't show the tutorial saves nothing.
  if (std::exchange(_isShowingThisLevel, false)) TutorialSaveData::SetBonusLevelTutorialShown();
}
