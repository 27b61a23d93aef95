/*
 * Runs the panel that is open while a super power is selected. Opening it highlights the board
 * cells, and leaving it by the background or by a close request removes the highlight and
 * announces the exit. The flag _isClickedExitPanelButton carries the reason for closing from the
 * request to On_UIClose.
 */
#include "ui/level/super_powers/BaseSuperPowerSelectedPanelController.h"

#include "board/grid/BoardGeometry.h"
#include "board/play/BoardManager.h"
#include "board/play/SuperPowerSelection.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/HighlighterProps.h"
#include "guidance/tutorials/TutorialManager.h"

ENGINE_COMPONENT(BaseSuperPowerSelectedPanelController);

void BaseSuperPowerSelectedPanelController::AddListeners() {
  backGroundButton->Clicked.Add(this, &BaseSuperPowerSelectedPanelController::OnBackGroundButtonClicked);
  Signals::Get<RequestSuperPowerPanelClose>().AddListener(
      this, &BaseSuperPowerSelectedPanelController::OnSuperPowerPanelCloseRequested);
}

void BaseSuperPowerSelectedPanelController::On_UIOPen() {
  APanelController::On_UIOPen();
  _isClickedExitPanelButton = false;
  // During a tutorial a tap on the background must not leave the panel, and the highlighting below
  // is skipped as well.
  backGroundButton->interactable = !TutorialManager::IsRunning();
  if (TutorialManager::IsRunning()) return;
  std::vector<Vec2Int> locations;
  for (const auto& cell : BoardUtils::AllBoardCells) locations.push_back(cell->Location());
  Signals::Get<ToggleHighlighterSignal>().Dispatch(true, std::make_shared<HighlighterProps>(std::move(locations)));
  Signals::Get<DisableCharacterHighlighterSignal>().Dispatch();
}

void BaseSuperPowerSelectedPanelController::On_UIClose() {
  APanelController::On_UIClose();
  // Reads the mark and clears it in one step. A panel that closes for another reason sends neither
  // signal.
  if (!std::exchange(_isClickedExitPanelButton, false)) return;
  Signals::Get<ToggleHighlighterSignal>().Dispatch(false, nullptr);
  Signals::Get<SuperPowerExitSignal>().Dispatch();
}

void BaseSuperPowerSelectedPanelController::OnBackGroundButtonClicked() {
  SuperPowerSelection& selection = BoardManager::Instance()->SuperPowers;
  // The selection can refuse to close, and then the tap has no effect, not even a sound.
  if (!selection.CanCloseSuperPowerPanel()) return;
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonUnClick);
  AudioManager::Play(Game::Audio::AudioEnum::ButtonUnClick);
  OnSuperPowerPanelCloseRequested();
  selection.SuperPowerDeSelected();
}

// All three panels get the request. A closed one must not keep the mark for its next opening.
void BaseSuperPowerSelectedPanelController::OnSuperPowerPanelCloseRequested() {
  if (!IsVisible()) return;
  // Set before Hide, because On_UIClose reads it.
  _isClickedExitPanelButton = true;
  Hide();
}
