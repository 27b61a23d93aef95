/*
 * Opens and closes the hint window on request signals and fills it with the next hint. The show
 * handler prepares the frame and opens the window, which then takes a hint type, looks up its
 * title and template, and copies the picture under its parent. The hide signal or the optional
 * timer closes it again. Closing removes the picture and runs the callback of whoever asked for
 * the window.
 */
#include "ui/level/hint/HintLoadingWindow.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Templates.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIWindow.h"
#include "ui/level/hint/HintLoadingSaveData.h"

namespace {

// The title and the picture of one hint.
struct HintLoadingInformation {
  HintType hintType = {};
  Engine::LocalisedText hintTitleLocalizedString;
  std::string resourceFilePath;  // of a template

  BOOST_DESCRIBE_CLASS(HintLoadingInformation, (), (hintType, hintTitleLocalizedString, resourceFilePath), (), ())
};

// Covers the whole screen with a gameplay hint while the game waits.
class HintLoadingWindow : public AWindowController<HintLoadingWindowProperties> {
 public:
  Ref<Engine::Label> hintTitleTextOuter, hintTitleTextInner;
  Ref<Object> hintParentTransform;
  // Needs an entry for each type that TakeNextHint can return. The first entry also stands in for
  // a type that is not found.
  std::vector<HintLoadingInformation> hintLoadingInformations;

  // Does nothing but answer, so the window does not close itself on the back key.
  bool OnBackKey() override { return true; }

 protected:
  // Also for a request that comes while the window is open: its time replaces the earlier one.
  void OnPropertiesSet() override {
    // The earlier timer would otherwise still close the window at its own time, even if the new
    // request has no time limit.
    CancelAutoClose();
    if (Properties().DisplayTime > 0)
      _autoHideDelayedCallId = Game::Common::Utils::DelayedCall(Properties().DisplayTime, {this, &UIWindow::UI_Close});
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    const HintLoadingInformation& hint = GetRandomHintLoadingInformation();
    _hintGo = Engine::Templates::Find(hint.resourceFilePath)->Copy(hintParentTransform.Get());
    // The copy takes over the layer of the window in place of the one its template had.
    _hintGo->SetLayer(GetObject().Layer(), true);
    hintTitleTextOuter->text = hintTitleTextInner->text = hint.hintTitleLocalizedString;
  }

  void On_UIClose() override {
    if (_hintGo) _hintGo->Destroy();
    Engine::Resources::ReleaseUnused();
    // The window may close before its time is up, and a timer left running could then close a
    // later showing.
    CancelAutoClose();
    // Taken out of the properties before it is called, so it cannot run twice, even if the
    // callback itself opens or closes this window.
    std::exchange(Properties().OnComplete, {})();
  }

 private:
  // -1 stands for no timer. The id is reset in the same step, so an old one is not used again.
  void CancelAutoClose() { MicroDelayedCall::Kill(std::exchange(_autoHideDelayedCallId, -1), false); }

  const HintLoadingInformation& GetRandomHintLoadingInformation() const {
    // This moves the saved order on by one, so it should be called once for each opening.
    const HintType type = HintLoadingSaveData::TakeNextHint();
    for (const HintLoadingInformation& hint : hintLoadingInformations)
      if (hint.hintType == type) return hint;
    Log::Error("No Hint Loading Information found for given hint type : {}", Engine::EnumName(type));
    // at() throws on an empty list, so at least one entry must be bound.
    return hintLoadingInformations.at(0);
  }

  Ref<Object> _hintGo;
  int _autoHideDelayedCallId = -1;

  using Base = AWindowController<HintLoadingWindowProperties>;
  BOOST_DESCRIBE_CLASS(HintLoadingWindow, (Base),
                       (hintTitleTextOuter, hintTitleTextInner, hintParentTransform, hintLoadingInformations), (), ())
};
ENGINE_COMPONENT(HintLoadingWindow);

void OnRequestShowHintLoadingWindow(UIFrame& frame, const std::shared_ptr<HintLoadingWindowProperties>& properties) {
  // Null properties are accepted and hide nothing. Properties built with defaults do hide the
  // frame, because this reason is the first value of the enum.
  if (properties && properties->HintLoadingReason == HintLoadingReason::LevelElementBundleLoadingWait) {
    frame.HideAll(true);
    frame.HideMainMenuScrollLayer();
  }
  Signals::Get<RequestMenuRewardsInterrupt>().Dispatch();
  frame.OpenWindow("HintLoadingWindow", properties);
}

const ScreenRoute OpenHintRoute = ScreenRoute::Handle<RequestShowHintLoadingWindow>(&OnRequestShowHintLoadingWindow);
const ScreenRoute CloseHintRoute = ScreenRoute::Close<RequestHideHintLoadingWindow>("HintLoadingWindow");

}  // namespace
