/*
 * Declares the content with its sprites in three colours and the parts that the animation drives.
 * Callers start it with PlayEnterAnimation; the private methods are its steps and rely on the
 * streak stored there. OnCreated must have run before, because it records the position to which
 * the content slides.
 */
#pragma once
#include <vector>

#include "engine/base/Curve.h"
#include "engine/canvas/Image.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// Shows how a win streak is lost.
class WinStreakLostContent : public Component {
 public:
  // Serves as the cap for the streak, the divisor of the bar and the second number in the text. It
  // is also the last index of the picture table in ArrangeDisplay, so a higher value needs more
  // pictures there.
  static constexpr int FullStreak = 3;

  Ref<Engine::Image> bgImage, highlightImage, progressBarOuterImage;
  Engine::Sprite bgRedSprite, bgPurpleSprite, bgBlueSprite;
  Engine::Sprite highlightRedSprite, highlightPurpleSprite, highlightBlueSprite;
  Engine::Sprite progressBarOuterRedSprite, progressBarOuterPurpleSprite, progressBarOuterBlueSprite;
  Ref<Engine::Label> progressText;
  Ref<SlicedFilledImage> progressBarImage;
  Ref<Object> winStreak0ImageGo, winStreak1ImageGo, winStreak2ImageGo, winStreak3ImageGo;
  // May be left unset; the picture for zero then appears without a burst.
  Ref<Engine::ParticleGraphic> conversionParticle;
  // A streak of 3 plays index 2, so FullStreak entries are needed.
  std::vector<Ref<Engine::ParticleGraphic>> winStreakLostFillBarParticles;  // one for each step of the bar
  Engine::Curve moveInAnimationCurve = Engine::Curve::EaseInOut();

  void PlayEnterAnimation(int winStreakValue);

  void OnCreated() override;

 private:
  void ArrangeDisplay();
  void PlayProgressLostFx(int particleIndex);
  void PlayProgressAnimation();
  void ShowNothingLeft();
  void HideAllWinStreakImages();
  void WriteProgress(int value);

  float _originalAnchoredYPos = 0;
  // Keeps the old streak even after the text has gone to 0.
  int _winStreakValue = 0;

  BOOST_DESCRIBE_CLASS(WinStreakLostContent, (Component),
                       (bgImage, highlightImage, progressBarOuterImage, bgRedSprite, bgPurpleSprite, bgBlueSprite,
                        highlightRedSprite, highlightPurpleSprite, highlightBlueSprite, progressBarOuterRedSprite,
                        progressBarOuterPurpleSprite, progressBarOuterBlueSprite, progressText, progressBarImage,
                        winStreak0ImageGo, winStreak1ImageGo, winStreak2ImageGo, winStreak3ImageGo, conversionParticle,
                        winStreakLostFillBarParticles, moveInAnimationCurve),
                       (), ())
};
