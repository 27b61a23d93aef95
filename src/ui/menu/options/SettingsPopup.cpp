/*
 * Connects the buttons of a small panel and shows or hides it through its canvas group, while its
 * object stays active.
 */
#include "ui/menu/options/SettingsPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasGroup.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/consent/DataCollectionManager.h"

ENGINE_COMPONENT(SettingsPopup);

void SettingsPopup::OnCreated() {
  closeButton->Clicked.Add(this, &SettingsPopup::Hide);
  termsOfUseButton->Clicked.Add(this, &DataCollectionManager::OpenTermsOfUsePage);
  privacyPolicyButton->Clicked.Add(this, &DataCollectionManager::OpenPrivacyPolicyPage);
}

void SettingsPopup::Show() {
  // Read at each showing, as the setting may have changed since the last one.
  vibrationToggle->SetChecked(GlobalSaveData::_isVibrationEnabled);
  SetShown(true);
}

void SettingsPopup::SetShown(bool isShown) {
  Engine::CanvasGroup& group = *GetObject().Get<Engine::CanvasGroup>();
  group.alpha = isShown ? 1 : 0;
  // Transparency alone would leave an invisible panel that still takes touches.
  _isShown = group.interactable = group.takesTouches = isShown;
}
