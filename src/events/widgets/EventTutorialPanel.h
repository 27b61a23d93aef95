#pragma once
#include <vector>

#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// One step of an event tutorial. The delay counts from the start of the step before it.
struct EventTutorialAnimInfos {
  Ref<Object> panelToOpen;
  float duration = 0.3f, delay = 0;

  BOOST_DESCRIBE_CLASS(EventTutorialAnimInfos, (), (panelToOpen, duration, delay), (), ())
};

// The how-to-play overlay inside an event popup; its steps pop in one after the other. The template
// "events/TutorialPanel" has three steps.
class EventTutorialPanel : public Component {
 public:
  Engine::LocalisedText eventTitleLocalizedString;
  std::vector<Ref<Engine::Label>> eventNameTexts;
  std::vector<EventTutorialAnimInfos> rushEventTutorialAnimInfos;
  Ref<GenericButton> closeButton;
  Engine::Ease scaleAnimationCurve;

  virtual void Show(const Action<>& onCloseCallback = {});
  void Close();
  bool CloseIfShown();  // Returns whether it was. The back key closes the popup around it only with the next press.

  void OnCreated() override;
  void OnDisabled() override { _steps.Kill(); }

 private:
  Action<> _onCloseCallback;
  Engine::Sequence _steps;

  BOOST_DESCRIBE_CLASS(EventTutorialPanel, (Component),
                       (eventTitleLocalizedString, eventNameTexts, rushEventTutorialAnimInfos, closeButton,
                        scaleAnimationCurve),
                       (), ())
};
