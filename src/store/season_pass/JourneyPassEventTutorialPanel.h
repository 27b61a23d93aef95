/*
 * Declares a tutorial panel whose described members are bound from outside and filled by Show.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "events/widgets/EventTutorialPanel.h"

// Explains the season pass inside its popup.
class JourneyPassEventTutorialPanel : public EventTutorialPanel {
 public:
  Ref<Engine::Label> iconExplanationText, activationText;
  // Needs the placeholder {[JourneyPassEventName]}, or the season's name does not appear in the
  // text.
  Engine::LocalisedText activationLocalizedString;
  Ref<Engine::Image> sceneImage, iconImage;

  void Show(const Action<>& onCloseCallback = {}) override;

 private:
  BOOST_DESCRIBE_CLASS(JourneyPassEventTutorialPanel, (EventTutorialPanel),
                       (iconExplanationText, activationText, activationLocalizedString, sceneImage, iconImage), (), ())
};
