/*
 * Declares the button's two faces, progress and next chapter, and the calls that switch between
 * them. One container of each face is active at a time, and UpdateMetaProgress chooses it.
 */
#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// The home page's button that shows the progress of the current scene and opens its tasks or the next chapter.
class MainMenuMetaButton : public Component {
 public:
  Ref<GenericButton> metaButton;
  Ref<Object> metaButtonFrameGo, metaButtonInsideContainerGo, metaProgressBarFxTransform;
  // The pulse moves between scale 1 and this scale, and the duration is for one direction: 0.5
  // seconds up and 0.5 back.
  float metaButtonIdleTweeningScale = 1.05f, metaButtonIdleTweeningDuration = 0.5f;
  Ref<Engine::Label> metaCurrentSceneLevelText, metaProgressText;
  Engine::LocalisedText metaSceneNameLocalization;
  Ref<SlicedFilledImage> metaProgressBarImage;
  Ref<Object> metaExclamationSignGo;
  Ref<Engine::Label> metaExclamationSignText, metaExclamationExclamationText;  // for a task, and for a new chapter

  // The first container's active state also tells ArrangeExclamationSign which rule to use.
  Ref<Object> metaNextChapterContainer, metaNextChapterParticleContainer, newChapterTransitionFxContainerGo;
  Ref<Engine::Label> metaNextChapterText;
  Engine::LocalisedText metaNextChapterLocalizedString, metaNextChapterComingSoonLocalizedString,
      metaNextChapterComingSoonWarningLocalizedString;
  Ref<Engine::ParticleGraphic> newChapterTransitionFx;
  // Which sprite is used depends on whether the whole area is completed, not on which face is
  // shown.
  Engine::Sprite buttonSprite, comingSoonButtonSprite;

  // The component listens to no signal for stars, so the sign follows a new star count only when
  // this or UpdateMetaProgress is called.
  void ArrangeExclamationSign();
  void UpdateMetaProgress(bool shouldAnimate, const Action<>& onComplete = {});  // calls back only when it animates
  void ShowNewChapter();

  void OnCreated() override;

 private:
  // Can be called repeatedly with the same value; each call starts again from scale 1.
  void SetNextChapterPulse(bool isOn);
  void OnClicked();
  void OnNextSceneLoaded(bool success);

  // Kept so that the running pulse can be ended before another starts or the scale is reset.
  Engine::Tween _pulse;

  BOOST_DESCRIBE_CLASS(MainMenuMetaButton, (Component),
                       (metaButton, metaButtonFrameGo, metaButtonInsideContainerGo, metaProgressBarFxTransform,
                        metaButtonIdleTweeningScale, metaButtonIdleTweeningDuration, metaCurrentSceneLevelText,
                        metaProgressText, metaSceneNameLocalization, metaProgressBarImage, metaExclamationSignGo,
                        metaExclamationSignText, metaExclamationExclamationText, metaNextChapterContainer,
                        metaNextChapterParticleContainer, newChapterTransitionFxContainerGo, metaNextChapterText,
                        metaNextChapterLocalizedString, metaNextChapterComingSoonLocalizedString,
                        metaNextChapterComingSoonWarningLocalizedString, newChapterTransitionFx, buttonSprite,
                        comingSoonButtonSprite),
                       (), ())
};
