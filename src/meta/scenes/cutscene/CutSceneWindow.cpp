/*
 * Shows the cut scene window and answers the request for it. Loading begins when the window is
 * created, and playing begins once the controller is loaded and the window is visible, whichever
 * comes last. The skip button, the end of the timeline and a missing template all lead to
 * UI_Close, and closing cleans up and dispatches CutSceneClosed. The route dispatches that signal
 * itself if the scene was shown before, so the requester gets its answer either way.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/draw/Atlas.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "meta/scenes/cutscene/CutSceneController.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// The full-screen window that plays the opening story once, with a button to skip it.
class CutSceneWindow : public AWindowController<> {
 public:
  static constexpr const char* CutScenePath = "CutScene/CutsceneController";

  Ref<GenericButton> tapToSkipButton;
  Ref<Engine::CanvasGroup> skipGroup;  // fades the button's text, background and icon together
  float buttonDelay = 2;
  Ref<Object> cutSceneControllerParentTransform;

  void Test() { OpenRequest.Raise(*this); }

  void OnCreated() override {
    AWindowController::OnCreated();
    tapToSkipButton->Clicked.Add(this, &UIWindow::UI_Close);
    HideSkipButton();
    if (!MetaSceneSaveData::IsCutsceneShown()) StartLoading();
  }

 protected:
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    if (_cutSceneController) return StartPlayingCutScene();
    if (_loading) return;
    Log::Error("CutScene Loading is started although CutSceneWindow is opened !");
    StartLoading();
  }

  void On_UIClose() override {
    // A load still pending would otherwise create the controller after the window has closed.
    _loading.Kill();
    HideSkipButton();
    // The member is emptied first, and Stop keeps OnPlayableFinished from closing the window a
    // second time.
    if (const Ref<CutSceneController> controller = std::exchange(_cutSceneController, nullptr)) {
      controller->Stop();
      controller->GetObject().SetActive(false);  // or this frame would load its pictures again
      controller->GetObject().Destroy();
      Engine::Resources::ReleaseUnused();
      for (const char* folder : {"scenes/story", "scenes/plain"}) Engine::Atlas::Get().Unload(folder);
    }
    // When IsReloadDestroy is set, the scene is not marked as shown here, so a later request can
    // still play it.
    if (!GameStatus::IsReloadDestroy) MetaSceneSaveData::SetIsCutsceneShown(true);
    MetaSceneLandingConfiguration::CheckForLevelValidation();
    Signals::Get<CutSceneClosed>().Dispatch();
  }

 private:
  void StartLoading() { _loading = Engine::Tweens::Call(0, this, &CutSceneWindow::OnCutSceneLoadingCompleted); }

  void OnCutSceneLoadingCompleted() {
    Log::Info("OnCutSceneLoadingCompleted !");
    const Ref<Object> loaded = Engine::Templates::Find(CutScenePath);
    if (!loaded) return UI_Close();
    _cutSceneController = loaded->Copy(cutSceneControllerParentTransform.Get()).Get<CutSceneController>();
    _cutSceneController->OnPlayableFinished.Add(this, &UIWindow::UI_Close);
    // If the window is not visible yet, On_UIOPen finds the controller and starts the play.
    if (IsVisible()) StartPlayingCutScene();
  }

  void StartPlayingCutScene() {
    Log::Info("StartPlayingCutScene called !");
    _cutSceneController->Play();
    // The button's object becomes active only when the delay is over: with a delay of 2 it appears
    // at second 2 and is fully opaque at second 3.
    _buttonFade = Engine::Tweens::Fade(*skipGroup, 1, 1).SetDelay(buttonDelay).OnStart(this, [this] {
      tapToSkipButton->GetObject().SetActive(true);
    });
  }

  void HideSkipButton() {
    // Without this a fade still waiting for its delay would switch the button on again.
    _buttonFade.Kill();
    tapToSkipButton->GetObject().SetActive(false);
    skipGroup->alpha = 0;
  }

  Ref<CutSceneController> _cutSceneController;
  Engine::Tween _loading, _buttonFade;

  BOOST_DESCRIBE_CLASS(CutSceneWindow, (AWindowController<>),
                       (tapToSkipButton, skipGroup, buttonDelay, cutSceneControllerParentTransform, Test), (), ())
};
ENGINE_COMPONENT(CutSceneWindow);

const ScreenRoute CutSceneRoute = ScreenRoute::Handle<ShowCutSceneRequested>([](UIFrame& frame) {
  Log::Info("OnShowCutSceneRequested called !");
  if (MetaSceneSaveData::IsCutsceneShown())
    Signals::Get<CutSceneClosed>().Dispatch();
  else
    frame.ShowScreen("CutSceneWindow");
});

}  // namespace
