/*
 * Drives one super power button: its look by lock and count, its selected and tutorial looks, and
 * what a click does. Signals for counts and icon visibility carry a super power type, and the
 * button ignores those meant for another. UpdateValue settles the lock flag that the click handler
 * and the click type read later, so it has to run before they can follow the player's progress.
 * The panel controller prepares the button when a selection begins and restores it when the player
 * has control again.
 */
#include "ui/level/super_powers/SuperPowerUsageButton.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Texts.h"
#include "guidance/tutorials/TutorialType.h"
#include "player/BoosterUtils.h"
#include "player/SuperPowerSaveData.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(SuperPowerUsageButton);

namespace {
// The points from which the row and column icons glide back to their place.
constexpr Vec3 RowIconReturnOffset{-200, 0, 0}, ColumnIconReturnOffset{0, -150, 0};
constexpr float IconReturnDuration = 0.5f;
}  // namespace

void SuperPowerUsageButton::OnCreated() {
  button->Clicked.Add(this, &SuperPowerUsageButton::OnButtonClicked);
  Signals::Get<SuperPowerCountUpdatedSignal>().AddListener(this, &SuperPowerUsageButton::UpdateValue);
  Signals::Get<TutorialStateChanged>().AddListener(this,
                                                   &SuperPowerUsageButton::TutorialManager_OnTutorialStateChanged);
  Signals::Get<LevelLoaded>().AddListener(this, &SuperPowerUsageButton::OnLevelLoaded);
  Signals::Get<RequestChangeSuperPowerButtonImageVisibility>().AddListener(
      this, &SuperPowerUsageButton::OnRequestChangeTileBreakerButtonImageVisibility);
}

void SuperPowerUsageButton::OnLevelLoaded() {
  backgroundImage->sprite = ForSkin(CurrentSkin(), normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite);
  buttonInnerImage->color = ForSkin(CurrentSkin(), buttonInnerImageNormalLevelColor, buttonInnerImageHardLevelColor,
                                    buttonInnerImageVeryHardLevelColor);
  // Clears what the last level may have left behind: a selected look, or an icon still hidden by a
  // launch.
  RestoreFromSuperPowerSelectedState();
  ShowIcon(true);
}

// An unlocked button with an amount of 3 shows the circle and the text 3; with 0 the plus takes
// the circle's place. A locked button shows the lock and has its text emptied.
void SuperPowerUsageButton::UpdateValue(SuperPowerType updatedSuperPowerType, int amount) {
  if (updatedSuperPowerType != superPowerType) return;
  _isLocked = !SuperPowerSaveData::IsSuperPowerTypeUnlocked(superPowerType);
  freeImageGo->SetActive(false);
  tutorialArrowImageGo->SetActive(false);
  lockedImageGo->SetActive(_isLocked);
  iconContainerGo->SetActive(!_isLocked);
  circleImageGo->SetActive(!_isLocked && amount > 0);
  plusGo->SetActive(!_isLocked && amount == 0);
  countText->text = _isLocked ? std::string() : Engine::ToText(amount);
  // Must follow the update of _isLocked, which turns the requested type into the locked one.
  SetClickType(ButtonClickType::ButtonClick);
  // The lines below undo the raised canvas and the disabled click that PrepareForTutorial may have
  // left; a locked button keeps both as they are.
  if (_isLocked) return;
  ArrangeCanvasSorting(false);
  button->interactable = true;
}

// Step 1 shows the arrow and the free mark and accepts a click. In another step the button is
// still raised above the popups but does not react.
void SuperPowerUsageButton::PrepareForTutorial(int tutorialStep) {
  countText->text.clear();
  backgroundImage->SetOn(false);
  for (const auto& part : {lockedImageGo, plusGo, circleImageGo}) part->SetActive(false);
  tutorialArrowImageGo->SetActive(tutorialStep == 1);
  freeImageGo->SetActive(tutorialStep == 1);
  button->interactable = tutorialStep == 1;
  ArrangeCanvasSorting(true);
}

void SuperPowerUsageButton::PrepareForSuperPowerSelection() {
  backgroundImage->SetOn(false);
  superPowerSelectedFxGo->SetActive(true);
  ArrangeCanvasSorting(true);
  SetClickType(ButtonClickType::ButtonClick);
}

// Undoes the look set by PrepareForSuperPowerSelection. The panel calls it for all three buttons,
// so it must also suit one that was not selected.
void SuperPowerUsageButton::RestoreFromSuperPowerSelectedState() {
  backgroundImage->SetOn(true);
  superPowerSelectedFxGo->SetActive(false);
  ArrangeCanvasSorting(false);
  SetClickType(ButtonClickType::ButtonUnClick);
}

// Despite the parameter's name, a selection raises the canvas this way too.
void SuperPowerUsageButton::ArrangeCanvasSorting(bool forTutorial) {
  canvas->order = forTutorial ? ConstantsManager::SortingOrders().rightAbovePopups : 0;
  canvas->SetOverridesSorting(forTutorial);
}

