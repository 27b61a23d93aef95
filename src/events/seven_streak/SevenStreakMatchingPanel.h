/*
 * Declares the panel that plays the gathering of players before a climb. One call starts the show
 * with avatars lent by the caller, and from there tweens drive the private methods until the
 * continue button is ready. Disabling the panel is the way to end a run and must come before the
 * next one.
 */
#pragma once
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "events/seven_streak/SevenStreakEventStepUIItem.h"
#include "ui/widgets/controls/ProfileFrame.h"

// Shows the hundred players of a climb gathering, right after the player has joined.
class SevenStreakMatchingPanel : public Component {
 public:
  Ref<SevenStreakEventStepUIItem> matchingEventStepUIItem;
  Ref<GenericButton> matchingContinueButton;
  Ref<Engine::Label> matchingTotalPrizeAmountText, matchingCountText;
  Ref<Engine::Label> matchingText;
  Engine::LocalisedText gatheringText, everyoneIsHereText;
  Ref<Object> matchingCountContainerTransform;
  Ref<Engine::ParticleGraphic> matchingCompletedParticle;
  // Holds the candidate easings for the count; the chosen index is checked, so the list must not
  // be empty.
  std::vector<Engine::Ease> matchingCountTextAnimationCurves;
  int tempAnimationCurveUseIndex = -1;  // -1 picks a random curve

  // How an avatar appears.
  Vec3 initialScale{0.8f, 1.2f, 1}, scaleUpOffset{-0.1f, 0.2f, 0};
  // Lasts for the stretch and again for the return to normal, so an avatar needs 0.4 seconds to
  // appear, and its fade takes as long.
  float scaleUpDuration = 0.2f;
  Engine::Ease scaleUpEase = Engine::Ease::Linear;

  // Borrows the avatars, and copies the second one for the places that are left.
  void PlayMatchingAnimation(const std::vector<Ref<ProfileFrame>>& profileFrames);

  void OnDisabled() override;

 private:
  ProfileFrame& CopyAvatar(const ProfileFrame& source);
  void ShowCount(int count);
  void SpawnScale(ProfileFrame& avatar);
  void OnMatchingCompleted();

  // The first list holds borrowed avatars and copies in the order of their places; the second
  // holds just the copies, which the panel must destroy itself.
  std::vector<Ref<ProfileFrame>> _avatars, _tempProfileFramesForMatching;
  int _count = 0;

  BOOST_DESCRIBE_CLASS(SevenStreakMatchingPanel, (Component),
                       (matchingEventStepUIItem, matchingContinueButton, matchingTotalPrizeAmountText,
                        matchingCountText, matchingText, gatheringText, everyoneIsHereText,
                        matchingCountContainerTransform, matchingCompletedParticle, matchingCountTextAnimationCurves,
                        tempAnimationCurveUseIndex, initialScale, scaleUpOffset, scaleUpDuration, scaleUpEase),
                       (), ())
};
