/*
 * Runs the shared part of a level start popup, from opening it to asking for the level. Opening
 * resets the tap flag, fills in the title and banner and loads atlases ahead. A tap on play does
 * not start the level directly: it waits briefly for other devices and then dispatches
 * LevelStartPlaySignal. The frame height is derived from a stored height without the banner, which
 * is refitted whenever the banner changes.
 */
#include "ui/level/start/ALevelStartPopup.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/draw/Atlas.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/OtherDevices.h"
#include "foundation/signals/LevelStartSignals.h"
#include "ui/level/hud/LevelSkin.h"

void ALevelStartPopup::AddListeners() {
  // Measured before the first fit, while the frame has no banner height added. SetFrameRect can
  // replace it later.
  _heightWithoutBanner = basePopupController->ContainerRectTransform().SizeDelta().y;
  basePopupController->ConfirmButtonClicked.Add(this, &ALevelStartPopup::OnClickedPlayButton);
  basePopupController->DeclineButtonClicked.Add(this, &ALevelStartPopup::OnClickedCloseButton);
  levelStartBanner->Changed.Add(this, &ALevelStartPopup::FitFrameToBanner);
  Signals::Get<CloseLevelStartPopup>().AddListener(this, [this] {
    if (IsVisible()) OnClickedCloseButton();
  });
}

void ALevelStartPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  // Drops a tap left from the previous opening, so a wait that is still running cannot start the
  // level from the reopened popup.
  _isPlayTapped = false;
  basePopupController->Show(false, "", false);
  basePopupController->UpdateTitleText(LevelTitle(levelLocalizedString));
  levelStartBanner->UpdateView(CurrentDifficulty());
  for (const char* folder : {"board", "pieces", "effects", "level", "scenes/level"})
    Engine::Atlas::Get().LoadAhead(folder);
}

void ALevelStartPopup::SetFrameRect(float yPos, float height) {
  basePopupController->UpdateContainerYPos(yPos);
  _heightWithoutBanner = height;
  FitFrameToBanner();
}

void ALevelStartPopup::FitFrameToBanner() {
  // Added to the stored height and not to the current one, so repeated calls do not pile up. A
  // frame of 600 with a banner of 120 gives 720 each time, and 600 again once the banner is empty.
  const float banner = levelStartBanner->IsEmpty() ? 0 : levelStartBanner->GetObject().GetRect().Height();
  basePopupController->UpdateContainerHeight(_heightWithoutBanner + banner);
}

// The start of the level hides the popup. The level begins with the streak of the device that was played last.
void ALevelStartPopup::OnClickedPlayButton() {
  constexpr double longest = 0.7;  // seconds; on a slow network the player would wonder where the level stays
  _isPlayTapped = true;
  // The exchange lets one callback through: after two quick taps, the first to finish clears the
  // flag and the second does nothing. Visibility and game state are checked again because both may
  // change during the wait. The time is taken at the tap, so the signal does not include the wait.
  const auto play = [this, tapTime = Time::Utc()] {
    if (std::exchange(_isPlayTapped, false) && IsVisible() && !GameStatus::IsInLevel())
      Signals::Get<LevelStartPlaySignal>().Dispatch(tapTime);
  };
  OtherDevices::Await(longest, {this, play});
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopup, ClickButtonNames::Play);
}

void ALevelStartPopup::OnClickedCloseButton() {
  UI_Close();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopup, ClickButtonNames::ExitButton);
}

void ALevelStartPopup::On_BackgroundClickClose() {
  AWindowController::On_BackgroundClickClose();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopup, ClickButtonNames::ExitButtonBackground);
}
