/*
 * Opens a tutorial whose panels scale up on a shared timeline, and runs the caller's callback on
 * closing. Every opening rebuilds the sequence from the step list.
 */
#include "events/widgets/EventTutorialPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Tweens.h"
#include "guidance/haptics/HapticManager.h"

ENGINE_COMPONENT(EventTutorialPanel);

void EventTutorialPanel::OnCreated() { closeButton->Clicked.Add(this, &EventTutorialPanel::Close); }

void EventTutorialPanel::Show(const Action<>& onCloseCallback) {
  _onCloseCallback = onCloseCallback;
  for (const Ref<Engine::Label>& name : eventNameTexts) name->text = eventTitleLocalizedString;
  GetObject().SetActive(true);
  _steps.Kill();
  _steps = Engine::Tweens::NewSequence();
  float start = 0;
  for (const EventTutorialAnimInfos& step : rushEventTutorialAnimInfos) {
    const Ref<Object> panel = step.panelToOpen;
    // Hidden and shrunk again, so a second showing replays the step from its start.
    panel->SetActive(false);
    panel->GetTransform().SetLocalScale(0.0f);
    // Delays add up but durations do not: delays of 0.1, 0.2 and 0.3 start the steps at 0.1, 0.3
    // and 0.6.
    start += step.delay;
    _steps.InsertCall(start, this, [panel] { panel->SetActive(true); });
    _steps.Insert(start, Engine::Tweens::Scale(panel, 1, step.duration).SetEase(scaleAnimationCurve));
  }
}

void EventTutorialPanel::Close() {
  // Emptied before it runs, so a callback that shows the panel again keeps its new callback.
  std::exchange(_onCloseCallback, {})();
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
  GetObject().SetActive(false);
}

bool EventTutorialPanel::CloseIfShown() {
  if (!GetObject().IsActive()) return false;
  Close();
  return true;
}
