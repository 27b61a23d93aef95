#include "events/framework/AEventButton.h"

#include "app/game/GameManager.h"
#include "foundation/signals/MainMenuSignals.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

void AEventButton::OnCreated() {
  genericButton->Clicked.Add(this, &AEventButton::OnGenericButtonClicked);
  AddListeners();
}

void AEventButton::CheckForShow() {
  if (GameManager::CurrentGameState != GameState::Menu) return;
  const bool wasActive = _isActive;
  IBaseEventManager* manager = BaseEventManager();
  if (manager && manager->CanShowInMainMenu(EventButtonShowType::Normal)) {
    Show(EventButtonShowType::Normal);
    UpdateView();
  } else {
    Hide();
  }
  if (wasActive != _isActive) ActiveStateChanged();
}

void AEventButton::Show(EventButtonShowType eventButtonShowType) {
  _isActive = true;
  _showType = eventButtonShowType;
  GetObject().SetActive(true);
}

void AEventButton::Hide() {
  _isActive = false;
  GetObject().SetActive(false);
}

float AEventButton::GetFloatingEventButtonPriority() const {
  using Settings = MainMenuFloatingButtonRemoteSettings;
  const IBaseEventManager* manager = BaseEventManager();
  if (!manager) return 1;
  const auto priority = static_cast<float>(Settings::GetFloatingButtonPriority(manager->GetManagerIdentifierName()));
  if (exclamationSignRT->IsSetActive()) return priority * Settings::FloatingOrderTriggerMultiplier;
  return _showType == EventButtonShowType::Foreshadow ? priority * Settings::FloatingOrderForeshadowMultiplier
                                                      : priority;
}

void AEventButton::ChangeCanvasOverridingState(bool shouldOverrideSorting) {
  if (canvas) canvas->SetOverridesSorting(shouldOverrideSorting);
}

void AEventButton::ChangeExclamationSignState(bool showExclamationSign) {
  if (exclamationSignRT->IsSetActive() == showExclamationSign) return;
  exclamationSignRT->SetActive(showExclamationSign);
  Signals::Get<AEventButtonExclamationStateChanged>().Dispatch();
}
