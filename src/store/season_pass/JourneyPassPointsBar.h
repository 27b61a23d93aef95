#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "store/season_pass/JourneyPassStepList.h"
#include "store/season_pass/JourneyPassTrailParticle.h"

struct JourneyPassEventStepMinifiedData;

// The points of the step that fills. It runs from what the player has seen last to the present state.
class JourneyPassPointsBar : public Component {
 public:
  Ref<GenericButton> progressBarButton;
  Ref<Engine::Canvas> progressBarButtonCanvas;  // lifts the bar above a tutorial
  Ref<Engine::Image> progressBarIcon;
  Ref<SlicedFilledImage> progressBarImage;
  Ref<Engine::Label> progressBarText, progressBarTargetStepIndexText;
  Ref<Engine::ParticleGraphic> progressBarUIParticle, progressBarUIParticle2;
  Ref<JourneyPassTrailParticle> journeyPassTrailParticle;
  Ref<JourneyPassStepList> stepList;

  void Show(const JourneyPassEventStepMinifiedData& state);
  // Also saves the present state as seen, before anything is shown.
  void DoProgressBarAnimation(const Action<>& onComplete);
  void StopAnimations();

  void OnCreated() override;

 private:
  void AnimateProgressBar(const JourneyPassEventStepMinifiedData& initialStart,
                          const JourneyPassEventStepMinifiedData& from, const JourneyPassEventStepMinifiedData& to,
                          const Action<>& onComplete);
  Engine::Tween FillTo(float fill, int target);
  void PlayProgressBarParticles(const Object& targetTransformToReach, const Action<>& onComplete);
  void PlayProgressBarParticlesOnly();

  Engine::Tween _tween;

  BOOST_DESCRIBE_CLASS(JourneyPassPointsBar, (Component),
                       (progressBarButton, progressBarButtonCanvas, progressBarIcon, progressBarImage, progressBarText,
                        progressBarTargetStepIndexText, progressBarUIParticle, progressBarUIParticle2,
                        journeyPassTrailParticle, stepList),
                       (), ())
};
