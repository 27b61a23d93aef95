/*
 * Presents the end of a won climb: it moves the winners' avatars into the panel, words the sharing
 * text by the number of winners and pops the panel's children in one by one. A single sequence
 * sets the times, and partway through it starts a separate tween that counts up the player's
 * share. Both carry the panel as their id, so disabling it stops them.
 */
#include "events/seven_streak/SevenStreakSuccessPanel.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEffects.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(SevenStreakSuccessPanel);

void SevenStreakSuccessPanel::OnDisabled() { Engine::Tweens::Kill(this); }

void SevenStreakSuccessPanel::DisplaySuccessPanel(const std::vector<Ref<ProfileFrame>>& profileFrames) {
  constexpr int MostOtherAvatars = 6;
  constexpr float PopSeconds = 0.25f;
  GetObject().SetActive(true);
  claimButton->GetObject().SetActive(true);
  successTotalPrizeAmountText->text = SevenStreakSettings::PrizeText();
  // Stands in until the count begins half a second later, so no old amount shows.
  rewardAmountText->text = "x";
  // The saved number includes the player: 1 means a sole winner, and 5 means sharing with 4
  // others.
  const int others = SevenStreakSave::remainingTotalUserCount - 1;
  sharingText->text = others > 0
                          ? Engine::Replace(sharingTextLocalizedString.Text(), "{[userCount]}", Engine::ToText(others))
                          : soleWinnerLocalizedString.Text();

  // Index 0 is the player, hence the <=: with 2 others avatars 0 to 2 are shown, and with 50
  // others 0 to 6.
  for (int i = 0; i <= std::min(others, MostOtherAvatars) && i < std::ssize(profileFrames); ++i) {
    ProfileFrame& avatar = *profileFrames[i];
    const Ref<Object>& container =
        i == 0 ? successMyPlayerProfileFrameContainer : successOtherPlayerProfileFrameContainer;
    avatar.GetObject().SetParent(container.Get(), false);
    avatar.GetObject().SetActive(true);
    // The avatars may come with the fade, tilt and scale of earlier animations, so these are put
    // back before they are shown here.
    avatar.canvasGroup->alpha = 1;
    avatar.ImageRect().SetAnchoredPosition({});
    avatar.ImageRect().SetLocalAngle(0);
    avatar.ImageRect().SetLocalScale(1);
  }

  const Engine::Sequence sequence = Engine::Tweens::NewSequence().SetId(this);
  for (int i = 0; i < GetObject().ChildCount(); ++i) {
    Object& child = GetObject().Child(i);
    child.GetTransform().SetLocalScale(0.0f);
    // Child i starts at i times 0.25 seconds, just as the child before it is done; child 2
    // therefore starts at 0.5, together with the count of the share.
    sequence.Insert(PopSeconds * static_cast<float>(i),
                    Engine::Tweens::Scale(child, 1, PopSeconds).SetEase(Engine::Ease::OutBack));
  }
  sequence.InsertCall(2 * PopSeconds, this, &SevenStreakSuccessPanel::PlayRewardAmountTextAnimation);
  sequence.InsertCall(3 * PopSeconds, this, [] { AudioManager::Play(Game::Audio::AudioEnum::SevenStreakWin); });
}

void SevenStreakSuccessPanel::PlayRewardAmountTextAnimation() {
  // Lets the count start from zero again when the panel is shown another time.
  _shownAmount = 0;
  Engine::Tweens::To(this, &SevenStreakSuccessPanel::_shownAmount, &SevenStreakSuccessPanel::ShowRewardAmount,
                     static_cast<float>(SevenStreakEventManager::GoldEarnAmount()), 1)
      .SetEase(Engine::Ease::Linear)
      .SetId(this);
}

void SevenStreakSuccessPanel::ShowRewardAmount(float amount) {
  _shownAmount = amount;
  rewardAmountText->text = Format("x{}", static_cast<int>(amount));
  // Compares the whole number on display, so 99.7 still counts as 99.
  if (std::ranges::count(hapticAndSoundPointsForPlayerMatching, static_cast<int>(amount)) > 0)
    SevenStreakEffects::PlayLightHaptic();
}
