/*
 * Connects the bar below the board to the game's signals and arranges it whenever the panel opens.
 * AddListeners subscribes the handlers and records the original positions and width, so it has to
 * run before On_UIOPen, which lays the bar out from them with or without the propeller meter.
 * Opening goes through layout, skin, counts and visibility, and ends with the meter if it is
 * shown. After that, signals drive the buttons and the meter, and those for the meter are checked
 * before they are passed on.
 */
#include "ui/level/super_powers/SuperPowerPanelController.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/play/BoardManager.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/particles/Particles.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/SuperPowerSaveData.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(SuperPowerPanelController);

namespace {

// Each entry needs a case in ButtonOf, because the loops over this list use the result without a
// null check.
constexpr SuperPowerType AllSuperPowers[] = {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker,
                                             SuperPowerType::ColumnBreaker};
// These take the place of the recorded x and width of the button row when the level has no meter.
constexpr float RowXWithoutMeter = -60, RowWidthWithoutMeter = 560;

}  // namespace

// Callers that get the type from a signal or from the board have to check for null. The switch has
// no default, so a compiler can warn when a new type lacks a case.
SuperPowerUsageButton* SuperPowerPanelController::ButtonOf(SuperPowerType type) const {
  switch (type) {
    case SuperPowerType::TileBreaker: return tileBreakerButton.Get();
    case SuperPowerType::RowBreaker: return rowBreakerButton.Get();
    case SuperPowerType::ColumnBreaker: return columnBreakerButton.Get();
  }
  return nullptr;
}

void SuperPowerPanelController::AddListeners() {
  for (const auto& settings : {settingsButton, settingsButtonConnectItemsLevel})
    settings->Clicked.Add(this, &SuperPowerPanelController::HandleEvent_SettingsButtonClicked);
  connectItemGameModeSkipButton->Clicked.Add(this, [] { Signals::Get<ConnectItemGameModeSkipClicked>().Dispatch(); });
  Signals::Get<BoardStateChanged>().AddListener(this, &SuperPowerPanelController::OnBoardStateChanged);
  Signals::Get<RequestSuperpowerButtonAnimation>().AddListener(
      this, &SuperPowerPanelController::OnSuperpowerButtonAnimationRequested);
  Signals::Get<ChangeSuperPowerButtonTypeForTutorial>().AddListener(
      this, [this](int tutorialStep, SuperPowerType type) {
        if (SuperPowerUsageButton* button = ButtonOf(type)) button->PrepareForTutorial(tutorialStep);
      });
  ListenToPropellerSignals();

  PropellerSpawnController::InitializePlatformGlowParticle(propellerFillGlow);
  PassiveAbilityTransform = propellerPlatform->passiveAbilityTransform;
  // These anchors refer to the image of the super power, not to the whole button.
  TileBreakerButtonTransform = tileBreakerButton->GetSuperPowerImage().GetObject();
  RowBreakerButtonTransform = rowBreakerButton->GetSuperPowerImage().GetObject();
  ColumnBreakerButtonTransform = columnBreakerButton->GetSuperPowerImage().GetObject();
  // These values must be read before ArrangeLayout first moves the parts, or shifted ones would be
  // recorded as the originals.
  _superPowerUsageButtonsParentOriginalXPosition = superPowerUsageButtonsParent->GetRect().AnchoredX();
  _superPowerUsageButtonsParentOriginalWidth = superPowerUsageButtonsParent->GetRect().Width();
  _settingsButtonOriginalXPosition = settingsButtonParent->GetRect().AnchoredX();
  // Without this image the recorded position stays 0, and ArrangeLayout skips the image as well.
  if (backgroundRightSideImage) _backgroundRightSideOriginalXPosition = backgroundRightSideImage->GetRect().AnchoredX();
}

// The signals also arrive in levels without a meter, so each handler checks before it touches the
// platform.
void SuperPowerPanelController::ListenToPropellerSignals() {
  Signals::Get<PropellerSpawnPointUpdated>().AddListener(this, [this](float value) {
    if (PropellerSpawnController::IsMeterUsed()) propellerPlatform->OnPropellerSpawnPointUpdated(value);
  });
  Signals::Get<PlayPropellerGenerationAnimation>().AddListener(
      this, [this](const Ref<BoardCell>& targetBoardCell, const Action<>& onComplete) {
        // The platform makes a further check of its own: it ignores the request while its
        // container is inactive, as it is when the meter is locked.
        if (propellerPlatform->IsEnabled())
          propellerPlatform->OnPlayPropellerGenerationAnimation(targetBoardCell, onComplete);
      });
  // The wings are hidden when the panel opens and appear once the slide-in reports its end.
  Signals::Get<BoardGamePlayWindowBottomPartAnimFinishedSignal>().AddListener(this, [this] {
    if (PropellerSpawnController::IsMeterUsed()) propellerPlatform->SetWingsAnimation(true);
  });
  Signals::Get<RequestPropellerContainerSetActive>().AddListener(this, [this](bool state) {
    // The state is inverted: false lifts the meter above the popups, and true puts it back to
    // order 0.
    if (PropellerSpawnController::IsMeterUsed()) propellerPlatform->ChangeCanvasOverrideState(!state);
  });
}

void SuperPowerPanelController::On_UIOPen() {
  APanelController::On_UIOPen();
  ArrangeLayout();
  ApplySkin();
  // Only the starting counts are set here; the buttons listen for later changes themselves.
  for (const SuperPowerType type : AllSuperPowers)
    ButtonOf(type)->UpdateValue(type, SuperPowerSaveData::GetSuperPowerCount(type));
  ShowPartsForLevel();
  // Reads what ShowPartsForLevel has just set, so a level that hides the meter skips its setup.
  if (!propellerPlatform->GetObject().IsSetActive()) return;
  propellerPlatform->SetWingsAnimation(false);
  propellerPlatform->ArrangeUI();
}

