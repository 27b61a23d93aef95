/*
 * Drives one screen of the season pass, from its opening through its buttons to its closing. The
 * season itself lives in the shared save data, which may become empty while the popup is up, so
 * code that runs later looks it up again. An opening takes one of three paths: a newly owned
 * premium plays its unlocking and then the usual arrangement, a due tutorial starts the first
 * visit, and otherwise the bar and the list catch up. Each path holds an input block that its last
 * callback releases, and closing cuts short whatever is still running. Claims and purchases go
 * through the manager and signals.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/widgets/EventUIUtils.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "store/season_pass/JourneyPassArtwork.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassEventTutorialPanel.h"
#include "store/season_pass/JourneyPassPointsBar.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

using SeasonSave = JourneyPassEventSaveData;

// The season pass. At each opening it shows what has changed since the last one: the points run into the bar, the list
// scrolls to the present step, and a new premium opens its locks. Input is blocked for that time.
class JourneyPassEventPopup : public AWindowController<JourneyPassEventPopupWindowProperties> {
 public:
  Ref<Engine::Label> eventNameText;
  Ref<TimerWidget> timerWidget;
  Ref<GenericButton> closeButton, infoButton, activatePremiumButton, premiumLabelButton, claimAllButton;
  Ref<Object> activatePremiumButtonParentRT, activatedGo;
  Ref<Engine::Image> activateButtonImage;
  Ref<Object> bottomBgContainerGo;  // the bar that claims everything
  Ref<Object> containerTransform;   // where claimed rewards rise
  Ref<BaseRewardAnimationUIItem> claimAllItem;
  Ref<Engine::ParticleGraphic> sheenUiParticle;  // the shine over the premium title
  Ref<JourneyPassStepList> stepList;
  Ref<JourneyPassPointsBar> pointsBar;
  Ref<JourneyPassArtwork> artwork;
  Ref<JourneyPassEventTutorialPanel> journeyPassEventTutorialPanel;
  Ref<Engine::Image> headerImage;
  std::vector<Ref<Engine::Image>> backgroundImages, freeImages, premiumImages;  // take the colours of the theme

  // The first visit.
  float tutorialInitialDelayBeforeStart = 0.4f, tutorialBottomToTopMoveDuration = 2.2f,
        tutorialAfterBottomToTopMoveDurationDelay = 0.3f;  // seconds
  Engine::LocalisedText tutorialFirstRewardLocalizedString, progressTutorialLocalizedString;

  // Handles the key in layers: an open tutorial panel is closed first, then the popup itself.
  // While the opening blocks input the close button is not interactable, so the key does nothing,
  // yet it still counts as handled.
  bool OnBackKey() override {
    if (journeyPassEventTutorialPanel->GetObject().IsActive())
      journeyPassEventTutorialPanel->Close();
    else if (closeButton->interactable)
      OnCloseButtonClicked();
    return true;
  }

 protected:
  void AddListeners() override {
    using Self = JourneyPassEventPopup;
    closeButton->Clicked.Add(this, &Self::OnCloseButtonClicked);
    infoButton->Clicked.Add(this, [this] {
      OnInfoButtonClicked(false);
      SendClick(ClickButtonNames::Information);
    });
    for (const auto& button : {activatePremiumButton, premiumLabelButton})
      button->Clicked.Add(this, [this] {
        OnRequestShowActivatePremium();
        ResetActivateButtonAnimation();
        SendClick(ClickButtonNames::JourneyPassActivate);
      });
    claimAllButton->Clicked.Add(this, &Self::OnClaimAllButtonClicked);
    pointsBar->progressBarButton->Clicked.Add(this, &Self::OnProgressBarButtonClicked);
    // Both signals lead to the same handler, since a claimed bonus bank may also change what is
    // left to claim.
    Signals::Get<JourneyPassEventDataUpdated>().AddListener(this, &Self::OnJourneyPassEventDataUpdated);
    Signals::Get<JourneyPassEventBonusBankClaimed>().AddListener(this, &Self::OnJourneyPassEventDataUpdated);
    stepList->RequestShowActivatePremium = {this, &Self::OnRequestShowActivatePremium};
    stepList->RequestShowActivationButtonAnimation = {this, &Self::OnRequestShowActivationButtonAnimation};
    stepList->RequestHideActivationButtonAnimation = {this, &Self::ResetActivateButtonAnimation};
    // Remembers the resting colour and scale of the button. ResetActivateButtonAnimation returns
    // to these values, so they have to be taken before a pulse has changed them.
    _activateButtonColor = activateButtonImage->color;
    _activatePremiumButtonInitialSize = activatePremiumButtonParentRT->GetTransform().LocalScale();
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    journeyPassEventTutorialPanel->GetObject().SetActive(false);
    if (auto& season = SeasonSave::JourneyPassEventData) {
      ArrangeTheme();
      // True at just one opening per season data. With the premium owned and the flag still false,
      // the exchange returns the old false and stores true; the next opening gets true back and
      // takes the usual path. Without the premium the exchange is not reached and the flag stays
      // as it was.
      const bool isPremiumNew = season->HasJourneyPassPremiumFromBackendOrSaveData() &&
                                !std::exchange(season->isPremiumUnlockAnimationEverPlayed,
                                               season->isPremiumUnlockAnimationEverPlayed ||
                                                   season->HasJourneyPassPremiumFromBackendOrSaveData());
      if (isPremiumNew) {
        // Saved before the animation starts, so leaving the popup halfway does not make the
        // unlocking play again.
        SeasonSave::Save();
        stepList->CreateOrUpdateRewardUIItems();
        PlayUnlockAnimations({this, &JourneyPassEventPopup::ArrangeUI});
      } else {
        ArrangeUI();
      }
    }
    sheenUiParticle->StopAndClear();
    sheenUiParticle->Play();
    Engine::Guarded([this] { artwork->PlayArtworkAnimations(); });
  }

  // Whatever the opening was doing ends here, so that input is never left blocked.
  void On_UIClose() override {
    // Stops the pending step of the first visit, which would otherwise go on working on a closed
    // popup.
    _call.Kill();
    pointsBar->StopAnimations();
    stepList->StopAnimations();
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().RemoveListener(
        this, &JourneyPassEventPopup::OnFirstRewardClaimed);
    // Hiding the tutorial may itself lead to EndTutorial; that method acts only once, so the
    // direct call here does no harm and covers the case where no tutorial is up yet.
    if (_isInTutorialSequence) {
      Signals::Get<RequestHideTutorial>().Dispatch();
      EndTutorial();
    }
    // The block is gone if the callbacks that owned it have finished, in which case there is
    // nothing to release.
    if (const auto block = _inputBlock.lock()) block->Set(false);
    ResetActivateButtonAnimation();
    sheenUiParticle->StopAndClear();
    for (int i = 0; JourneyPassEventRewardUIItem* row = stepList->Row(i); ++i) row->StopPremiumRewardFx();
    artwork->StopArtworkAnimations();
  }

 private:
  static JourneyPassEventManager& Manager() { return *JourneyPassEventManager::Instance(); }
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::JourneyPassPopup, button);
  }

  void OnCloseButtonClicked() {
    UI_Close();
    Manager().OnAutoUIDismissed();
    SendClick(ClickButtonNames::ExitButton);
  }

  void ArrangeTheme() {
    const JourneyPassEventMetaInformation& theme = Manager().GetCurrentJourneyPassEventMetaInformation();
    headerImage->sprite = theme.headerSprite;
    for (const auto& image : backgroundImages) image->color = theme.backgroundColor;
    for (const auto& image : freeImages) image->color = theme.freeColor;
    for (const auto& image : premiumImages) image->color = theme.premiumColor;
    pointsBar->progressBarIcon->sprite = theme.eventIconSprite;
    eventNameText->text = JourneyPassEventManager::GetJourneyPassEventName();
  }

  // The offer to buy and the mark of ownership take turns, so exactly one of them is active.
  void ShowPremiumState(bool isOwned) {
    activatePremiumButtonParentRT->SetActive(!isOwned);
    activatedGo->SetActive(isOwned);
  }

  // The opening of a usual visit: place the list, fill the bar, scroll on.
  void ArrangeUI() {
    // This also runs as the callback of the unlocking, and the season may have ended during that
    // time.
    if (!SeasonSave::JourneyPassEventData) return;
    const JourneyPassEventData& season = *SeasonSave::JourneyPassEventData;
    timerWidget->SetWaitUntil(season.journeyPassEventFinishTime);
    ShowPremiumState(season.HasJourneyPassPremiumFromBackendOrSaveData());
    stepList->CreateOrUpdateRewardUIItems();
    const auto block = BlockInput();
    // The first visit takes over the block and releases it itself. Nothing below runs for it, so
    // StartFirstVisit has to arrange the claim bar and the bonus bank on its own.
    if (JourneyPassEventManager::IsTutorialDue()) return StartFirstVisit(block);

    OnJourneyPassEventDataUpdated();
    stepList->journeyPassEventBonusBank->UpdateView();
    // The scroll starts at the step shown last time. Without such a record, or with -1 in it,
    // start equals end and the list simply stands at the present step.
    const int end = season.GetCurrentStepData().stepId;
    const auto& seen = SeasonSave::PopupLastAnimatedStepMinifiedData;
    const int start = seen && seen->StepId != -1 ? seen->StepId : end;
    // Each step takes 0.8 seconds, up to 4 in total: from step 3 to step 5 the scroll lasts 1.6
    // seconds, and from five steps on it stays at 4.
    const float duration = std::min(static_cast<float>(end - start) * 0.8f, 4.0f);
    stepList->MoveScrollToStep(start, start, 0, {});
    if (end - start >= 1) stepList->PrepareForScroll(start, end);
    // The callback holds the block, which keeps it alive through the whole chain: the bar runs
    // first, then the list scrolls, and only then is input given back.
    const Action<> finish(this, [block] { block->Set(false); });
    pointsBar->DoProgressBarAnimation(
        {this, [this, start, end, duration, finish] { stepList->MoveScrollToStep(start, end, duration, finish); }});
  }

  // Shows the locks opening at the step the player saw last, and leaves the scroll to the present
  // step to ArrangeUI, which comes as onComplete.
  void PlayUnlockAnimations(const Action<>& onComplete) {
    const auto block = BlockInput();
    ShowPremiumState(true);
    const auto& seen = SeasonSave::PopupLastAnimatedStepMinifiedData;
    const int start = seen ? seen->StepId : SeasonSave::JourneyPassEventData->GetCurrentStepData().stepId;
    stepList->MoveScrollToStep(start, start, 0, {});
    const auto finish = [this, onComplete, block] {
      // Released before onComplete, because ArrangeUI begins a block of its own and _inputBlock
      // remembers only the latest one.
      block->Set(false);
      stepList->UpdateAllCanvasGroups();
      onComplete();
    };
    stepList->PlayUnlockAnimations({this, finish});
    stepList->journeyPassEventBonusBank->UpdateView();
  }

  // For what the opening shows. Its last callback ends the block.
  std::shared_ptr<InputBlock> BlockInput() {
    const Action<bool> onChanged(this, &JourneyPassEventPopup::OnInputBlocked);
    const auto block = InputBlock::Begin("JourneyPassEventPopupOpening", onChanged);  // its transition has its id
    _inputBlock = block;
    return block;
  }

  // Switches the rows and the popup's own buttons together. A button added to the popup has to
  // join this list, or it will take touches during the opening.
  void OnInputBlocked(bool isBlocked) {
    stepList->ChangeClickableState(!isBlocked);
    for (const auto& button : {premiumLabelButton, activatePremiumButton, infoButton, closeButton, claimAllButton,
                               pointsBar->progressBarButton})
      button->interactable = !isBlocked;
  }

  // Runs on signals and once from ArrangeUI. If the season is gone, a visible popup closes; a
  // hidden one only has its claim bar switched off.
  void OnJourneyPassEventDataUpdated() {
    const auto& season = SeasonSave::JourneyPassEventData;
    if (!season && IsVisible()) {  // it has ended, and the tutorial would wait for a reward that is gone
      UI_Close();
      return Manager().OnAutoUIDismissed();
    }
    // The bar needs at least two unclaimed rewards: with one it stays hidden, with two it appears.
    bottomBgContainerGo->SetActive(season && !JourneyPassEventManager::IsTutorialDue() &&
                                   season->GetUnClaimedRewardCount() > 1);
  }

  // The manager has granted and saved the rewards by the time they are returned, so the animation
  // is only for show and may be cut short. With nothing to claim the rows stay as they are, but
  // the click is still reported.
  void OnClaimAllButtonClicked() {
    const std::vector<EventTypeAmount> rewards = Manager().ClaimAllRewards();
    if (!rewards.empty()) {
      EventUIUtils::PlayItemEarnAnimation(*containerTransform, {0, 0}, _claimAllBaseRewardAnimationItemPool,
                                          *claimAllItem, rewards, 1, 0.25f);
      stepList->UpdateRows();
    }
    SendClick(ClickButtonNames::ClaimAll);
  }

  // The premium.

  void OnRequestShowActivatePremium() {
    // Both premium buttons and the list come here, so the check that the premium can be bought
    // stands here once for all of them.
    if (!JourneyPassEventManager::CanBeShownAtOutOfMovePanel()) return;
    // Without a purchase the player stays in this popup. After one it makes way for the popup that
    // presents the premium rewards.
    const auto onClose = [this](bool isBought) {
      if (!isBought) return;
      UI_Close();
      Signals::Get<RequestShowJourneyPassEventPremiumRewardsPopup>().Dispatch(
          std::make_shared<JourneyPassEventPremiumRewardsPopupProperties>(true));
    };
    Signals::Get<RequestShowJourneyPassEventActivatePremiumPopup>().Dispatch(
        std::make_shared<JourneyPassEventPremiumActivatePopupProperties>(Action<bool>(), Action<bool>(this, onClose)));
  }

  void OnRequestShowActivationButtonAnimation() {
    // Goes back to the resting look first, so a repeated request neither leaves two pulses running
    // nor starts from a half-grown button.
    ResetActivateButtonAnimation();
    constexpr float Time = 0.35f;
    // Grows by 5 percent while fading to 0.7, then returns the same way, so a full pulse takes 0.7
    // seconds. It repeats without end until ResetActivateButtonAnimation kills it.
    _buttonSequence = Engine::Tweens::NewSequence()
                          .Append(Engine::Tweens::Scale(activatePremiumButtonParentRT,
                                                        _activatePremiumButtonInitialSize * 1.05f, Time))
                          .Join(Engine::Tweens::Fade(*activateButtonImage, 0.7f, Time))
                          .SetLoops(-1, Engine::LoopType::Yoyo);
  }

  // Killing the sequence leaves the button wherever the pulse had brought it, so scale and colour
  // are put back by hand.
  void ResetActivateButtonAnimation() {
    _buttonSequence.Kill();
    activatePremiumButtonParentRT->GetTransform().SetLocalScale(_activatePremiumButtonInitialSize);
    activateButtonImage->color = _activateButtonColor;
  }

  // The first visit: the list runs from its end to the top, and the player claims the first reward. Only the button
  // that the tutorial points at takes touches meanwhile.

  void StartFirstVisit(const std::shared_ptr<InputBlock>& block) {
    Manager().SendJoinedData();
    bottomBgContainerGo->SetActive(false);
    stepList->stageProgressBarImage->SetFillAmount(0);
    _isInTutorialSequence = true;
    // Recorded at the start and not at the end, so a player who leaves halfway gets the usual
    // opening next time.
    JourneyPassEventManager::SetTutorialShown();
    JourneyPassEventManager::Join();
    stepList->journeyPassEventBonusBank->UpdateView();
    stepList->MarkStage(0, 0);
    Engine::ScrollView& scroll = *stepList->journeyPassEventScrollRect;
    // Position 0 is the end of the list and 1 is its top, which is where the tween below runs to.
    scroll.SetVerticalPosition(0);
    stepList->UpdateAllCanvasGroups();
    // Marks the present state as already seen, so the next usual opening scrolls from here.
    SeasonSave::PopupLastAnimatedStepMinifiedData = SeasonSave::JourneyPassEventData->GetCurrentStateMinifiedData();
    pointsBar->DoProgressBarAnimation({});
    const auto showTop = [this, &scroll, block] {
      // Every stage of the first visit is kept in _call, replacing the one that has just finished.
      // That way On_UIClose needs to kill only this member. With the default times the reward is
      // pointed at after 0.4 + 2.2 + 0.3 = 2.9 seconds.
      _call = Engine::Tweens::ScrollY(scroll, 1, tutorialBottomToTopMoveDuration)
                  .SetEase(Engine::Ease::InOutSine)
                  .OnComplete(this, [this, block] {
                    stepList->UpdateAllCanvasGroups();
                    _call = Engine::Tweens::Call(tutorialAfterBottomToTopMoveDurationDelay, this,
                                                 [this, block] { ShowFreeRewardTutorial(block); });
                  });
    };
    _call = Engine::Tweens::Call(tutorialInitialDelayBeforeStart, this, showTop);
  }

  void ShowFreeRewardTutorial(const std::shared_ptr<InputBlock>& block) {
    JourneyPassEventRewardUIItem* row = stepList->Row(0);
    auto& season = SeasonSave::JourneyPassEventData;  // may have ended during the scroll
    const JourneyPassEventStepData* step = season ? season->FindStep(0) : nullptr;
    // Goes straight to the second hint if there is no first reward to claim; otherwise the
    // tutorial would wait for a claim that cannot come.
    if (!row || !step || !step->CanCollectFreeRewards() || step->freeRewardsAreCollected)
      return ShowProgressTutorial(*block);
    const auto properties = std::make_shared<TutorialPopupProperties>(
        std::vector<TutorialPopupTransformData>(), false,
        Engine::Replace(tutorialFirstRewardLocalizedString.Text(), "{[JourneyPassEventName]}",
                        JourneyPassEventManager::GetJourneyPassEventName()),
        Action<>());
    properties->SetCustomValues(true, 380, 310, 0, 0, 270, -420, -1, row->GetFreeRewardsButtonRectTransform());
    Signals::Get<RequestShowTutorial>().Dispatch(properties);
    // Keeps the row in place under the tutorial; EndTutorial lets the list scroll again.
    stepList->journeyPassEventScrollRect->isVertical = false;
    // The general block stays on, and this row alone is made to respond. OnFirstRewardClaimed
    // takes both exceptions back.
    row->ChangeCanvasGroupInteractability(true);
    row->ChangeFreeRewardsButtonCanvasOverridingState(true);
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().AddListener(this,
                                                                        &JourneyPassEventPopup::OnFirstRewardClaimed);
    // From here on no tween callback holds the block, and _inputBlock is only a weak pointer, so
    // this member keeps it alive until the claim.
    _claimBlock = block;
  }

  void OnFirstRewardClaimed(const JourneyPassEventStepData&) {
    // Taken out of the member and handed to the callbacks below, which own the block until
    // ShowProgressTutorial releases it.
    const auto block = std::exchange(_claimBlock, nullptr);
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().RemoveListener(
        this, &JourneyPassEventPopup::OnFirstRewardClaimed);
    // The row is used without a check because this listener is added only after the row was found.
    stepList->Row(0)->ChangeCanvasGroupInteractability(false);
    stepList->Row(0)->ChangeFreeRewardsButtonCanvasOverridingState(false);
    // Leaves the claim half a second to be seen before the hint goes, and another second before
    // the next hint, 1.5 seconds in all.
    _call = Engine::Tweens::Call(0.5f, this, [this, block] {
      Signals::Get<RequestHideTutorial>().Dispatch();
      _call = Engine::Tweens::Call(1, this, [this, block] { ShowProgressTutorial(*block); });
    });
  }

  void ShowProgressTutorial(InputBlock& block) {
    // The first visit gives input back here, since the hint about the points bar asks for a tap on
    // a button that the block had disabled.
    block.Set(false);
    pointsBar->progressBarButtonCanvas->SetOverridesSorting(true);
    const auto properties = std::make_shared<TutorialPopupProperties>(
        std::vector<TutorialPopupTransformData>(), true, progressTutorialLocalizedString.Text(),
        Action<>(this, &JourneyPassEventPopup::EndTutorial));
    properties->SetCustomValues(true, 0, 0, -170, -120, 180, 60, 3, pointsBar->progressBarButton->GetObject());
    Signals::Get<RequestShowTutorial>().Dispatch(properties);
  }

  void EndTutorial() {
    // The tutorial's own callback, the bar button and the closing of the popup can all arrive
    // here. The first one clears the flag and tidies up, and later ones return at once.
    if (!std::exchange(_isInTutorialSequence, false)) return;
    stepList->journeyPassEventScrollRect->isVertical = true;
    pointsBar->progressBarButtonCanvas->SetOverridesSorting(false);
    // Needed when the popup closes before the first claim, since OnFirstRewardClaimed has not
    // restored the row then.
    if (JourneyPassEventRewardUIItem* row = stepList->Row(0)) row->ChangeFreeRewardsButtonCanvasOverridingState(false);
    stepList->MarkStage(1, 0.25f);
  }

  // The bar button works only as the target of the second hint; outside the tutorial a tap does
  // nothing.
  void OnProgressBarButtonClicked() {
    if (!_isInTutorialSequence) return;
    Signals::Get<RequestHideTutorial>().Dispatch();
    EndTutorial();
    OnInfoButtonClicked(true);
  }

  void OnInfoButtonClicked(bool isForTutorial) {
    // EndTutorial has just begun to bring the stage mark back, so it is set to 0 again until the
    // panel closes.
    if (isForTutorial) stepList->MarkStage(0, 0);
    journeyPassEventTutorialPanel->Show({this, [this, isForTutorial] {
                                           if (isForTutorial) stepList->MarkStage(1, 0.25f);
                                         }});
  }

  bool _isInTutorialSequence = false;
  std::weak_ptr<InputBlock> _inputBlock;    // owned by the callbacks of the opening
  std::shared_ptr<InputBlock> _claimBlock;  // until the first reward is claimed
  // The pending delay or scroll of the first visit; there is one at a time.
  Engine::Tween _call;
  Engine::Sequence _buttonSequence;
  Engine::Color _activateButtonColor;
  Vec3 _activatePremiumButtonInitialSize;
  RewardAnimationItems _claimAllBaseRewardAnimationItemPool;

  using Base = AWindowController<JourneyPassEventPopupWindowProperties>;
  // Names the public fields for Boost.Describe. The private state is left out, and a new field
  // that should be described has to be added here by hand.
  BOOST_DESCRIBE_CLASS(JourneyPassEventPopup, (Base),
                       (eventNameText, timerWidget, closeButton, infoButton, activatePremiumButton, premiumLabelButton,
                        claimAllButton, activatePremiumButtonParentRT, activatedGo, activateButtonImage,
                        bottomBgContainerGo, containerTransform, claimAllItem, sheenUiParticle, stepList, pointsBar,
                        artwork, journeyPassEventTutorialPanel, headerImage, backgroundImages, freeImages,
                        premiumImages, tutorialInitialDelayBeforeStart, tutorialBottomToTopMoveDuration,
                        tutorialAfterBottomToTopMoveDurationDelay, tutorialFirstRewardLocalizedString,
                        progressTutorialLocalizedString),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventPopup);

// The class is local to this unnamed namespace, so code elsewhere opens the popup through the
// request signal given here.
const ScreenRoute JourneyPassEventPopupRoute =
    ScreenRoute::Open<RequestShowJourneyPassEventPopup>("JourneyPassEventPopup");

}  // namespace
