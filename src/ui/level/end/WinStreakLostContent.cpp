/*
 * Plays the loss of a win streak as a chain in which one step starts the next. The content is set
 * to the old streak and moved below its place, slides in, empties its bar and then shows the
 * picture for zero. PlayEnterAnimation is the way in, and _winStreakValue carries the capped
 * streak through the chain.
 */
#include "ui/level/end/WinStreakLostContent.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/utils/Looks.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(WinStreakLostContent);

namespace Tweens = Engine::Tweens;

// Read before an animation shifts the object; both ends of the slide are measured from this
// resting place.
void WinStreakLostContent::OnCreated() { _originalAnchoredYPos = GetObject().GetRect().AnchoredY(); }

void WinStreakLostContent::PlayEnterAnimation(int winStreakValue) {
  // A longer streak counts as full: 5 becomes 3, which keeps the bar and the picture index within
  // their upper limits.
  _winStreakValue = std::min(winStreakValue, FullStreak);
  GetObject().SetActive(true);
  ArrangeDisplay();
  Engine::RectTransform& rect = GetObject().GetRect();
  // An earlier slide would go on moving the object against the new one.
  Tweens::Kill(GetObject());
  // With a height of 200 and a resting Y of 0 the slide starts at -210.
  rect.SetAnchoredY(_originalAnchoredYPos - 1.05f * rect.Height());
  // The burst belongs to the topmost filled step, so a streak of 2 plays the particle at index 1.
  Tweens::AnchorY(rect, _originalAnchoredYPos, 0.5f)
      .SetEase(moveInAnimationCurve)
      .SetDelay(0.1f)
      .OnStart(this, [this] { PlayProgressLostFx(_winStreakValue - 1); })
      .OnComplete(this, &WinStreakLostContent::PlayProgressAnimation);
}

void WinStreakLostContent::WriteProgress(int value) { progressText->text = Format("{}/{}", value, FullStreak); }

void WinStreakLostContent::ArrangeDisplay() {
  WriteProgress(_winStreakValue);
  // A fill tween from an earlier showing would overwrite the amount set next.
  Tweens::Kill(*progressBarImage);
  // The cast avoids an integer division: 2 of 3 fills about 0.67 of the bar, not 0.
  progressBarImage->SetFillAmount(static_cast<float>(_winStreakValue) / FullStreak);
  const LevelSkin skin = CurrentSkin();
  ApplySprite(bgImage, ForSkin(skin, bgBlueSprite, bgRedSprite, bgPurpleSprite));
  ApplySprite(highlightImage, ForSkin(skin, highlightBlueSprite, highlightRedSprite, highlightPurpleSprite));
  ApplySprite(progressBarOuterImage,
              ForSkin(skin, progressBarOuterBlueSprite, progressBarOuterRedSprite, progressBarOuterPurpleSprite));
  HideAllWinStreakImages();
  // The null takes up slot 0 so that the streak itself is the index. The picture for zero is left
  // to ShowNothingLeft.
  const Ref<Object> pictures[] = {nullptr, winStreak1ImageGo, winStreak2ImageGo, winStreak3ImageGo};
  if (_winStreakValue > 0) pictures[_winStreakValue]->SetActive(true);
}

void WinStreakLostContent::HideAllWinStreakImages() {
  for (const Ref<Object>& picture : {winStreak0ImageGo, winStreak1ImageGo, winStreak2ImageGo, winStreak3ImageGo})
    picture->SetActive(false);
  winStreak0ImageGo->Get<Engine::Image>()->SetAlpha(1);
}

void WinStreakLostContent::PlayProgressLostFx(int particleIndex) {
  // A streak of 0 arrives here as -1 and ends in the log, without a burst.
  if (particleIndex < 0 || particleIndex >= static_cast<int>(winStreakLostFillBarParticles.size()))
    return Log::Error("Win Streak Lost Fill Bar Particle index is out of bounds");
  winStreakLostFillBarParticles[particleIndex]->Play();
}

void WinStreakLostContent::PlayProgressAnimation() {
  Game::Common::DOFillAmount(*progressBarImage, 0, 0.5f).OnComplete(this, &WinStreakLostContent::ShowNothingLeft);
}

void WinStreakLostContent::ShowNothingLeft() {
  WriteProgress(0);
  HideAllWinStreakImages();
  winStreak0ImageGo->SetActive(true);
  Engine::Image& picture = *winStreak0ImageGo->Get<Engine::Image>();
  // HideAllWinStreakImages has just made the picture opaque, so the fade needs its start value set
  // again.
  picture.SetAlpha(0);
  Tweens::Fade(picture, 1, 0.35f);
  if (conversionParticle) conversionParticle->Play();
}
