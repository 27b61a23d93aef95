/*
 * Fills and drives the popup of the running progressive event. Opening it starts the countdown,
 * builds one row per step from the current event and the player's save, and then picks the list of
 * steps or the explanation. Both panels share one timer and one progress bar, which
 * ToggleEventPanel moves between them. AddListeners has to come first, because it loads the texts
 * and notes where the timer and the bar belong. A tap on a row comes back here through the row's
 * callback and opens one of two bubbles.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/objects/EverySecond.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tweens.h"
#include "events/framework/ClockIconAnimator.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "events/progressive/ProgressiveEventManager.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "events/progressive/popup/DoubleRewardToolTip.h"
#include "events/progressive/popup/FakeProgressBar.h"
#include "events/progressive/popup/ProgressiveEventInfoPopupProperties.h"
#include "events/progressive/popup/ProgressiveEventPopupMissionItem.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

namespace {

// Shows the running progressive event. One panel lists its steps, the other explains it.
class ProgressiveEventPopup : public AWindowController<ProgressiveEventInfoPopupProperties> {
 public:
  Ref<Object> backGroundContainer, eventPanel, infoPanel;
  // The background takes one of these heights whenever ToggleEventPanel changes the panel.
  float eventPanelHeight = 0, infoPanelHeight = 0;
  Ref<OptimizedScrollRect> scrollRect;
  Ref<GenericButton> closeButton, infoButton, playButton;
  Ref<Object> playButtonContainer, lockedButtonContainer;
  Ref<Engine::Label> infoText, timer, eventTitle, eventTitleInner, eventTitleOuter, levelLockedText;
  Engine::LocalisedText levelLocalizedString;
  Ref<FakeProgressBar> fakeProgressBar;
  Ref<ClockIconAnimator> clockIconAnimator;
  // The two places are anchored like the timer and the bar that move onto them.
  Ref<Object> timerTransform, infoPanelClockPos, infoPanelProgressPos;
  Vec3 infoPanelProgressScale{1, 1, 1};
  Ref<Object> dummyEventVisualContainerGo, cupHuntSpineAnimationContainerGo, compassHuntSpineAnimationContainerGo,
      rocketHuntSpineAnimationContainerGo;
  Ref<Engine::BoneFollower> compassHuntBoneFollowerGraphic;
  Ref<RewardToolTip> toolTip;
  Ref<DoubleRewardToolTip> doubleToolTip;

  // Whatever could still act after closing ends here: the countdown, the delayed centring and the
  // bounce. The flag is lowered too, so the next opening does not begin as if the explanation were
  // up.
  void UI_Close() override {
    AWindowController::UI_Close();
    _countdown.Stop();
    _centerCall.Kill();
    StopInTransition();
    _isInfoPanelActive = false;
  }

  void On_BackgroundClickClose() override {
    AWindowController::On_BackgroundClickClose();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    closeButton->Clicked.Add(this, &ProgressiveEventPopup::OnCloseButtonClicked);
    infoButton->Clicked.Add(this, &ProgressiveEventPopup::OnInfoButtonClicked);
    playButton->Clicked.Add(this, &ProgressiveEventPopup::OnPlayButtonClicked);
    scrollRect->Scrolled.Add(this, &ProgressiveEventPopup::OnScrollValueChanged);
    Signals::Get<NewProgressiveEventStarted>().AddListener(this, &ProgressiveEventPopup::OnNewEventStarted);
    _structures = Engine::Resources::Load<ToolTipStructures>("TooltipStructures");
    // Home places of the timer and the bar, to which ToggleEventPanel returns them for the list of
    // steps. They must be read before that method first moves either one, or the place on the info
    // panel would be taken for home.
    _initialClockPos = timerTransform->GetRect().AnchoredPosition();
    _initialProgressPos = fakeProgressBar->Rect().AnchoredPosition();
    compassHuntBoneFollowerGraphic->SetBone("Blue");
  }

  // Sets up the buttons and the level text first, since they need no event. Then come three cases:
  // the teaser shows the explanation without a way to the steps, the first regular opening shows
  // the explanation as a tutorial, and later ones go straight to the steps.
  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    const bool isTeaser = Properties().ProgressiveEventInfoPopupType == ProgressiveEventInfoPopupType::Foreshadow;
    playButtonContainer->SetActive(!isTeaser);
    lockedButtonContainer->SetActive(isTeaser);
    levelLockedText->text =
        Format("{0} {1}", levelLocalizedString.Text(), ProgressiveEventRemoteSettings::ProgressiveEventStartLevel);
    // Everything below reads CurrentEvent(), which takes the value without testing for it.
    if (!ProgressiveEventManager::CurrentEvent()) return;
    // Ends the countdown of an earlier opening, so that two never run side by side.
    _countdown.Stop();
    _countdown = StartRoutine(Engine::EverySecond([this] { ShowRemainingTime(); }, 0));
    Initialize();

    // Has to be settled before ToggleEventPanel, which reads it to leave out the bounce when the
    // explanation is the first thing shown.
    _isInfoPanelShownOnOpen = !isTeaser && !TutorialSaveData::_isProgressiveRewardsTutorialShown;
    if (isTeaser) return ToggleEventPanel(false, false);
    if (!_isInfoPanelShownOnOpen) return ShowSteps();
    ToggleEventPanel(false, true);
    TutorialSaveData::SetProgressiveRewardsTutorialCompleted();
    Signals::Get<ProgressiveRewardsTutorialFinished>().Dispatch();
  }

 private:
  static const EventItem& CurrentEvent() { return ProgressiveEventManager::CurrentEvent().value(); }
  // The saved values belong to another event until the player has joined this one.
  static bool HasJoined() { return PlayerEventSaveData::EventID() == CurrentEvent().eventId; }
  static int SavedStep() { return HasJoined() ? PlayerEventSaveData::CurrentMissionStep() : 0; }
  // Limits the step to one that exists: with five steps all done, a saved step of 5 becomes 4. The
  // centring and the explanation then use the last step.
  static int ShownStep() { return std::min(SavedStep(), CurrentEvent().StepCount() - 1); }

  void ShowRemainingTime() {
    clockIconAnimator->TriggerChange();
    timer->text = Game::Common::ToDisplayTimeWithDay(ProgressiveEventManager::GetRemainingTime(), -1);
  }

  // Refills an open popup in place and keeps the panel that the player is looking at. A popup that
  // is not visible needs nothing, because On_UIOPen fills it.
  void OnNewEventStarted() {
    if (!IsVisible()) return;
    Initialize();
    if (infoPanel->IsSetActive())
      ShowArtwork();
    else
      ShowSteps();
  }

  void Initialize() {
    const EventItem& event = CurrentEvent();
    OptimizedScrollRect::Items rows;
    // Rows follow the order of the steps, so a row's index equals its step. ShowSteps relies on
    // this when it centres by ShownStep().
    for (int step = 0; step < event.StepCount(); ++step) rows.push_back(RowOf(event, step));
    scrollRect->UpdateData(std::move(rows), true, -1);
    // Takes the step without the limit of ShownStep(), because the bar recognises a finished event
    // by a step equal to the step count.
    fakeProgressBar->Configure(event, SavedStep(), HasJoined() ? PlayerEventSaveData::ProgressAmount() : 0);
    eventTitle->text = eventTitleInner->text = eventTitleOuter->text = event.GetEventName();
    infoText->text = _structures->InfoText(event.missionType, event.Step(ShownStep()).missionCount);
    HideToolTips();
  }

  std::shared_ptr<ProgressiveEventMissionItemData> RowOf(const EventItem& event, int step) {
    const auto row = std::make_shared<ProgressiveEventMissionItemData>();
    row->EventMission = event.Step(step);
    row->Step = step;
    row->IsLastStep = step == event.StepCount() - 1;
    // With a saved step of 2, rows 0 and 1 are collected, row 2 is active and the rest are locked.
    // The tooltip and the caption below depend on this state, so it is set before them.
    row->RewardState = step < SavedStep()    ? RewardState::Collected
                       : step == SavedStep() ? RewardState::Active
                                             : RewardState::Locked;
    row->TooltipText = _structures->ConfigureText(row->RewardState, event.missionType);
    // The order decides when several cases fit: a last step that is active is captioned as the
    // grand prize, and one already collected as collected. Locked steps before the last keep an
    // empty caption.
    if (row->RewardState == RewardState::Collected)
      row->Caption = _structures->collected.Text();
    else if (row->IsLastStep)
      row->Caption = _structures->grandPrize.Text();
    else if (row->RewardState == RewardState::Active)
      row->Caption = _structures->missionInfoText.Text();
    // A timed double boost gets the bubble with the event icons; the other rewards share the plain
    // text bubble.
    row->OnClicked = {this, row->EventMission.eventRewardType == EventRewardType::DoubleBoosterTimed
                                ? &ProgressiveEventPopup::OnDoubleRewardItemClicked
                                : &ProgressiveEventPopup::OnMissionItemClicked};
    return row;
  }

  void ShowSteps() {
    ToggleEventPanel(true, false);
    // Drops a centring that is still waiting, so that switching panels quickly leaves a single
    // scroll. ShownStep() is read when the call fires, not when it is set up.
    _centerCall.Kill();
    _centerCall = Engine::Tweens::Call(0.2f, this, [this] {
      scrollRect->SetItemPositionToCenterFromItemIndex(ShownStep(), 0.3f, Engine::Ease::OutQuad);
    });
  }

  // The one place that switches panels. A false isNormalInfoPopup together with the info panel
  // means the teaser, in which the close button closes the popup instead of leading to the steps.
  void ToggleEventPanel(bool isEventPanel, bool isNormalInfoPopup) {
    HideToolTips();
    eventPanel->SetActive(isEventPanel);
    infoPanel->SetActive(!isEventPanel);
    _isInfoPanelActive = !isEventPanel && isNormalInfoPopup;
    backGroundContainer->GetRect().SetHeight(isEventPanel ? eventPanelHeight : infoPanelHeight);
    timerTransform->GetRect().SetAnchoredPosition(isEventPanel ? _initialClockPos
                                                               : infoPanelClockPos->GetRect().AnchoredPosition());
    fakeProgressBar->Rect().SetAnchoredPosition(isEventPanel ? _initialProgressPos
                                                             : infoPanelProgressPos->GetRect().AnchoredPosition());
    fakeProgressBar->Rect().SetLocalScale(isEventPanel ? Vec3(1, 1, 1) : infoPanelProgressScale);
    if (isEventPanel) return;
    ShowArtwork();
    if (!_isInfoPanelShownOnOpen) PlayInTransition();
  }

  // A mission without artwork of its own, such as CreateBomb, falls back to the dummy container,
  // so the caller gets an object for each type.
  Object& ArtworkOf(EventMissionType missionType) const {
    switch (missionType) {
      case EventMissionType::CreateRocket:
      case EventMissionType::UseRocket:
      case EventMissionType::DestroyWithRocket: return *rocketHuntSpineAnimationContainerGo;
      case EventMissionType::DestroyBluePiece: return *cupHuntSpineAnimationContainerGo;
      case EventMissionType::DestroyRedPiece: return *compassHuntSpineAnimationContainerGo;
      default: return *dummyEventVisualContainerGo;
    }
  }

  void ShowArtwork() {
    Object& shown = ArtworkOf(CurrentEvent().missionType);
    for (const Ref<Object>& artwork : {dummyEventVisualContainerGo, cupHuntSpineAnimationContainerGo,
                                       compassHuntSpineAnimationContainerGo, rocketHuntSpineAnimationContainerGo})
      artwork->SetActive(artwork == &shown);
    // A container without a skeleton figure is simply shown; otherwise Enter plays first and Idle
    // follows it.
    if (auto* figure = shown.GetInChildren<Engine::SkeletonGraphic>(true)) {
      figure->Play("Enter");
      figure->Queue("Idle", true);
    }
  }

  void PlayInTransition() {
    // Ends a bounce that is still running, so that two tweens never pull at the same scale.
    StopInTransition();
    backGroundContainer->GetTransform().SetLocalScale(0.97f);
    _infoPopupInTransitionTween = Engine::Tweens::Scale(backGroundContainer, 1, 0.5f).SetEase(Engine::Ease::OutElastic);
  }

  void StopInTransition() {
    _infoPopupInTransitionTween.Kill();
    // A tween killed halfway would leave the container at an in-between size such as 0.98.
    backGroundContainer->GetTransform().SetLocalScale(1);
  }

  void OnInfoButtonClicked() {
    ToggleEventPanel(false, true);
    SendClick(ClickButtonNames::Information);
  }

  // The explanation leads to the steps.
  void OnCloseButtonClicked() {
    // Also true for the explanation shown on the first opening, so closing that one leads on to
    // the steps.
    if (_isInfoPanelActive) {
      PlayInTransition();
      ShowSteps();
    } else {
      UI_Close();
    }
    SendClick(ClickButtonNames::ExitButton);
  }

  void OnPlayButtonClicked() {
    UI_Close();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
    SendClick(ClickButtonNames::Play);
  }

  // The screen name follows the flag as it stands at the time of the call, so the order of this
  // call and a change of panel matters. The teaser leaves the flag down and is reported under the
  // name of the event popup.
  void SendClick(const char* button) const {
    TallymetricEventHelper::SendClickEvent(
        _isInfoPanelActive ? GameScreenNames::ProgressiveEventInfoPopup : GameScreenNames::ProgressiveEventPopup,
        button);
  }

  void OnMissionItemClicked(ProgressiveEventPopupMissionItem& row) {
    toolTip->SetText(row.ToolTipText());
    ToggleToolTip(*toolTip, row);
  }

  void OnDoubleRewardItemClicked(ProgressiveEventPopupMissionItem& row) { ToggleToolTip(*doubleToolTip, row); }

  // The bubble opens towards the middle of the screen.
  void ToggleToolTip(RewardToolTip& bubble, const ProgressiveEventPopupMissionItem& row) {
    // Any open bubble is closed first, whichever row was tapped. It takes another tap to open the
    // next one, so at most one is up.
    if (toolTip->IsShowing() || doubleToolTip->IsShowing()) return HideToolTips();
    const Vec3 reward = row.Rect().Position();
    // With the container at height 0 and a reward at height 2, the bubble goes below: its pivot is
    // 1 and it is placed at height 1. A reward at -2 gets pivot 0 and height -1.
    const bool isBelow = reward.y >= backGroundContainer->GetTransform().Position().y;
    bubble.ToolTipRect().SetPivot({0.5f, isBelow ? 1.0f : 0.0f});
    bubble.ToolTipRect().SetPosition(reward + Vec3(0, isBelow ? -1.0f : 1.0f, 0));
    bubble.Fade(true);
  }

  void OnScrollValueChanged(Vec2 position) {
    // Positions within 0.01 of either end do not count as scrolling: 0.995 leaves the bubble up,
    // 0.5 hides it.
    if (std::abs(position.y) > 0.01f && std::abs(position.y - 1) > 0.01f) HideToolTips();
  }

  void HideToolTips() {
    toolTip->Fade(false);
    doubleToolTip->Fade(false);
  }

  std::shared_ptr<ToolTipStructures> _structures;
  bool _isInfoPanelShownOnOpen = false;
  bool _isInfoPanelActive = false;  // not in the teaser
  Vec2 _initialClockPos, _initialProgressPos;
  Engine::Routine _countdown;
  // Both are killed before they are replaced and again in UI_Close.
  Engine::Tween _infoPopupInTransitionTween, _centerCall;

  using Base = AWindowController<ProgressiveEventInfoPopupProperties>;
  BOOST_DESCRIBE_CLASS(ProgressiveEventPopup, (Base),
                       (backGroundContainer, eventPanel, infoPanel, eventPanelHeight, infoPanelHeight, scrollRect,
                        closeButton, infoButton, playButton, playButtonContainer, lockedButtonContainer, infoText,
                        timer, eventTitle, eventTitleInner, eventTitleOuter, levelLockedText, levelLocalizedString,
                        fakeProgressBar, clockIconAnimator, timerTransform, infoPanelClockPos, infoPanelProgressPos,
                        infoPanelProgressScale, dummyEventVisualContainerGo, cupHuntSpineAnimationContainerGo,
                        compassHuntSpineAnimationContainerGo, rocketHuntSpineAnimationContainerGo,
                        compassHuntBoneFollowerGraphic, toolTip, doubleToolTip),
                       (), ())
};
ENGINE_COMPONENT(ProgressiveEventPopup);

// Ties the request signal to this popup. The type sent with the request is wrapped in fresh
// properties, from which On_UIOPen tells the teaser from the regular popup.
const ScreenRoute ProgressiveEventRoute = ScreenRoute::Open<OnEventPopupRequested>(
    "ProgressiveEvent_PopUp",
    [](ProgressiveEventInfoPopupType type) { return std::make_shared<ProgressiveEventInfoPopupProperties>(type); });

}  // namespace
