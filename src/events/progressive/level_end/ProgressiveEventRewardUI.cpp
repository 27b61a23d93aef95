/*
 * Fades in the shade, title and collect button and passes the player's tap on. The button accepts
 * touches only after the whole sequence has ended, and the tap locks it again until the next Show.
 */
#include "events/progressive/level_end/ProgressiveEventRewardUI.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/utils/TextReveal.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(ProgressiveEventRewardUI);

void ProgressiveEventRewardUI::OnCreated() {
  collectButton->Clicked.Add(this, [this] {
    collectButton->interactable = false;
    OnCollect.Raise();
  });
}

void ProgressiveEventRewardUI::Show() {
  namespace Tweens = Engine::Tweens;
  background->SetAlpha(0);
  collectButton->interactable = false;
  collectButtonText->SetAlpha(0);
  GetObject().SetActive(true);

  _sequence.Kill();
  _sequence = Tweens::NewSequence();
  // With the default values the shade fades from 0.5 to 0.6 seconds, the sound plays at 0.6, and
  // the button text fades from 0.5 to 0.9.
  _sequence.Insert(backgroundFadeDelay, Tweens::Fade(*background, bgTargetAlphaValue, backgroundFadeDuration))
      .InsertCall(backgroundFadeDelay + backgroundFadeDuration, this,
                  [] { AudioManager::Play(Game::Audio::AudioEnum::RewardScreen); })
      .Insert(backgroundFadeDelay, Tweens::Fade(*collectButtonText, 1, collectButtonAnimDuration))
      .OnComplete(this, [this] { collectButton->interactable = true; });
  // Both labels get the same text, curves and start time, so they move as one title.
  for (const Ref<Engine::Label>& title : {titleText, titleTextInner}) {
    title->text = titleTextTerm.Text();
    _sequence.Insert(backgroundFadeDelay,
                     Game::Common::AnimateText(*title, titleSkewCurve, titleRotationCurve, true, false));
  }
}

void ProgressiveEventRewardUI::Hide() {
  _sequence.Kill();
  titleText->text = titleTextInner->text = "";
  GetObject().SetActive(false);
}
