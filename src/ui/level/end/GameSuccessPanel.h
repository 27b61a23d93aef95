/*
 * Declares the bound parts of the panel and the private state of its title animation. The describe
 * macro at the end lists the public fields by name and leaves the private state out, so a public
 * field that is added or renamed has to be changed there too.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/framework/AWindowController.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/motion/FireworkShow.h"

// The panel after a won level, with its earnings and fireworks.
class GameSuccessPanel : public AWindowController<> {
 public:
  Ref<GenericButton> continueButton;
  Ref<Object> earningContainerWithMeta, earningContainerWithoutMeta;  // with and without a star
  Ref<Engine::Image> metaRewardImage;
  Ref<Engine::Label> goldAmountWithMeta, goldAmountWithoutMeta;

  Ref<FireworkShow> fireworks;

  Ref<Engine::SkeletonGraphic> skeleton;
  // The first plays once, the second then loops until the panel stops it.
  std::string initialAnimation, idleAnimation;

  Ref<Object> maskSlider;  // slides across the title
  // In seconds. The delay comes first, so with these defaults the slider arrives after 0.5 s.
  float maskSliderDuration = 0.3f, maskSliderDelay = 0.2f;

  // A tap on the background counts as Continue and passes the same check for a second touch.
  void On_BackgroundClickClose() override { HandleEvent_ContinueButtonClicked(); }

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void HandleEvent_ContinueButtonClicked();
  void GoToMenu();
  void PlaySpineAnimation();
  void OnTrackOnComplete();
  void StopSpineAnimation();

  Engine::SkeletonEntry _trackEntry;
  // The first flag starts as true because no completion listener is attached before the first
  // play.
  bool _isInitialTrackFinished = true, _isLeaving = false;
  // AddListeners replaces this with the measured width.
  float _maskSliderWidth = 500;
  Vec3 _maskSliderInitialPos;
  Engine::Tween _maskSliderTween;

  BOOST_DESCRIBE_CLASS(GameSuccessPanel, (AWindowController<>),
                       (continueButton, earningContainerWithMeta, earningContainerWithoutMeta, metaRewardImage,
                        goldAmountWithMeta, goldAmountWithoutMeta, fireworks, skeleton, initialAnimation, idleAnimation,
                        maskSlider, maskSliderDuration, maskSliderDelay),
                       (), ())
};
