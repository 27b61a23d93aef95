/*
 * Shows one task and plays its two animations, the stars flying into the button and the tick after
 * the purchase. Each animation blocks input through the callback set by the popup, and lifts the
 * block before it reports completion. All motion of the button goes through one tween handle, so a
 * new movement first stops the one before.
 */
#include "meta/scenes/screens/MetaSceneTaskUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/widgets/controls/PriceLook.h"

ENGINE_COMPONENT(MetaSceneTaskUIItem);

namespace {
constexpr float TaskRowScaleDuration = 0.25f, TaskRowTickPause = 0.3f, TaskRowPauseAfterStars = 0.35f;
}

void MetaSceneTaskUIItem::OnCreated() {
  // OnStarClicked is looked up at the time of the tap, so the popup may set it after the row is
  // created.
  starButton->Clicked.Add(this, [this] { OnStarClicked(*this); });
}

void MetaSceneTaskUIItem::UpdateView(const ::MetaSceneTaskInformation& task) {
  checkImage->SetActive(false);
  // Restores neither the scale nor the interactable state that HideButton changed, so ShowButton
  // has to follow.
  starButtonContainer->SetActive(true);
  _task = task;
  if (task.sprite) taskImage->sprite = task.sprite;
  descriptionText->text = Engine::LocalisedText{task.taskDescription}.Text();
  PriceLook::Show(*starCostText, task.cost);
}

void MetaSceneTaskUIItem::ShowButton(bool animated) {
  // A hide still in progress would go on shrinking the button and then switch it off.
  _buttonTween.Kill();
  starButton->interactable = true;
  // Set before activation, so an animated button does not flash at full size. The other case
  // undoes a scale of 0 left by a hide.
  starButtonContainer->GetTransform().SetLocalScale(animated ? 0 : 1);
  starButtonContainer->SetActive(true);
  if (animated)
    _buttonTween = Engine::Tweens::Scale(starButtonContainer, 1, TaskRowScaleDuration).SetEase(Engine::Ease::OutBack);
}

void MetaSceneTaskUIItem::HideButton(bool animated) {
  _buttonTween.Kill();
  // Takes effect at once, so taps during the shrinking do nothing.
  starButton->interactable = false;
  if (!animated) return starButtonContainer->SetActive(false);
  _buttonTween = Engine::Tweens::Scale(starButtonContainer, 0, TaskRowScaleDuration).OnComplete(this, [this] {
    starButtonContainer->SetActive(false);
  });
}

void MetaSceneTaskUIItem::TriggerPlayingUseAnimation(const Action<>& onComplete) {
  const auto block = InputBlock::Begin("MetaSceneTaskUIItemTriggerPlaying", requestUIScreenBlockStateChange);
  // Input is released and the button hidden before onComplete, since that callback may close the
  // popup.
  const Action<> finish(this, [this, onComplete, block] {
    block->Set(false);
    starButtonContainer->SetActive(false);
    onComplete();
  });
  // The first callback reacts to an arriving star. The second runs at the end and waits another
  // 0.35 seconds, so the last effect can be seen.
  Signals::Get<CurrencyHudStarPlayUseAnimationRequested>().Dispatch(
      _task.cost, starImage, {this, &MetaSceneTaskUIItem::OnStarArrived},
      {this, [finish] { Game::Common::Utils::DelayedCall(TaskRowPauseAfterStars, finish); }});
}

void MetaSceneTaskUIItem::OnStarArrived() {
  MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Small, GetObject(),
                                              starImage->GetTransform().Position());
  _buttonTween.Kill(true);  // overlapping punches would leave the button larger
  _buttonTween = Engine::Tweens::PunchScale(starButtonContainer, {punchScale.x, punchScale.y, 0}, punchDuration);
  AudioManager::Play(Game::Audio::AudioEnum::TaskStarSink);
}

void MetaSceneTaskUIItem::PlayCompletedAnimation(const Action<>& onComplete) {
  const auto block = InputBlock::Begin("MetaSceneTaskUIItemPlayCompleted", requestUIScreenBlockStateChange);
  checkImage->GetTransform().SetLocalScale(4);
  // The tick appears at four times its size after 0.3 seconds, lands at normal size at 0.55 with
  // burst and sound, and onComplete follows at about 0.85.
  Engine::Tweens::NewSequence()
      .AppendInterval(TaskRowTickPause)
      .AppendCall(this, [this] { checkImage->SetActive(true); })
      .Append(Engine::Tweens::Scale(checkImage, 1, TaskRowScaleDuration))
      .AppendCall(this,
                  [this] {
                    MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Small, GetObject(),
                                                                checkImage->GetTransform().Position());
                    AudioManager::Play(Game::Audio::AudioEnum::MetaTaskComplete);
                  })
      .AppendInterval(TaskRowTickPause)
      .OnComplete(this, [this, onComplete, block] {
        // The row will be reused for another task, which must not start out ticked.
        checkImage->SetActive(false);
        block->Set(false);
        onComplete();
      });
}
