/*
 * Shows one booster as locked, free, unlimited for a time, ticked, counted or empty, and turns
 * taps into a selection or a signal. Initialize binds the booster data, and from then on
 * UpdateVisual derives the whole view from that data, the remote config and the player's level.
 * Taps, count changes and the countdown in OnFrame all lead back to UpdateVisual, so there is one
 * place that decides what is shown. The icon's pulse runs apart from this and ends when the
 * component is disabled.
 */
#include "ui/level/start/BoosterUIItem.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/Terms.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/Texts.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(BoosterUIItem);

void BoosterUIItem::OnCreated() {
  selectButton->Clicked.Add(this, &BoosterUIItem::OnButtonClicked);
  // The signal can arrive before Initialize has bound any data, which UpdateVisual would
  // dereference, hence the check of the pointer.
  Signals::Get<UIManagerBoosterCountsChangedSignal>().AddListener(this, [this](BoosterType type) {
    if (type == boosterType && _boosterData && IsEnabled()) UpdateVisual();
  });
  switch (boosterType) {
    case BoosterType::Rocket: return boosterIconTransform->GetTransform().SetLocalAngle(-45);
    case BoosterType::Bomb: return boosterIconTransform->GetTransform().SetLocalAngle(-15);
    case BoosterType::ColorBlaster: return boosterIconTransform->GetTransform().SetLocalAngle(-30);
  }
}

int BoosterUIItem::GetUnlockLevel() const {
  switch (boosterType) {
    case BoosterType::Rocket: return RemoteConfigs::BoosterRocketUnlockLevel;
    case BoosterType::Bomb: return RemoteConfigs::BoosterBombUnlockLevel;
    case BoosterType::ColorBlaster: return RemoteConfigs::BoosterColorBlasterUnlockLevel;
  }
  // Reached only by a type outside the three cases above.
  return 10;
}

std::string BoosterUIItem::TitleOfRow() {
  const Engine::Terms& terms = Engine::Terms::Current();
  // One unlocked booster is enough for the plain title. Otherwise the text names the rocket's
  // unlock level, which relies on the rocket being the first to unlock.
  for (const BoosterData* booster :
       {&GlobalSaveData::RocketBooster, &GlobalSaveData::BombBooster, &GlobalSaveData::ColorBlasterBooster})
    if (booster->isUnlocked) return terms.Text("LevelStart/Boosters");
  return Engine::Replace(terms.Text("LevelStart/LockedBoosters"), "{[BoosterUnlockLevel]}",
                         Engine::ToText(RemoteConfigs::BoosterRocketUnlockLevel));
}

void BoosterUIItem::Initialize(BoosterData& boosterData) {
  _boosterData = &boosterData;
  // Comes before UpdateVisual, which selects the booster again if it is free at this level. In the
  // other order a free booster would end up deselected.
  boosterData.Deselect();
  BoosterAnimSequence();
  UpdateVisual();
}

void BoosterUIItem::UpdateVisual() {
  const bool isUnlocked = _boosterData->isUnlocked;
  // The states exclude each other in the order free, timed, ticked. An unlocked booster that is
  // selected, has 3 pieces and is inside unlimited time shows the timer alone, without tick or
  // count. Being free holds on exactly the unlock level, and each refresh then selects the booster
  // again.
  const bool isFree = RemoteConfigs::FreeBoostersAtUnlock && GlobalSaveData::Level() == GetUnlockLevel();
  if (isFree) _boosterData->isSelected = true;
  const bool isTimed = isUnlocked && !isFree && _boosterData->IsInsideUnlimitedTime();
  const bool isTicked = isUnlocked && !isFree && !isTimed && _boosterData->isSelected;
  const bool isTaken = isFree || isTimed || isTicked;
  const int count = _boosterData->boosterCount;

  lockedImageGo->SetActive(!isUnlocked);
  boosterIconGo->SetActive(isUnlocked);
  freeContainerGo->SetActive(isFree);
  timedBoosterGo->SetActive(isTimed);
  checkboxObject->SetActive(isTicked);
  countObject->SetActive(isUnlocked && !isTaken && count > 0);
  plusObject->SetActive(isUnlocked && !isTaken && count <= 0);
  countText->text = Engine::ToText(count);
  selectedBgImageGo->SetActive(isTaken);
  frameImage->sprite = isTaken ? selectedFrameSprite : isUnlocked ? notSelectedFrameSprite : lockedFrameSprite;
  if (isTimed) WriteUnlimitedTime();
  selectButton->buttonId =
      Game::Common::Utils::GetButtonIDFromButtonClickType(isFree || isTicked ? ButtonClickType::ButtonUnClick
                                                          : isUnlocked       ? ButtonClickType::ButtonClick
                                                                             : ButtonClickType::LockedButtonClick);
}

