/*
 * Answers a tap on a locked booster with a tooltip that names the unlock level, points at that
 * booster and vanishes by itself. Show can be called again at any moment and starts the animation
 * over.
 */
#include "ui/level/start/LockedBoosterTooltip.h"

#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/utils/Texts.h"

ENGINE_COMPONENT(LockedBoosterTooltip);

void LockedBoosterTooltip::OnCreated() {
  Signals::Get<UI::Popups::Booster::LockedBoosterButtonClicked>().AddListener(this, [this](int index, int level) {
    // The signal arrives even while the tooltip's screen is closed, when nothing should be shown.
    if (IsEnabled()) Show(index, level);
  });
}

void LockedBoosterTooltip::Show(int toolTipIndex, int unlockLevel) {
  namespace Tweens = Engine::Tweens;
  // Otherwise the end of the earlier animation would hide the new tooltip too soon.
  _scaleTween.Kill();
  unlocksAtText->text =
      Engine::Replace(unlocksAtString.Text(), "{[WinStreakUnlockLevel]}", Engine::ToText(unlockLevel));
  PlacePointer(toolTipIndex);
  // Scaled to nothing before it is switched on, so it does not flash at full size.
  fullTooltipRect->GetTransform().SetLocalScale(0);
  fullTooltipRect->SetActive(true);
  // Grows, waits and shrinks in 0.2 + 0.5 + 0.2 = 0.9 seconds, then switches the object off.
  _scaleTween = Tweens::NewSequence()
                    .Append(Tweens::Scale(fullTooltipRect, 1, 0.2f).SetEase(Engine::Ease::OutBack))
                    .AppendInterval(0.5f)
                    .Append(Tweens::Scale(fullTooltipRect, 0, 0.2f))
                    .OnComplete(this, &LockedBoosterTooltip::Hide);
}

void LockedBoosterTooltip::PlacePointer(int toolTipIndex) {
  const float places[] = {rocketBoosterTooltipXPosition, bombBoosterTooltipXPosition,
                          colorBlasterBoosterTooltipXPosition};
  // Indexes 0, 1 and 2 mean rocket, bomb and color blaster. Any other falls back to x -1 instead
  // of reading past the array.
  const float x = toolTipIndex >= 0 && toolTipIndex < std::ssize(places) ? places[toolTipIndex] : -1;
  const auto [left, right] = Game::Common::Utils::GetLeftAndRightTooltipPositionInformations(
      x, pointerPart->GetRect().Width(), fullTooltipRect->GetRect().Width());
  pointerPart->GetRect().SetAnchoredX(x);
  // Widths need a positive size, while the offsets keep their sign, mirrored on the right: a right
  // value of 120 gives width 120 and x -120.
  leftPart->GetRect().SetWidth(std::abs(left));
  leftPart->GetRect().SetAnchoredX(left);
  rightPart->GetRect().SetWidth(std::abs(right));
  rightPart->GetRect().SetAnchoredX(-right);
}
