/*
 * Shows a climb of the seven streak event and plays the step that was just won or lost. Opening,
 * or new properties while it is open, leads to Present, which stops what is running, resets the
 * panels and starts the requested view. The animated openings draw the previous step and count,
 * then hand the jumps to the ladder and go on in its callback. Input blocks are owned by such
 * callbacks, so StopAnimations has to run before a restart or a close to release them. A won climb
 * ends in the success panel, whose claim closes the popup after the rewards.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakAvatarCounts.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "events/seven_streak/SevenStreakMatchingPanel.h"
#include "events/seven_streak/SevenStreakSuccessPanel.h"
#include "events/seven_streak/SevenStreakTooltips.h"
#include "events/widgets/EventTutorialPanel.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/Labels.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/MenuRewardsData.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

// The main screen of the seven streak event: the stones with the avatars, the counters and the pot. Each opening builds
// the whole view from the save data, and plays the animation that the properties name.
class SevenStreakEventPopup : public AWindowController<SevenStreakEventPopupProperties> {
 public:
  Ref<Engine::CanvasGroup> canvasGroup;
  // darkenBgContainer is up behind the matching and the success panel, and OnBackKey reads its
  // state to learn that one of them is showing.
  Ref<Object> artworkContainer, topPanelContainer, darkenBgContainer, tapToContinueContainer;
  Ref<SevenStreakLadder> ladder;
  Ref<SevenStreakTooltips> tooltips;
  Ref<SevenStreakMatchingPanel> matchingContainer;
  Ref<SevenStreakSuccessPanel> successContainer;
  Ref<EventTutorialPanel> sevenStreakEventTutorialPanel;
  Ref<TimerWidget> timerWidget;
  Ref<GenericButton> tapToContinueButton, closeButton, infoButton;
  Ref<Engine::Label> tapToContinueText, arkWorkTotalPrizeAmountText, stageText, playerCountText, explanationText;
  Ref<Engine::ParticleGraphic> stageTextParticle, playerCountTextParticle;
  std::vector<Ref<Engine::ParticleGraphic>> panelIdleParticles;
  Engine::LocalisedText joinStateExplanationLocalizedString, finishFailStateExplanationLocalizedString,
      timeUpExplanationLocalizedString, finishSuccessStateExplanationLocalizedString;

  // The key is consumed even when nothing closes. The how-to-play panel takes it first. Behind the
  // dark background or during the tutorial it does nothing, so it can't skip the matching or leave
  // the success panel.
  bool OnBackKey() override {
    if (sevenStreakEventTutorialPanel->CloseIfShown()) return true;
    if (!darkenBgContainer->IsSetActive() && !tooltips->IsTutorialRunning()) OnCloseButtonClicked();
    return true;
  }

  void OnDisabled() override { StopAnimations(); }

 protected:
  void AddListeners() override {
    // The close button and the tap to continue share one handler, so both ways out stop the
    // animations and inform the manager.
    closeButton->Clicked.Add(this, &SevenStreakEventPopup::OnCloseButtonClicked);
    tapToContinueButton->Clicked.Add(this, &SevenStreakEventPopup::OnCloseButtonClicked);
    infoButton->Clicked.Add(this, &SevenStreakEventPopup::OnInfoButtonClicked);
    matchingContainer->matchingContinueButton->Clicked.Add(this,
                                                           &SevenStreakEventPopup::OnMatchingContinueButtonClicked);
    successContainer->claimButton->Clicked.Add(this, &SevenStreakEventPopup::OnClaimButtonClicked);
    // A data change refreshes the timer and the explanation alone. The counters and avatars are
    // left as they are, since an animation may be moving them.
    SevenStreakEventManager::Instance()->OnDataUpdated.Add(this, &SevenStreakEventPopup::ShowState);
  }

  // While the popup is hidden nothing is drawn here, because On_UIOPen will present it. New
  // properties on an open popup start the view over.
  void OnPropertiesSet() override {
    if (IsVisible()) Present();
  }

  // It fades in by itself: the end of a transition would release the input block, which has the screen's name too.
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    // Present has to come before the fade, since its StopAnimations kills _fadeIn.
    Present();
    canvasGroup->alpha = 0;
    _fadeIn = Engine::Tweens::Fade(*canvasGroup, 1, 0.2f);
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    // The gold counter holds the prize back until its flight, and would stay one change behind without it.
    if (std::exchange(_isPrizeUnclaimed, false)) Signals::Get<UpdateGoldWidget>().Dispatch();
    // The action is taken out of the properties before it runs, so a second close can't run the
    // same one again.
    std::exchange(Properties().CloseAction, {})();
    for (const Ref<Engine::ParticleGraphic>& particle : panelIdleParticles) particle->StopAndClear();
  }

 private:
  using Animation = SevenStreakEventPopupAnimationState;
  using Constants = SevenStreakEventConstants;

  static int PreviousCount() { return SevenStreakEventManager::Instance()->PreviousStepRemainingUserCount; }
  // The players lost in the last step: with 80 before and 60 left, 20 fell.
  static int LostCount() { return PreviousCount() - SevenStreakSave::remainingTotalUserCount; }
  // The state would not do: a won climb can be joined again while its win is shown.
  static bool IsWon() { return SevenStreakSave::currentIndex >= Constants::TotalStageCount; }
  // Any state but Joined counts as lost unless the top was reached, so a climb that ran out of
  // time needs no case of its own.
  static bool IsLost() { return SevenStreakSave::state != SevenStreakEventState::Joined && !IsWon(); }
  Animation OpeningAnimation() { return Properties().sevenStreakEventPopupAnimationState; }

  // Every tween and call has the popup as its id, so that StopAnimations reaches them all.
  template <class F>
  void After(float seconds, F f) {
    Engine::Tweens::Call(seconds, this, std::move(f)).SetId(this);
  }

  // The caller must keep the returned pointer in the callback that ends the block. _inputBlock is
  // weak: it doesn't keep the block alive, and just lets StopAnimations reach one that is still
  // owned.
  std::shared_ptr<InputBlock> BlockInput() {
    const auto block = InputBlock::Begin(SevenStreakEventManager::EventPopupName);
    _inputBlock = block;
    return block;
  }

  // Repeated calls do no more than the first: the exchange sends the gold counter back once per
  // claim, and an expired block is skipped. The fade doesn't have the popup as its id, so it is
  // killed through its own handle.
  void StopAnimations() {
    Engine::Tweens::Kill(this);
    _fadeIn.Kill(true);
    if (ladder) ladder->StopAnimations();
    if (const auto block = _inputBlock.lock()) block->Set(false);
    if (std::exchange(_isClaiming, false))
      Signals::Get<CurrencyHudGoldChangeOverridingStateRequested>().Dispatch(false);
  }

  // The same popup can be presented again while it is open, so what a former showing may have left
  // on is turned off first.
  void Present() {
    StopAnimations();
    for (Object* panel : {&matchingContainer->GetObject(), &successContainer->GetObject(), tapToContinueContainer.Get(),
                          &sevenStreakEventTutorialPanel->GetObject()})
      panel->SetActive(false);
    tooltips->ResetTutorial();
    const Animation animation = OpeningAnimation();
    // Shuffling varies which names are seen falling, which matters in the two animations that have
    // falls. The other openings keep the saved order.
    ladder->ArrangePlayersProfileFrames(animation == Animation::Progress || animation == Animation::Lose);
    // The saved end is in UTC, and the offset turns it into local time for the widget.
    timerWidget->SetWaitUntil(SevenStreakSave::endDateUTCTime + Time::LocalOffset());
    arkWorkTotalPrizeAmountText->text = SevenStreakSettings::PrizeText();

    switch (animation) {
      case Animation::None: return ShowCurrentStep();
      case Animation::Progress: return PlayProgressAnimation();
      case Animation::Lose: return PlayLoseAnimation();
      // The matching panel is given the ladder's own avatars. They go back to the stones when its
      // continue button leads to ShowCurrentStep.
      case Animation::Matching:
        artworkContainer->SetActive(false);
        topPanelContainer->SetActive(false);
        darkenBgContainer->SetActive(true);
        return matchingContainer->PlayMatchingAnimation(ladder->profileFrames);
    }
  }

  void ShowCurrentStep() {
    ArrangeAccordingToState(SevenStreakSave::currentIndex, SevenStreakSave::remainingTotalUserCount, 0);
  }

  // Shows `total` players on a step, of whom `lost` are about to fall.
  void ArrangeAccordingToState(int step, int total, int lost) {
    darkenBgContainer->SetActive(false);
    artworkContainer->SetActive(true);
    topPanelContainer->SetActive(true);
    ShowState();
    stageText->text = Format("{}/{}", step, Constants::TotalStageCount);
    playerCountText->text = Format("{}/{}", total, Constants::TotalStartPlayerCount);
    // A counter that was stopped halfway may have been left at up to 1.15 of its size.
    stageText->GetTransform().SetLocalScale(1);
    playerCountText->GetTransform().SetLocalScale(1);

    const int avatars = SevenStreakAvatarCounts::GetTotalVisualUserCountToDisplayOnStep(step, total, lost);
    // With the climb over and nothing to animate, no more avatars are placed than players are
    // left: a count of 12 avatars for 4 players would place 4.
    const bool showsResult = (IsLost() || IsWon()) && OpeningAnimation() == Animation::None;
    ladder->HideStepUIItemsUntilGivenIndex(step);
    ladder->PlacePlayersToPositions(step, showsResult ? std::min(avatars, total) : avatars);
    ladder->RestartIdleStepShake();
    for (const Ref<Engine::ParticleGraphic>& particle : panelIdleParticles) particle->Play();
  }

  // The time can run out while the popup is open. A lost level opens it with its own animation.
  void ShowState() {
    // Without the lose animation a lost climb is explained as time running out. The order of the
    // cases below matters, because isTimeUp is a part of IsLost and has to be asked first.
    const bool isTimeUp = IsLost() && OpeningAnimation() != Animation::Lose;
    timerWidget->GetObject().SetActive(!IsLost() && TimeManager::GetUtcTime() < SevenStreakSave::endDateUTCTime);
    explanationText->text = isTimeUp   ? timeUpExplanationLocalizedString
                            : IsLost() ? finishFailStateExplanationLocalizedString
                            : IsWon()  ? finishSuccessStateExplanationLocalizedString
                                       : joinStateExplanationLocalizedString;
  }

  // The save already holds the new step, so the view is built for the step before and then moved
  // on. Reaching step 4 with 60 of 80 players left draws step 3 with 80, of whom 20 are to fall,
  // and then counts to 4 and 60.
  void PlayProgressAnimation() {
    const int step = SevenStreakSave::currentIndex;
    ArrangeAccordingToState(step - 1, PreviousCount(), LostCount());
    // From here until the claim, a close has to refresh the gold counter, which On_UIClose does
    // when this is set.
    _isPrizeUnclaimed = IsWon();
    const auto block = BlockInput();
    // The block is copied through the nested callbacks, which keeps it alive until one of them
    // ends it. On a win it holds until the success panel comes up. Otherwise it is released as the
    // jumps begin, so the player may leave during them.
    const auto onJumpsCompleted = [this, block] {
      ladder->ResetAvatarSorting();
      if (!IsWon()) return;
      After(3, [this, block] {
        block->Set(false);
        darkenBgContainer->SetActive(true);
        successContainer->DisplaySuccessPanel(ladder->profileFrames);
      });
    };
    After(1, [this, step, onJumpsCompleted, block] {
      AudioManager::Play(Game::Audio::AudioEnum::SevenStreakStageCountIncrease);
      AnimateCounter(*stageText, *stageTextParticle, step - 1, step, Constants::TotalStageCount, 0)
          .InsertCall(0, this, [] { AudioManager::Play(Game::Audio::AudioEnum::SevenStreakStageCountIncrease); });
      AnimatePlayerCounter(1.25f);
      if (!IsWon()) {
        block->Set(false);
        ShowTapToContinueButtonContainer();
      }
      ladder->PlayJumpAnimations(step, true, PreviousCount(), LostCount(), {this, onJumpsCompleted});
    });
  }

  void PlayLoseAnimation() {
    const int step = SevenStreakSave::currentIndex;
    ArrangeAccordingToState(step, PreviousCount(), LostCount());
    // Unlike a step that was passed, a loss keeps the input blocked until the falls are over, and
    // the tap prompt comes after them. The step counter isn't animated, since the player stays on
    // the same step.
    const auto onJumpsCompleted = [this, block = BlockInput()] {
      ladder->ResetAvatarSorting();
      block->Set(false);
      ShowTapToContinueButtonContainer();
    };
    After(1, [this, step, onJumpsCompleted] {
      AnimatePlayerCounter(ladder->npcDelay);
      ladder->PlayJumpAnimations(step + 1, false, PreviousCount(), LostCount(), {this, onJumpsCompleted});
    });
  }

  void AnimatePlayerCounter(float delay) {
    AnimateCounter(*playerCountText, *playerCountTextParticle, PreviousCount(),
                   SevenStreakSave::remainingTotalUserCount, Constants::TotalStartPlayerCount, delay);
  }

  // The text grows, waits, and shrinks again while it counts.
  Engine::Sequence AnimateCounter(Engine::Label& text, Engine::ParticleGraphic& particle, int from, int to, int of,
                                  float delay) {
    // With a delay of 1.25 the text grows until 1.75 seconds, rests until 2.25, and counts while
    // it shrinks until 2.75, when the particles burst. From 80 to 60 of 100 it goes from 80/100 to
    // 60/100.
    constexpr float Phase = 0.5f;
    const auto burst = [&particle] {
      AudioManager::Play(Game::Audio::AudioEnum::SevenStreakCountAnimationStop);
      particle.GetObject().SetActive(true);
      particle.Play();
    };
    return Engine::Tweens::NewSequence()
        .AppendInterval(delay)
        .Append(Engine::Tweens::Scale(text.GetObject(), 1.15f, Phase))
        .AppendInterval(Phase)
        .Append(Engine::Tweens::Scale(text.GetObject(), 1, Phase))
        .Join(Game::Common::Utils::IncrementTextValue(text, from, to, Format("/{}", of), Phase, 0))
        .AppendCall(&particle, burst)
        .SetId(this);
  }

  void ShowTapToContinueButtonContainer() {
    tapToContinueContainer->SetActive(true);
    // The button waits until the text has grown in, so that a tap made during the animation
    // doesn't close the popup right away.
    tapToContinueButton->interactable = false;
    tapToContinueText->GetTransform().SetLocalScale(0.0f);
    Engine::Tweens::Scale(tapToContinueText->GetObject(), 1, 0.5f)
        .SetEase(Engine::Ease::OutCirc)
        .SetId(this)
        .OnComplete(this, [this] { tapToContinueButton->interactable = true; });
  }

  void OnMatchingContinueButtonClicked() {
    matchingContainer->GetObject().SetActive(false);
    ShowCurrentStep();
    if (!IsLost()) tooltips->ShowTutorial();  // the time can run out while the climbers gather
  }

  void OnInfoButtonClicked() {
    sevenStreakEventTutorialPanel->Show();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakPopup, ClickButtonNames::Information);
  }

  void OnClaimButtonClicked() {
    // Hiding the button keeps a second tap from requesting the prize again.
    successContainer->claimButton->GetObject().SetActive(false);
    _isPrizeUnclaimed = false;
    // Set before the request, since OnFinishedShowingRewards does nothing without it, and
    // StopAnimations needs it to know that the gold counter must be lowered again.
    _isClaiming = true;
    const auto block = BlockInput();  // The shop behind the raised gold counter would cover the rewards that follow.
    Signals::Get<CurrencyHudGoldChangeOverridingStateRequested>().Dispatch(true);
    const auto gold =
        std::make_shared<HudRewardData>(MenuRewardsType::Gold, SevenStreakEventManager::GoldEarnAmount(), GetObject());
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(
        {gold}, {this, [this, block] { OnFinishedShowingRewards(block); }});
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakPopup, ClickButtonNames::Claim);
  }

  void OnFinishedShowingRewards(const std::shared_ptr<InputBlock>& block) {
    // StopAnimations clears the flag, so rewards that finish after the popup was stopped or
    // presented anew don't close it.
    if (!_isClaiming) return;
    // The captured block stays alive for this last second. StopAnimations then releases it and
    // lowers the gold counter before the close.
    After(1, [this, block] {
      StopAnimations();
      UI_Close();
    });
  }

  void OnCloseButtonClicked() {
    // Stopping first gives back the input and the gold counter, which would otherwise stay taken
    // after the close. The end of a claim closes the popup too, but doesn't report a dismissal to
    // the manager as this does.
    StopAnimations();
    UI_Close();
    SevenStreakEventManager::Instance()->OnAutoUIDismissed();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::SevenStreakPopup, ClickButtonNames::ExitButton);
  }

  std::weak_ptr<InputBlock> _inputBlock;  // owned by the callbacks that end it
  Engine::Tween _fadeIn;
  // True from the start of a won progress animation until the claim or the close.
  bool _isPrizeUnclaimed = false;
  bool _isClaiming = false;  // The gold counter of the HUD is drawn above the popup.

  using Base = AWindowController<SevenStreakEventPopupProperties>;
  // Reflection sees the members listed here, so a new reference or text needs its entry too.
  BOOST_DESCRIBE_CLASS(SevenStreakEventPopup, (Base),
                       (canvasGroup, artworkContainer, topPanelContainer, darkenBgContainer, tapToContinueContainer,
                        ladder, tooltips, matchingContainer, successContainer, sevenStreakEventTutorialPanel,
                        timerWidget, tapToContinueButton, closeButton, infoButton, tapToContinueText,
                        arkWorkTotalPrizeAmountText, stageText, playerCountText, explanationText, stageTextParticle,
                        playerCountTextParticle, panelIdleParticles, joinStateExplanationLocalizedString,
                        finishFailStateExplanationLocalizedString, timeUpExplanationLocalizedString,
                        finishSuccessStateExplanationLocalizedString),
                       (), ())
};
ENGINE_COMPONENT(SevenStreakEventPopup);

}  // namespace