void BoosterUIItem::WriteUnlimitedTime() {
  const auto exactly = _boosterData->UnlimitedUntil() - TimeManager::GetUtcTime();
  // Rounds down to whole seconds: with 59.6 s left the text is made from 59.
  const auto left = std::chrono::floor<std::chrono::seconds>(exactly);
  _timedBoosterUpdateTimer = std::min(1.0f, std::chrono::duration<float>(exactly).count());  // the end shows at once
  // The limit applies to the rounded value: 3599 s gets size 25, 3600 s gets 18.
  timedBoosterRemainingText->size = left < std::chrono::hours(1) ? 25 : 18;
  timedBoosterRemainingText->text = Game::Common::ToDisplayTime(static_cast<int>(left.count()));
}

void BoosterUIItem::OnFrame() {
  // The timer runs down only while the timed view is shown. UpdateVisual either rewrites the time,
  // which also sets the timer again, or hides the view once the time is over, which ends the
  // countdown.
  if (!timedBoosterGo->IsActive() || (_timedBoosterUpdateTimer -= Time::Delta()) >= 0) return;
  UpdateVisual();
}

void BoosterUIItem::OnButtonClicked() {
  using namespace UI::Popups::Booster;
  // The order of the checks matters: a locked booster reports its unlock level, a free or timed
  // one ignores the tap, and only then does an empty stock lead to the purchase signal instead of
  // a selection.
  if (!_boosterData->isUnlocked)
    return Signals::Get<LockedBoosterButtonClicked>().Dispatch(GetObject().SiblingIndex(), GetUnlockLevel());
  if (timedBoosterGo->IsActive() || freeContainerGo->IsActive()) return;  // the board places it anyway
  if (_boosterData->boosterCount < 1) return Signals::Get<BoosterUIItemPurchasePopSignal>().Dispatch(boosterType);
  _boosterData->isSelected = !_boosterData->isSelected;
  // Sent after the flip, so the button name tells the new state. The screen name comes from the
  // game state because the same toggle serves the start popup and the fail panel.
  TallymetricEventHelper::SendClickEvent(
      GameStatus::CurrentGameState == GameState::Menu ? GameScreenNames::LevelStartPopup : GameScreenNames::LevelFail,
      _boosterData->isSelected ? ClickButtonNames::BoosterSelect : ClickButtonNames::BoosterDeselect);
  UpdateVisual();
}

void BoosterUIItem::BoosterAnimSequence() {
  namespace Tweens = Engine::Tweens;
  // Initialize may run again on the same item. Without this, a second endless sequence would scale
  // the icon alongside the first.
  StopPulse();
  // With the default values one loop takes 0.5 + 0.25 + 0.075 + 4 = 4.825 seconds, and it repeats
  // until StopPulse kills it.
  _boosterIconScaleTweenSequence =
      Tweens::NewSequence()
          .AppendInterval(0.5f)
          .Append(Tweens::Scale(boosterIconTransform, scaleAmount, scaleUpTime).SetEase(bounceEase))
          .Append(Tweens::Scale(boosterIconTransform, 1, scaleDownTime).SetEase(bounceEase))
          .AppendInterval(delayBetweenLoops)
          .SetLoops(-1)
          .SetDelay(delayBetweenBoosters);
}

void BoosterUIItem::StopPulse() {
  // The tween has to go first, or it could overwrite the scale set next. The reset is needed
  // because a kill in mid-pulse would leave the icon enlarged.
  _boosterIconScaleTweenSequence.Kill();
  if (boosterIconTransform) boosterIconTransform->GetTransform().SetLocalScale(1);
}

// Enabling the item does not bring the pulse back; it starts again with the next Initialize.
void BoosterUIItem::OnDisabled() { StopPulse(); }
