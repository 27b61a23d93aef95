/*
 * Shows either the level at which teams open or the button to join one, and raises an event when
 * that button is tapped.
 */
#include "social/teams/ui/TeamLockedPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "player/GlobalSaveData.h"
#include "social/teams/TeamRemoteSettings.h"

ENGINE_COMPONENT(TeamLockedPanel);

void TeamLockedPanel::OnCreated() {
  joinButton->Clicked.Add(this, [this] {
    // Hidden first, so a listener that calls Show leaves the panel visible.
    GetObject().SetActive(false);
    OnJoinButtonClickedAction.Raise();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Team, ClickButtonNames::Join);
  });
}

void TeamLockedPanel::Show() {
  const int level = GlobalSaveData::Level(), unlockLevel = TeamRemoteSettings::TeamUnlockLevel;
  const std::string text =
      Engine::Replace(unlockedsAtLocalizedString.Text(), "{[UnlockLevel]}", Engine::ToText(unlockLevel));
  for (const Ref<Engine::Label>& label : unlocksTexts) label->text = text;
  // With an unlock level of 20, level 19 sees the text, 20 the button and the arrow, 21 the button
  // alone.
  unlocksTextContainer->SetActive(level < unlockLevel);
  joinButtonContainer->SetActive(level >= unlockLevel);
  arrowGo->SetActive(level == unlockLevel);
  GetObject().SetActive(true);
}
