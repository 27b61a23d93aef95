/*
 * Fills the start popup of a level each time it opens and reacts to its buttons and signals.
 * On_UIOPen draws each section from saved progress and the remote config, and then may start a
 * tutorial. Both tutorials pair a delayed tween with an input block: the tween releases the block
 * when it gets that far, and OnDisabled releases it when the popup goes away sooner. The streak
 * bar, its text and the gift picture share one count from ShownWinStreak, so they agree with each
 * other.
 */
#include "ui/level/start/LevelStartPopup.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(LevelStartPopup);

bool LevelStartPopup::IsWinStreakUnlocked() { return GlobalSaveData::Level() >= RemoteConfigs::WinStreakUnlockLevel; }

// The saved streak is cut to the range from 0 to the configured maximum: with a maximum of 3, a
// saved 5 shows as 3. The upper limit is applied first, so even a negative maximum ends as 0.
int LevelStartPopup::ShownWinStreak() {
  if (!IsWinStreakUnlocked()) return 0;
  return std::max(0, std::min(GlobalSaveData::_boosterWinStreakCount, RemoteConfigs::MaxWinStreakCount));
}

void LevelStartPopup::AddListeners() {
  ALevelStartPopup::AddListeners();
  // The signal's value goes straight to the canvas, so a sender can lift the booster row without
  // knowing this popup.
  Signals::Get<RequestLevelStartPopupBoosterContainerCanvasOverriding>().AddListener(
      boosterSelectionContainerCanvas.Get(), &Engine::Canvas::SetOverridesSorting);
  Signals::Get<RequestUpdateDoubleBoost>().AddListener(this, &LevelStartPopup::UpdateDoubleBoostIndicator);
  winStreakInfoButton->Clicked.Add(this, &LevelStartPopup::OnWinStreakInfoButtonClicked);
  winStreakOneTimeInfoButton->Clicked.Add(this, &LevelStartPopup::OnWinStreakInfoButtonClicked);
  winStreakOneTimeInfoButton->GetObject().SetActive(!TutorialSaveData::IsWinStreakTutorialShown());
  doubleRewardTooltipButton->Clicked.Add(doubleRewardToolTip.Get(), &DoubleRewardToolTip::ShowWithScaleAnimation);
}

// Two steps depend on earlier ones. The win streak tutorial may raise the count and redraw what
// AdjustWinStreakActions drew, and the booster tutorial locks the buttons that AdjustBoosterItems
// has just unlocked. Swapping either pair would undo the tutorial's part.
void LevelStartPopup::On_UIOPen() {
  ALevelStartPopup::On_UIOPen();
  goals->Show();
  doubleBoosterIndicator->SetActive(DoubleRewardsManager::IsDoubleRewardsActive());
  doubleRewardToolTip->GetObject().SetActive(false);
  WriteDoubleBoostTime();
  AdJustHardnessText();
  AdjustBoosterItems();
  AdjustWinStreakActions();
  CheckForWinStreakTutorial();
  CheckForBoosterUnlockedTutorial();
  AdjustLevelHardnessBackground();
  lockedBoosterTooltip->Hide();
  AdjustLayout();
}

// A tutorial that is cut short must leave neither its input block nor its lifted canvas behind.
void LevelStartPopup::OnDisabled() {
  // The tweens are killed before the clean-up, so that no delayed call can lift the canvas again
  // afterwards.
  _winStreakTutorial.Kill();
  _winStreakBlock.Set(false);
  _boosterTutorial.Kill();
  _boosterBlock.Set(false);
  if (winStreakCanvas) winStreakCanvas->SetOverridesSorting(false);
}