// The lock wins over the type that is passed in, so callers need not check it.
void SuperPowerUsageButton::SetClickType(ButtonClickType typeWhenUnlocked) {
  button->buttonId = Game::Common::Utils::GetButtonIDFromButtonClickType(_isLocked ? ButtonClickType::LockedButtonClick
                                                                                   : typeWhenUnlocked);
}

// A tutorial of another type turns the button off while it runs and on again afterwards. In a
// super power tutorial PrepareForTutorial decides instead.
void SuperPowerUsageButton::TutorialManager_OnTutorialStateChanged(bool status, TutorialType tutorialType) {
  if (tutorialType != TutorialType::SuperPower) button->interactable = !status;
}

void SuperPowerUsageButton::OnButtonClicked() {
  BoardManager& board = *BoardManager::Instance();
  // Deselecting is the starting value, since the last branch sets no name of its own.
  const char* clickName = ClickButtonNames::SuperPowerDeselect;
  // The lock is tested first, so a locked button only explains its unlock level and leaves the
  // board alone.
  if (_isLocked) {
    clickName = ClickButtonNames::SuperPowerLocked;
    const std::string level = Engine::ToText(Game::Common::Utils::GetSuperPowerUnlockLevel(superPowerType));
    ShowInfoDialog(Engine::Replace(unlockedLocalizedString.Text(), "{[WinStreakUnlockLevel]}", level));
  } else if (board.BoardState != BoardState::SuperPowerSelected) {
    clickName = ClickButtonNames::SuperPowerSelect;
    // Only announces the choice. The look changes later, when the panel controller hears of the
    // board's new state.
    Signals::Get<SuperPowerPanelButtonClickSignal>().Dispatch(superPowerType);
  } else if (board.SuperPowers.CanCloseSuperPowerPanel()) {
    // Both signals go out before the board is told to drop the selection, so their listeners run
    // ahead of that step.
    Signals::Get<ToggleHighlighterSignal>().Dispatch(false, nullptr);
    Signals::Get<SuperPowerExitSignal>().Dispatch();
    board.SuperPowers.SuperPowerDeSelected();
  }
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Gameplay, clickName);
}

// Stops a running glide and puts the container back at its origin, so an interrupted return cannot
// leave the icon out of place. The children are switched and not the container, whose own active
// state shows the lock in UpdateValue.
void SuperPowerUsageButton::ShowIcon(bool isShown) {
  Engine::Tweens::Kill(iconContainerGo.Get());
  iconContainerGo->GetTransform().SetLocalPosition({});
  for (int i = 0; i < iconContainerGo->ChildCount(); ++i) iconContainerGo->Child(i).SetActive(isShown);
  // Hidden whether the icon is shown or not; PlayRowBreakerLaunch runs after this and turns the
  // skeleton on when it is needed.
  if (rowBreakerUISkeleton) rowBreakerUISkeleton->GetObject().SetActive(false);
}

// False hides the icon and plays the launch if the button has one. True shows the icon again, and
// for a row or column breaker lets it glide home in half a second, from -200 on x or -150 on y.
void SuperPowerUsageButton::OnRequestChangeTileBreakerButtonImageVisibility(SuperPowerType superPowerTypeToChange,
                                                                            bool value) {
  if (superPowerTypeToChange != superPowerType) return;
  ShowIcon(value);
  if (!value) return PlayRowBreakerLaunch();
  if (superPowerType == SuperPowerType::TileBreaker) return;  // the hammer has flown back by itself
  // ShowIcon has just set the position to the origin, so the offset must come after it, or the
  // glide would start where it ends.
  iconContainerGo->GetTransform().SetLocalPosition(
      superPowerType == SuperPowerType::RowBreaker ? RowIconReturnOffset : ColumnIconReturnOffset);
  Engine::Tweens::MoveLocal(iconContainerGo, {}, IconReturnDuration).SetEase(Engine::Ease::OutCirc);
}

void SuperPowerUsageButton::PlayRowBreakerLaunch() {
  // The skeleton is optional, and a button without it simply has no launch animation.
  if (!rowBreakerUISkeleton) return;
  rowBreakerUISkeleton->GetObject().SetActive(true);
  // Old tracks are cleared so that a repeated launch starts from the beginning.
  rowBreakerUISkeleton->ClearTracks();
  rowBreakerUISkeleton->timeScale = ConstantsManager::UIAnimationConstants().rowBreakerUISpineAnimationTimeScale;
  // The callback hides the skeleton at the end, so the launch needs no further signal to clean up
  // after itself.
  rowBreakerUISkeleton->Play(rowBreakerUISkeletonAnimation).OnComplete(this, [this] {
    rowBreakerUISkeleton->GetObject().SetActive(false);
  });
  rowBreakerUISkeleton->Advance(0);
}
