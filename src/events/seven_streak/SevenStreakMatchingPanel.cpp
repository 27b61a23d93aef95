/*
 * Fills the places of a crowd picture with avatars and reveals them in step with a rising player
 * count. The given avatars come first and renamed copies take the remaining places; they wait
 * hidden while one tween drives the count, and that count decides how many have popped in. When it
 * reaches the total, the texts change and the continue button grows in. The tweens carry the panel
 * as their id, so disabling the panel stops them together and destroys the copies, while the
 * borrowed avatars live on.
 */
#include "events/seven_streak/SevenStreakMatchingPanel.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEffects.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "foundation/profiles/BotManager.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(SevenStreakMatchingPanel);

// The tweens go first, because they still scale and fade avatars that are destroyed next. Emptying
// the list by exchange means a second call finds nothing to destroy.
void SevenStreakMatchingPanel::OnDisabled() {
  Engine::Tweens::Kill(this);
  for (const Ref<ProfileFrame>& copy : std::exchange(_tempProfileFramesForMatching, {}))
    if (copy) copy->GetObject().Destroy();
  // PlayMatchingAnimation appends to this list, so leftovers of an earlier run would take the
  // first indexes and the new avatars would be revealed late.
  _avatars.clear();
}

void SevenStreakMatchingPanel::PlayMatchingAnimation(const std::vector<Ref<ProfileFrame>>& profileFrames) {
  namespace Tweens = Engine::Tweens;
  GetObject().SetActive(true);
  matchingTotalPrizeAmountText->text = SevenStreakSettings::PrizeText();

  const SevenStreakEventStepUIItem& crowd = *matchingEventStepUIItem;
  // Being inactive marks an avatar as not yet revealed, which ShowCount relies on. Avatars beyond
  // the number of places stay hidden.
  for (const Ref<ProfileFrame>& avatar : profileFrames) avatar->GetObject().SetActive(false);
  for (std::size_t i = 0; i < crowd.playerPlacementAnchoredPositions.size(); ++i) {
    // Copies are needed when there are more places than avatars, and then at least two avatars
    // must be given, as at(1) throws otherwise.
    ProfileFrame& avatar = i < profileFrames.size() ? *profileFrames[i] : CopyAvatar(*profileFrames.at(1));
    avatar.DisableProfilePictureIfHasTeamBadge();
    crowd.Adopt(avatar);
    avatar.ResetAnchor();
    // The scales repeat when there are fewer of them than places: with 3 scales, avatar 4 takes
    // scale 1. One scale at least is needed.
    const Vec2 scale = crowd.playerScaleValues.at(i % crowd.playerScaleValues.size());
    avatar.ImageRect().SetAnchoredPosition(crowd.PositionAt(i));
    avatar.ImageRect().SetLocalScale({scale.x, scale.y, 1});
    avatar.ImageRect().SetLocalAngle(0);
    _avatars.push_back(avatar);
  }

  matchingText->text = gatheringText.Text();
  ShowCount(0);
  matchingCountContainerTransform->GetTransform().SetLocalScale(0.0f);
  matchingContinueButton->GetObject().SetActive(false);
  matchingContinueButton->interactable = false;

  Engine::RandomSource& random = Engine::VisualRandom();
  const int curve = tempAnimationCurveUseIndex != -1
                        ? tempAnimationCurveUseIndex
                        : random.Range(0, static_cast<int>(matchingCountTextAnimationCurves.size()));
  // The count starts after 0.33 + 0.5 seconds and runs for 3.5 to 5, so everyone is there about
  // 4.3 to 5.8 seconds after the start.
  Tweens::NewSequence()
      .AppendInterval(0.33f)
      .Append(Tweens::Scale(matchingCountContainerTransform, 1, 0.5f).SetEase(Engine::Ease::OutBack))
      .Append(Tweens::To(this, &SevenStreakMatchingPanel::_count, &SevenStreakMatchingPanel::ShowCount,
                         SevenStreakEventConstants::TotalStartPlayerCount, random.Range(3.5f, 5.0f))
                  .SetEase(matchingCountTextAnimationCurves.at(curve)))
      .AppendCall(this, &SevenStreakMatchingPanel::OnMatchingCompleted)
      .SetId(this);
}

ProfileFrame& SevenStreakMatchingPanel::CopyAvatar(const ProfileFrame& source) {
  ProfileFrame& copy = *source.GetObject().Copy(&GetObject()).Get<ProfileFrame>();
  const std::string name = Brivanta::Utility::GenericUtilities::BotManager::GetRandomBotName();
  copy.UpdateFrame(name, Engine::VisualRandom().Range(1, 100) < 5, "", -1, "");
  _tempProfileFramesForMatching.push_back(copy);
  return copy;
}

void SevenStreakMatchingPanel::ShowCount(int count) {
  constexpr int Total = SevenStreakEventConstants::TotalStartPlayerCount;
  _count = count;
  matchingCountText->text = Format("{}/{}", count, Total);
  const int avatars = static_cast<int>(_avatars.size());
  // For a total of 100 and 30 avatars this is 3 players per avatar, so a count of 37 shows 12
  // avatars and the last one appears at 90. The inner bound avoids a division by zero without
  // avatars, the outer one when there are more avatars than players.
  const int playersPerAvatar = std::max(Total / std::max(avatars, 1), 1);
  // Starts from the first avatar at each update, so when the count leaps by several avatars at
  // once, none is left out.
  for (int i = 0; i < std::min(count / playersPerAvatar, avatars); ++i)
    if (!_avatars[i]->GetObject().IsSetActive()) SpawnScale(*_avatars[i]);
}

void SevenStreakMatchingPanel::SpawnScale(ProfileFrame& avatar) {
  namespace Tweens = Engine::Tweens;
  AudioManager::Play(Game::Audio::AudioEnum::SevenStreakPlayerMatchingFound);
  SevenStreakEffects::PlayLightHaptic();
  Engine::RectTransform& rect = avatar.ImageRect();
  // Read before the squashed start scale overwrites it, since the second tween must return to the
  // scale of the avatar's place.
  const Vec3 normal = rect.LocalScale();
  avatar.GetObject().SetActive(true);
  rect.SetLocalScale(initialScale);
  avatar.canvasGroup->alpha = 0;
  Tweens::NewSequence()
      .Append(Tweens::Scale(rect, normal + scaleUpOffset, scaleUpDuration).SetEase(scaleUpEase))
      .Append(Tweens::Scale(rect, normal, scaleUpDuration).SetEase(scaleUpEase))
      .Insert(0, Tweens::Fade(*avatar.canvasGroup, 1, scaleUpDuration * 2))
      .SetId(this);
}

void SevenStreakMatchingPanel::OnMatchingCompleted() {
  matchingText->text = everyoneIsHereText.Text();
  AudioManager::Play(Game::Audio::AudioEnum::SevenStreakPlayerMatchingFound);
  SevenStreakEffects::PlayLightHaptic();
  Engine::Tweens::PunchScale(matchingCountContainerTransform, {0.1f, 0.1f, 0.1f}, 0.25f, 3, 1).SetId(this);
  matchingCompletedParticle->GetObject().SetActive(true);
  matchingCompletedParticle->Play();
  Object& button = matchingContinueButton->GetObject();
  button.SetActive(true);
  button.GetTransform().SetLocalScale(0.0f);
  // The button takes clicks once it has its full size, not while it grows.
  Engine::Tweens::Scale(button, 1, 0.5f).SetId(this).OnComplete(this, [this] {
    matchingContinueButton->interactable = true;
  });
}