void LevelStartPopup::AdJustHardnessText() {
  const LevelSkin skin = CurrentSkin();
  basePopupHeaderRT->GetRect().SetAnchoredPosition(
      {0, ForSkin(skin, normalLevelHeaderPosY, hardLevelHeaderPosY, veryHardLevelHeaderPosY)});
  levelHardnessBG->GetObject().SetActive(skin != LevelSkin::Normal);
  // Anything but Hard takes the very hard picture and label. On a normal level that picture stays
  // unseen, because its object was switched off above.
  const bool isHard = skin == LevelSkin::Hard;
  levelHardnessBG->sprite = isHard ? levelHardnessBGHardSprite : levelHardnessBGVeryHardSprite;
  levelHardnessLabelSkewText->text = isHard ? hardLevelHardnessLocalizedString : veryHardLevelHardnessLocalizedString;
}

void LevelStartPopup::AdjustLevelHardnessBackground() {
  ApplySprite(popupBackgroundSpriteRenderer,
              ForSkin(CurrentSkin(), normalLevelPopupBg, hardLevelPopupBg, veryHardLevelPopupBg));
}

void LevelStartPopup::AdjustBoosterItems() {
  boostersTitle->text = BoosterUIItem::TitleOfRow();
  rocketBoosterUIItem->Initialize(GlobalSaveData::RocketBooster);
  bombBoosterUIItem->Initialize(GlobalSaveData::BombBooster);
  colorBlasterBoosterUIItem->Initialize(GlobalSaveData::ColorBlasterBooster);
  // Also frees buttons that a booster tutorial left locked: when OnDisabled kills its tween, the
  // call that would have unlocked them never comes.
  AdjustButtonInteractable(true);
}

void LevelStartPopup::AdjustButtonInteractable(bool interactable) {
  basePopupController->ChangeButtonInteractableStates(interactable);
  for (const auto& item : {rocketBoosterUIItem, bombBoosterUIItem, colorBlasterBoosterUIItem})
    item->selectButton->interactable = interactable;
}

void LevelStartPopup::AdjustWinStreakActions() {
  const bool isUnlocked = IsWinStreakUnlocked();
  const int count = ShownWinStreak(), most = RemoteConfigs::MaxWinStreakCount;
  winStreakProgressBarSections->SetActive(isUnlocked);
  winStreakGiftImage->GetObject().SetActive(isUnlocked);
  winStreakInfoButton->GetObject().SetActive(isUnlocked);
  winStreakUnlocksAtText->GetObject().SetActive(!isUnlocked);
  winStreakUnlocksAtText->text = Engine::Replace(winStreakUnlockLocalizedString.Text(), "{[WinStreakUnlockLevel]}",
                                                 Engine::ToText(RemoteConfigs::WinStreakUnlockLevel));
  // A maximum of 0 gives an empty bar instead of a division by zero. The cast keeps the fraction:
  // 2 of 5 fills 0.4, where whole numbers would give 0.
  slicedFillImage->SetFillAmount(most > 0 ? static_cast<float>(count) / most : 0);
  fillText->text = isUnlocked ? Format("{}/{}", count, most) : "";
  // A streak longer than the list keeps the last picture: with 4 pictures, a count of 5 takes
  // index 3. The list needs at least one picture, also while the streak is locked.
  winStreakGiftImage->sprite = winStreakGifSprites.at(std::min<std::size_t>(count, winStreakGifSprites.size() - 1));
}

// The streak row, the contents and the frame switch on the same test, as their positions and
// heights are tuned to fit together.
void LevelStartPopup::AdjustLayout() {
  const bool hasStreak = IsWinStreakUnlocked();
  winStreakTransform->SetActive(hasStreak);
  Engine::RectTransform& contents = contentsTransform->GetRect();
  contents.SetAnchoredY(hasStreak ? withWinStreakExtraContentBgYPos : withoutWinStreakExtraContentBgYPos);
  contents.SetHeight(hasStreak ? withWinStreakExtraContentHeight : withoutWinStreakExtraContentHeight);
  SetFrameRect(hasStreak ? withWinStreakStartPopupYPos : withoutWinStreakStartPopupYPos,
               hasStreak ? withWinStreakStartPopupHeight : withoutWinStreakStartPopupHeight);
}

