/*
 * Puts the season pass button on the home page and keeps its bar, badge and text in step with the
 * saved season and the manager. PreUpdateView sets the bar and the badge, and UpdateView then
 * picks the text by looking at the badge, so the two must run in that order. After points were
 * won, PreUpdateView holds the bar and the badge at the state before the win until Animate is
 * requested. Animate lets them catch up and clears the manager's mark.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "store/season_pass/JourneyPassEventManager.h"
#include "store/season_pass/JourneyPassPopupProperties.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

using SeasonSettings = JourneyPassEventRemoteSettings;

// The season pass's button on the home page: the progress of the step that fills, and the number of rewards that wait.
class JourneyPassEventButton : public AEventButton {
 public:
  Engine::LocalisedText joinString, claimString, completedString, foreshadowLocalizedString;
  Ref<Engine::Image> progressBarImage;
  Ref<Object> rewardCountContainerGo, baseIconGo, claimStateGo;
  Ref<Engine::Label> rewardCountText;

  IBaseEventManager* BaseEventManager() const override { return JourneyPassEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override { return SeasonSettings::JourneyPassUnlockLevel; }

  void OnCreated() override {
    AEventButton::OnCreated();
    // The fill is drawn between 0.15 and 0.85: a step with 15 of 60 points has a progress of 0.25
    // and is drawn at 0.325.
    progressBarImage->SetFillAmount(RelativeFillAmount(Progress()));
  }

  void OnFrame() override {
    // The remaining time is refreshed once a second rather than on each frame. While no time text
    // is shown there is nothing to count down, so the view is left alone.
    _updateViewTimer -= Time::Delta();
    if (_updateViewTimer >= 0) return;
    _updateViewTimer = 1;
    if (!remainingTimeText->text.empty()) UpdateView();
  }

 protected:
  using AEventButton::UpdateView;

  void AddListeners() override {
    using Self = JourneyPassEventButton;
    // After a claim the badge counts what the season holds now, not the count from before the last
    // points.
    const Action<> updateBadge(this, [this] { CheckForExclamationState(false); });
    Signals::Get<RequestJourneyPassButtonUpdateView>().AddListener(this, [this] {
      if (!IsActive()) return;
      PreUpdateView();  // The text depends on the number of rewards that wait.
      UpdateView();
    });
    Signals::Get<JourneyPassEventButtonEarnAnimationRequested>().AddListener(this, &Self::Animate);
    Signals::Get<JourneyPassEventDataResetRequested>().AddListener(this, &Self::ResetRequested);
    Signals::Get<JourneyPassEventFreeRewardsAreCollected>().AddListener(this, updateBadge);
    Signals::Get<JourneyPassEventPremiumRewardsAreCollected>().AddListener(this, updateBadge);
    Signals::Get<JourneyPassEventPremiumPurchasedCompleted>().AddListener(updateBadge);
    Signals::Get<JourneyPassEventClaimAllCompleted>().AddListener(updateBadge);
    Signals::Get<JourneyPassEventBonusBankClaimed>().AddListener(updateBadge);
  }

  void PreUpdateView() override {
    // The mark stays set until Animate has finished, so a refresh in between draws the old
    // progress again and does not give away the result early. Without the mark the bar follows the
    // season, except while a fill still runs, which would otherwise jump.
    const bool willAnimate = Pass().HasEarnedPointInThisLevel();
    if (willAnimate)
      progressBarImage->SetFillAmount(RelativeFillAmount(Pass().BeforeEarnPointProgressPercentage()));
    else if (!_fillTween.IsActive())
      progressBarImage->SetFillAmount(RelativeFillAmount(Progress()));
    CheckForExclamationState(willAnimate);
  }

  void UpdateView() override {
    isInClaimState = false;
    iconImage->sprite = Pass().GetCurrentJourneyPassEventMetaInformation().eventIconSprite;
    rankText->text = "";
    // An ended season with rewards comes before the current one: it lends its icon and turns on
    // the claim state, and none of the cases below are looked at.
    if (JourneyPassEventSaveData::PreviousJourneyPassEventData) {
      iconImage->sprite = Pass().GetPreviousJourneyPassEventMetaInformation().eventIconSprite;
      isInClaimState = true;
      ChangeExclamationSignState(true);
      return UpdateView(completedString.Text());
    }
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    if (!season) return progressBarImage->SetFillAmount(0);
    // The claim state is read from the badge that CheckForExclamationState has switched, so a
    // stale badge would give a stale text here.
    isInClaimState = rewardCountContainerGo->IsSetActive();
    const auto timeLeft = season->journeyPassEventFinishTime - TimeManager::GetSystemTime();
    // The first case that fits wins: waiting rewards, an emptied bank, a season not yet joined,
    // the time left. A season past its end gets an empty text, which also stops the refresh in
    // OnFrame.
    if (isInClaimState)
      UpdateView(claimString.Text());
    else if (season->AreBonusBankAllCollected())
      UpdateView(completedString.Text());
    else if (!season->isJourneyPassEventPopupTutorialShown)
      UpdateView(joinString.Text());
    else if (timeLeft > std::chrono::seconds(0))
      UpdateView(timeLeft);
    else
      UpdateView("");
  }

  void ArrangeClaimStateChanges(bool isForceReset) override {
    AEventButton::ArrangeClaimStateChanges(isForceReset);
    baseIconGo->SetActive(!isVisualInClaimState);
    claimStateGo->SetActive(isVisualInClaimState);
  }

  void OnGenericButtonClicked() override {
    const auto sendClick = [](const char* button) {
      TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, button);
    };
    // The teaser button only explains the unlock level. It returns before the tutorial is hidden
    // or a season is looked at.
    if (ShowType() == EventButtonShowType::Foreshadow) {
      ShowInfoDialog(Engine::Replace(foreshadowLocalizedString.Text(), "{{UnlockLevel}}",
                                     Engine::ToText(SeasonSettings::JourneyPassUnlockLevel)));
      return sendClick(ClickButtonNames::JourneyPassForeshadow);
    }
    ChangeCanvasOverridingState(false);
    Signals::Get<RequestHideTutorial>().Dispatch();
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    // The order matters: rewards of the ended season are offered first, then an unjoined season is
    // joined, and only then is the end time checked. An unjoined season whose tutorial is still
    // due skips the join here.
    if (JourneyPassEventSaveData::PreviousJourneyPassEventData) {
      Signals::Get<RequestShowJourneyPassEventCollectPreviousRewardsPopup>().Dispatch();
    } else if (season && !season->isJourneyPassEventPopupTutorialShown && !JourneyPassEventManager::IsTutorialDue()) {
      // Joining comes before the popup, so the season is already marked as joined when the popup
      // opens.
      JourneyPassEventManager::Join();
      Signals::Get<RequestShowJourneyPassEventStartPopup>().Dispatch();
    } else if (season && season->journeyPassEventFinishTime < TimeManager::GetSystemTime()) {
      // Instead of opening a season that is over, this asks the manager to query the backend. The
      // return also skips the click event below.
      return Signals::Get<RequestJourneyPassEventSendQuery>().Dispatch();
    } else if (season) {
      Signals::Get<RequestShowJourneyPassEventPopup>().Dispatch(
          std::make_shared<JourneyPassEventPopupWindowProperties>());
    }
    sendClick(ClickButtonNames::JourneyPass);
  }

 private:
  static JourneyPassEventManager& Pass() { return *JourneyPassEventManager::Instance(); }
  static float Progress() {
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    return season ? season->GetCurrentStateProgressBarFillAmount() : 0;
  }
  // An empty step still shows a little, and a full one does not reach the end.
  static float RelativeFillAmount(float progress) { return 0.15f + 0.7f * progress; }

  // A new season shows the exclamation sign and no number; otherwise the badge shows the count and
  // is hidden at 0. With the argument set, the count is the one from before the last points.
  void CheckForExclamationState(bool usePreviousUnclaimedCount) {
    const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
    const bool isNew =
        season && (!season->isJourneyPassEventPopupTutorialShown || JourneyPassEventManager::IsTutorialDue());
    int count = 0;
    if (season && !isNew)
      count =
          usePreviousUnclaimedCount ? Pass().BeforeEarnPointUnclaimedRewardCount() : season->GetUnClaimedRewardCount();
    rewardCountContainerGo->SetActive(count >= 1);
    rewardCountText->text = Engine::ToText(count);
    ChangeExclamationSignState(isNew);
  }

  // Moves the bar from the state before the points to the current one and then calls back; without
  // a season it calls back at once. If the progress fell, say from 0.8 to 0.2, a step was filled:
  // the bar runs to its full mark, starts again at 0 and runs to 0.29. Going from 0 to 0 also
  // means a whole step was filled, and takes the same way.
  void Animate(const Action<>& completedCallBack) {
    if (!JourneyPassEventSaveData::JourneyPassEventData) return completedCallBack();
    const float before = Pass().BeforeEarnPointProgressPercentage(), next = Progress();
    constexpr float Time = 0.5f;
    // The badge is refreshed before UpdateView, which reads it. The mark is cleared first, or the
    // next PreUpdateView would put the old fill back.
    const auto finish = [this, completedCallBack] {
      Pass().ResetHasEarnedPointInThisLevel();
      CheckForExclamationState(false);
      UpdateView();
      completedCallBack();
    };
    const auto fillNext = [this, next, finish] {
      _fillTween = Engine::Tweens::Fill(*progressBarImage, RelativeFillAmount(next), Time).OnComplete(this, finish);
    };
    // Two fills on the same image would overwrite each other's values.
    _fillTween.Kill();
    if (next >= before && (next > 0 || before > 0)) return fillNext();
    _fillTween =
        Engine::Tweens::Fill(*progressBarImage, RelativeFillAmount(1), Time).OnComplete(this, [this, fillNext] {
          // The badge changes at the moment the bar is full, so the reward of the filled step
          // appears together with it.
          progressBarImage->SetFillAmount(0);
          CheckForExclamationState(false);
          fillNext();
        });
  }

  void ResetRequested() {
    progressBarImage->SetFillAmount(0);
    CheckForExclamationState(false);
    explanationText->text = "";
  }

  float _updateViewTimer = 1;
  Engine::Tween _fillTween;

  BOOST_DESCRIBE_CLASS(JourneyPassEventButton, (AEventButton),
                       (joinString, claimString, completedString, foreshadowLocalizedString, progressBarImage,
                        rewardCountContainerGo, baseIconGo, claimStateGo, rewardCountText),
                       (), ())
};
ENGINE_COMPONENT(JourneyPassEventButton);

const HomePageElement JourneyPassButton({HomeSlot::RightColumn, "season_pass/Button",
                                         KnotwellEventType::JourneyPassEvent});

}  // namespace
