/*
 * Shows the popup for a finished scene when RequestMetaSceneCompletedPopup is sent. Opening it
 * animates the title, restarts the fireworks and the skeleton, and locks the continue button until
 * the caption has grown to full size. Closing it runs the action that came with the request, which
 * the route carries over in the popup's properties.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/TextReveal.h"
#include "meta/scenes/MetaSceneManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/motion/FireworkShow.h"

namespace {

// What the scene-completed popup is opened with.
class MetaSceneCompletedPopupProperties : public WindowProperties {
 public:
  explicit MetaSceneCompletedPopupProperties(Action<> onClose = {}) : OnCloseAction(std::move(onClose)) {}

  Action<> OnCloseAction;
};

// Celebrates a finished scene with fireworks.
class MetaSceneCompletedPopup : public AWindowController<MetaSceneCompletedPopupProperties> {
 public:
  Ref<Engine::Label> chapterCompletedOuterText, chapterCompletedInnerText;
  static constexpr Engine::Note Notes[] = {{"chapterCompletedOuterText", Engine::MayBeUnbound}};
  Ref<GenericButton> tapToContinueButton;
  Ref<Object> tapToContinueText;
  Engine::LocalisedText metaSceneCompletedLocalizedString;
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animationReferenceAsset;
  Engine::Curve skewCurve, rotCurve;
  Ref<FireworkShow> fireworks;

  // Follows the lock of the button, so the back key cannot skip the opening. It returns true even
  // when nothing is closed.
  bool OnBackKey() override {
    if (tapToContinueButton->interactable) UI_Close();
    return true;
  }

 protected:
  void AddListeners() override { tapToContinueButton->Clicked.Add(this, &UIWindow::UI_Close); }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    AnimateTitle();
    fireworks->Restart();

    // Locked before the tween starts. A tween left from an earlier opening is killed, because its
    // end would unlock the button too soon.
    tapToContinueButton->interactable = false;
    _captionTween.Kill();
    _captionTween = Engine::Tweens::Scale(tapToContinueText, 1, 0.5f)
                        .From(Vec3())
                        .SetEase(Engine::Ease::OutCirc)
                        .OnComplete(this, [this] { tapToContinueButton->interactable = true; });

    // The end of the animation freezes the skeleton, so a second opening has to release it.
    skeletonGraphic->SetFrozen(false);
    _trackEntry = skeletonGraphic->Play(animationReferenceAsset);
    _trackEntry.OnComplete(this, [this] { skeletonGraphic->SetFrozen(true); });
    // Moves no time but applies the first pose now, so the last pose of an earlier opening is not
    // seen.
    skeletonGraphic->Advance(0);
  }

  void On_UIClose() override {
    Properties().OnCloseAction();
    // Advancing by the full length reaches the end from wherever the animation stands, so closing
    // early does not leave it halfway.
    skeletonGraphic->Advance(_trackEntry.EndTime());
  }

 private:
  void AnimateTitle() {
    const auto& scene = MetaSceneManager::Instance()->GetCurrentMetaSceneInformation();
    for (const auto& label : {chapterCompletedOuterText, chapterCompletedInnerText}) {
      // The outer label may be unbound.
      if (!label) continue;
      // Without a current scene the first line stays empty and the completion text still appears
      // below it.
      label->text = (scene ? scene->metaSceneName.Text() : "") + "<br>" + metaSceneCompletedLocalizedString.Text();
      Game::Common::AnimateText(*label, skewCurve, rotCurve, true, true);
    }
  }

  Engine::SkeletonEntry _trackEntry;
  Engine::Tween _captionTween;

  using Base = AWindowController<MetaSceneCompletedPopupProperties>;
  BOOST_DESCRIBE_CLASS(MetaSceneCompletedPopup, (Base),
                       (chapterCompletedOuterText, chapterCompletedInnerText, tapToContinueButton, tapToContinueText,
                        metaSceneCompletedLocalizedString, skeletonGraphic, animationReferenceAsset, skewCurve,
                        rotCurve, fireworks),
                       (), ())
};
ENGINE_COMPONENT(MetaSceneCompletedPopup);

// Wraps the action from the signal in the properties that On_UIClose reads.
const ScreenRoute SceneCompletedRoute = ScreenRoute::Open<RequestMetaSceneCompletedPopup>(
    "MetaSceneCompletedPopup",
    [](const Action<>& onClose) { return std::make_shared<MetaSceneCompletedPopupProperties>(onClose); });

}  // namespace