void LevelStartPopup::CheckForWinStreakTutorial() {
  // The level must match exactly, so a player who is already past the unlock level does not get
  // this tutorial.
  if (GlobalSaveData::Level() != RemoteConfigs::WinStreakUnlockLevel || TutorialSaveData::IsWinStreakTutorialShown())
    return;
  if (GlobalSaveData::_boosterWinStreakCount == 0) {  // the tutorial shows a filled section
    // The count changes in the saved data, not just on screen. The bar was already drawn with 0,
    // hence the second draw.
    GlobalSaveData::IncreaseWinStreakCount();
    AdjustWinStreakActions();
  }
  // The canvas stays lifted after the sequence has ended. A click on an info button lowers it, or
  // else OnDisabled does.
  const auto liftAndExplain = [this] {
    winStreakCanvas->sortingLayer = Engine::SortingLayer::UI;
    winStreakCanvas->SetOverridesSorting(true);
    Signals::Get<WinStreakTutorialRequested>().Dispatch();
  };
  // Input is blocked for 1 second in all; the explanation starts halfway, at 0.5 seconds, so the
  // player cannot tap while it appears.
  _winStreakTutorial = Engine::Tweens::NewSequence().InsertCall(0.5f, this, liftAndExplain).InsertCall(1, this, [this] {
    _winStreakBlock.Set(false);
  });
  _winStreakBlock.Set(true);
}

void LevelStartPopup::CheckForBoosterUnlockedTutorial() {
  // An unfinished remote config holds the tutorial back as well. It can still come at a later
  // opening on the same level.
  if (GlobalSaveData::Level() != RemoteConfigs::BoosterRocketUnlockLevel ||
      TutorialSaveData::_isBoosterTutorialCompleted || !MarketingSDK::RemoteConfig().IsLoadingCompleted())
    return;
  AdjustButtonInteractable(false);
  // Completion is saved only when this call runs. A popup that goes away within the 0.3 seconds
  // leaves the tutorial due for its next opening.
  _boosterTutorial = Engine::Tweens::Call(0.3f, this, [this] {
    _boosterBlock.Set(false);
    AdjustButtonInteractable(true);
    Signals::Get<RequestBoosterTutorialSignal>().Dispatch();
    TutorialSaveData::SetBoosterTutorialCompleted();
  });
  _boosterBlock.Set(true);
}

void LevelStartPopup::WriteDoubleBoostTime() {
  const std::chrono::seconds left(DoubleRewardsManager::DoubleRewardsRemainingTime());
  doubleBoostTimerText->text =
      DoubleRewardsManager::IsDoubleRewardsActive() ? Game::Common::ToDisplayTimeWithDay(left, -1) : "";
}

void LevelStartPopup::UpdateDoubleBoostIndicator() {
  // The signal can arrive while the popup is hidden, and then there is nothing to refresh.
  if (!GetObject().IsActive()) return;
  // The indicator goes with one second left, so with 2 remaining the text is still rewritten and
  // with 1 it disappears.
  if (DoubleRewardsManager::DoubleRewardsRemainingTime() <= 1)  // 0 when it has ended in the background
    doubleBoosterIndicator->SetActive(false);
  else
    WriteDoubleBoostTime();
}

void LevelStartPopup::OnWinStreakInfoButtonClicked() {
  Signals::Get<WinStreakInfoClicked>().Dispatch();
  UIFrameHelper::UIFrame->OpenWindow("WinStreak_Info_PopUp_New");
  // Undoes the lift from the tutorial. Otherwise the streak could stay drawn above the window that
  // was just opened.
  winStreakCanvas->sortingLayer = Engine::SortingLayer::Default;
  winStreakCanvas->SetOverridesSorting(false);
  winStreakOneTimeInfoButton->GetObject().SetActive(false);
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopup, ClickButtonNames::WinstreakInfoButton);
}
