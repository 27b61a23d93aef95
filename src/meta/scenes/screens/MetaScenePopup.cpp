/*
 * Opens on RequestMetaScenePopup and asks by signal for a scene to be played under
 * metaSceneParent. The scene record travels in the properties: it supplies the background, goes
 * out with the request, and is taken back at closing to be unloaded if needed. The close button
 * stays hidden until the player of the scene calls back.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/screens/MetaScenePopupProperties.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// Replays a finished scene from the diary on the whole screen. The close button appears when the replay has ended.
class MetaScenePopup : public AWindowController<MetaScenePopupProperties> {
 public:
  Ref<GenericButton> closeButton;
  Ref<Object> metaSceneParent;
  Ref<Engine::Image> background;

  // Works during the replay too, while the close button is still hidden.
  bool OnBackKey() override {
    UI_Close();
    return true;
  }

 protected:
  void AddListeners() override { closeButton->Clicked.Add(this, &UIWindow::UI_Close); }

  void OnPropertiesSet() override {
    // Must happen before On_UIOPen, which can show the button at once.
    closeButton->GetObject().SetActive(false);
    if (const auto& scene = Properties().metaSceneInformation) background->sprite = scene->backgroundSprite;
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // With no record nothing is requested, so no callback would ever bring the button up.
    if (!Properties().metaSceneInformation) return ShowCloseButton();
    Signals::Get<RequestDiaryPanelMetaScene>().Dispatch(Properties().metaSceneInformation,
                                                        {this, &MetaScenePopup::ShowCloseButton}, metaSceneParent);
  }

  void On_UIClose() override {
    // Empties the property so that it no longer shares ownership of the record, while the local
    // keeps the record alive through the unload call.
    const auto scene = std::exchange(Properties().metaSceneInformation, nullptr);
    if (Properties().mustBeUnloaded) MetaSceneManager::Instance()->UnLoadMetaScene(scene);
  }

 private:
  void ShowCloseButton() {
    closeButton->GetObject().SetActive(true);
    Engine::Tweens::Scale(closeButton->GetObject(), 1, 0.25f).From(Vec3()).SetEase(Engine::Ease::OutBack);
  }

  using Base = AWindowController<MetaScenePopupProperties>;
  BOOST_DESCRIBE_CLASS(MetaScenePopup, (Base), (closeButton, metaSceneParent, background), (), ())
};
ENGINE_COMPONENT(MetaScenePopup);

const ScreenRoute ScenePopupRoute = ScreenRoute::Open<RequestMetaScenePopup>("MetaScenePopup");

}  // namespace
