/*
 * Flies the out-of-moves banner in from above, holds it in place and sends it out below. On_UIOPen
 * dresses it for the level's skin and builds the whole flight as one sequence. When that
 * completes, it sets _hasPassed and closes the window, and On_UIClose uses the flag to tell a
 * finished flight from an early end.
 */
#include "ui/level/out_of_moves/OutOfMoveFlag.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/draw/Screen.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UILevelFontConstants.h"
#include "guidance/audio/AudioManager.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(OutOfMoveFlag);

void OutOfMoveFlag::On_UIOPen() {
  using Game::Audio::AudioEnum;
  AWindowController::On_UIOPen();
  ApplySkin();
  Engine::RectTransform& banner = rectTransform->GetRect();
  // A banner 300 high on a screen 2000 high starts at 300 + 1000 = 1300 and leaves at -1300.
  const float outside = banner.Height() + Engine::Screen::Current().Height() / 2;
  // A flight left from an earlier opening would move the same banner, and its completion would
  // close this one.
  _flight.Kill();
  banner.SetAnchoredPosition({0, outside});
  _flight = Engine::Tweens::NewSequence()
                .AppendInterval(initialDelay)
                .AppendCall(this, [] { AudioManager::Play(AudioEnum::OutOfMoveBannerIn); })
                .Append(Engine::Tweens::AnchorY(banner, 0, moveInDuration).SetEase(moveInAnimationCurve))
                .AppendInterval(waitDelayForMoveOut)
                .AppendCall(this, [] { AudioManager::Play(AudioEnum::OutOfMoveBannerOut); })
                .Append(Engine::Tweens::AnchorY(banner, -outside, moveOutDuration).SetEase(moveOutAnimationCurve))
                .OnComplete(this, [this] {
                  // Must be set before UI_Close, as On_UIClose reads it.
                  _hasPassed = true;
                  UI_Close();
                });
}

// If the banner is hidden early, the level has ended and OnClose must not run.
void OutOfMoveFlag::On_UIClose() {
  _flight.Kill();
  // The flag is cleared before the callback runs, so a later opening starts from false.
  if (std::exchange(_hasPassed, false)) Properties().OnClose();
}

void OutOfMoveFlag::ApplySkin() {
  const LevelSkin skin = CurrentSkin();
  const Game::Common::UILevelFontConstants& fonts = ConstantsManager::UILevelFontConstants();
  bgImage->sprite = ForSkin(skin, bgBlueSprite, bgRedSprite, bgPurpleSprite);
  for (const Ref<Engine::Label>& title : titleTexts) {
    title->material =
        ForSkin(skin, fonts.normalLevelFontMaterial, fonts.hardLevelFontMaterial, fonts.veryHardLevelFontMaterial);
    title->color = ForSkin(skin, fonts.normalLevelFontColor, fonts.hardLevelFontColor, fonts.veryHardLevelFontColor);
  }
  innerText->material = ForSkin(skin, innerTextBlueMaterial, innerTextRedMaterial, innerTextPurpleMaterial);
}
