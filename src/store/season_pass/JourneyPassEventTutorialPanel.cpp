/*
 * Fills the tutorial panel with the name, explanation and pictures of the current season whenever
 * it is shown. The base class runs first with the close callback, and the season's own texts and
 * sprites are then set on top.
 */
#include "store/season_pass/JourneyPassEventTutorialPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "store/season_pass/JourneyPassEventManager.h"

ENGINE_COMPONENT(JourneyPassEventTutorialPanel);

void JourneyPassEventTutorialPanel::Show(const Action<>& onCloseCallback) {
  EventTutorialPanel::Show(onCloseCallback);
  const std::string name = JourneyPassEventManager::GetJourneyPassEventName();
  const auto& theme = JourneyPassEventManager::Instance()->GetCurrentJourneyPassEventMetaInformation();
  // With the name "Space", "Activate {[JourneyPassEventName]}" becomes "Activate Space".
  activationText->text = Engine::Replace(activationLocalizedString.Text(), "{[JourneyPassEventName]}", name);
  iconExplanationText->text = theme.eventTutorialIconExplanation.Text();
  sceneImage->sprite = theme.headerSprite;
  iconImage->sprite = theme.eventIconSprite;
  for (const Ref<Engine::Label>& text : eventNameTexts) text->text = name;
}