// Without the meter everything to its right moves left.
void SuperPowerPanelController::ArrangeLayout() {
  // The positions below are worked out from the recorded originals and not from the current ones,
  // so opening the panel again does not add up the shifts.
  const bool hasMeter = PropellerSpawnController::IsMeterUsed();
  Engine::RectTransform& row = superPowerUsageButtonsParent->GetRect();
  row.SetAnchoredX(hasMeter ? _superPowerUsageButtonsParentOriginalXPosition : RowXWithoutMeter);
  row.SetWidth(hasMeter ? _superPowerUsageButtonsParentOriginalWidth : RowWidthWithoutMeter);
  // The settings button moves left by the row's original x: with the button at 400 and the row at
  // 150 it goes to 250.
  settingsButtonParent->GetRect().SetAnchoredX(_settingsButtonOriginalXPosition -
                                               (hasMeter ? 0 : _superPowerUsageButtonsParentOriginalXPosition));
  // This part moves by the width of the meter's bottom image instead, so that width has to be
  // valid even when the image is about to be hidden.
  if (backgroundRightSideImage)
    backgroundRightSideImage->GetRect().SetAnchoredX(
        _backgroundRightSideOriginalXPosition -
        (hasMeter ? 0 : propellerEnabledBottomPlatformImage->GetRect().Width()));
}

void SuperPowerPanelController::ApplySkin() {
  const LevelSkin skin = CurrentSkin();
  // The parts of the background share one sprite per skin.
  for (const auto& background : {backgroundLeftSideImage, backgroundRightSideImage, backgroundTailImage})
    ApplySprite(background, ForSkin(skin, normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite));
  ApplySprite(propellerEnabledBottomPlatformImage,
              ForSkin(skin, normalLevelPropellerBottomPlatformBgSprite, hardLevelPropellerBottomPlatformBgSprite,
                      veryHardLevelPropellerBottomPlatformBgSprite));
  ApplySprite(settingsButtonBgImage, ForSkin(skin, settingsButtonBgNormalLevelBgSprite,
                                             settingsButtonBgHardLevelBgSprite, settingsButtonBgVeryHardLevelBgSprite));
  ApplySprite(settingsButtonInsideImage,
              ForSkin(skin, settingsButtonNormalLevelInsideSprite, settingsButtonHardLevelInsideSprite,
                      settingsButtonVeryHardLevelInsideSprite));
}

void SuperPowerPanelController::ShowPartsForLevel() {
  const bool isConnectItems = CurrentDifficulty() == LevelDifficulty::CI;
  settingsButtonParentConnectItemsLevel->SetActive(isConnectItems);
  connectItemGameModeSkipButtonContainer->SetActive(isConnectItems);
  settingsButtonParent->SetActive(!isConnectItems);
  superPowerUsageButtonsParent->SetActive(!isConnectItems);
  // Two of these images may be unbound, hence the null check.
  for (const auto& background : {backgroundLeftSideImage, backgroundRightSideImage, backgroundTailImage})
    if (background) background->GetObject().SetActive(!isConnectItems);
  // A connect-items level hides the meter even when the meter counts as used.
  const bool hasMeter = !isConnectItems && PropellerSpawnController::IsMeterUsed();
  propellerPlatform->GetObject().SetActive(hasMeter);
  propellerEnabledBottomPlatformImage->GetObject().SetActive(hasMeter);
}

// Ignored while a tutorial runs, which also keeps the click out of the analytics.
void SuperPowerPanelController::HandleEvent_SettingsButtonClicked() {
  if (TutorialManager::IsRunning()) return;
  Object& connectItemsButton = settingsButtonConnectItemsLevel->GetObject();
  // The signal carries the settings button that is on screen, since a connect-items level has one
  // of its own.
  Signals::Get<SuperPowerPanelSettingClickSignal>().Dispatch(
      connectItemsButton.IsActive() ? connectItemsButton : settingsButton->GetObject());
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Gameplay, ClickButtonNames::Options);
}

// Going from a selection back to user control restores all three buttons, because the event does
// not say which one was selected. Entering a selection prepares just the chosen button.
void SuperPowerPanelController::OnBoardStateChanged(BoardState oldState, BoardState newState) {
  if (oldState == BoardState::SuperPowerSelected && newState == BoardState::UserControl)
    for (const SuperPowerType type : AllSuperPowers) ButtonOf(type)->RestoreFromSuperPowerSelectedState();
  if (newState != BoardState::SuperPowerSelected) return;
  // The board must have set SelectedSuperPower before it reports the new state, because the choice
  // is read here.
  if (SuperPowerUsageButton* button = ButtonOf(BoardManager::Instance()->SelectedSuperPower))
    button->PrepareForSuperPowerSelection();
}

void SuperPowerPanelController::OnSuperpowerButtonAnimationRequested(SuperPowerType superPowerType) {
  // An unknown type has to stop here, since the choice below takes anything that is neither tile
  // nor row for a column breaker.
  if (!ButtonOf(superPowerType)) return;
  const Particles& bursts = superPowerType == SuperPowerType::TileBreaker  ? tileBreakerButtonParticleSystems
                            : superPowerType == SuperPowerType::RowBreaker ? rowBreakerButtonParticleSystems
                                                                           : columnBreakerButtonParticleSystems;
  for (const auto& burst : bursts) {
    // A burst that is still running is stopped first, so that a quick second request plays it
    // anew.
    if (burst->IsPlaying()) burst->Stop();
    burst->Play();
  }
}
