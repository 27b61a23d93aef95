/*
 * Draws the badge race's button on the home page and plays its multiplier ribbon on request.
 * UpdateView reads the race state from the manager and turns it into a rank, a claim state, an
 * exclamation sign and either a text or the time left, while a tap asks the same manager which
 * popup fits. The ribbon runs apart from this: a signal brings a completion callback, which is
 * kept until the tween sequence ends or the button is disabled.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/framework/AEventButton.h"
#include "events/races/BadgeRaceEventManager.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/popups/InternetNeededPopup.h"

namespace {

namespace Tweens = Engine::Tweens;
using Engine::Ease;

constexpr float FoldedRibbonWidth = 70, RibbonWidth = 210;
constexpr float RibbonSeconds = 0.5f, TextFadeOutSeconds = 0.25f;
constexpr float WaitBeforeChange = 0.275f, WaitAfterChange = 0.55f;
constexpr Color NeutralColor{0.05f, 0.13f, 0.39f, 1}, RaisedColor{0.3f, 0.6f, 0, 1}, DroppedColor{0.7f, 0.05f, 0, 1};

// The floating button of the badge race. After a level, a ribbon shows how the multiplier has changed.
class BadgeRaceEventButton : public AEventButton {
 public:
  Engine::LocalisedText badgeRaceEventButtonReadyLocalizedString, badgeRaceEventButtonClaimLocalizedString;
  Engine::LocalisedText badgeRaceEventButtonFinishedLocalizedString, badgeRaceEventButtonAwaitLocalizedString;
  Ref<Object> multiplierRibbonTransform;
  Ref<Engine::Label> multiplierText;
  float multiplierAnimationDelay = 1.5f;  // how long the ribbon stays out

  IBaseEventManager* BaseEventManager() const override { return BadgeRaceEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override {
    return BadgeRaceEventRemoteSettings::BadgeRaceEventUnlockLevel;
  }

  // The reward flow waits for the ribbon, so it also hears when the button is hidden meanwhile.
  void OnDisabled() override {
    AEventButton::OnDisabled();
    multiplierSequence.Kill();
    // The callback is taken out of the field before it is called, so it cannot be raised a second
    // time, and one that requests a new ribbon does not wipe the callback stored for that.
    std::exchange(_onRibbonShown, {})();
  }

  // Brings the ribbon back to its folded, hidden start from any point of the sequence. The
  // callback is left alone, so whoever ends a ribbon early has to raise it.
  void HideMultiplierAnimation() {
    multiplierSequence.Kill();
    Engine::RectTransform& ribbon = multiplierRibbonTransform->GetRect();
    ribbon.SetPivot({0, 0.5f});
    ribbon.SetWidth(FoldedRibbonWidth);
    multiplierText->SetAlpha(0);
    multiplierText->GetTransform().SetLocalScale(1);  // The ribbon may have ended while the text was small.
    multiplierRibbonTransform->SetActive(false);
  }

 protected:
  using AEventButton::UpdateView;

  void AddListeners() override {
    Signals::Get<RequestShowBadgeRaceButtonMultiplierAnim>().AddListener(
        this, &BadgeRaceEventButton::ShowButtonMultiplierAnimation);
  }

  void OnGenericButtonClicked() override {
    if (ShowType() == EventButtonShowType::Foreshadow) {
      Signals::Get<RequestShowBadgeRaceEventInfoPopup>().Dispatch(BadgeRaceInfoPopupType::Foreshadow);
      return TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::BadgeRaceForeshadow);
    }
    OnNormalClick();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::BadgeRace);
  }

  void PreUpdateView() override { PlayIdleSpineAnimation(); }

  // The overloads for a text and for the seconds left come from the base; without the using
  // declaration above, this override would hide them.
  void UpdateView() override {
    using enum BadgeRaceEventUserStatus;
    if (ShowType() == EventButtonShowType::Foreshadow) return;
    const BadgeRaceEventManager& race = *BadgeRaceEventManager::Instance();
    const BadgeRaceEventUserStatus status = race.BadgeRaceEventInformation().userStatus;
    const bool isWaiting = race.IsWaitingForResult(), isUnseenResult = race.IsRaceFinishedNotRewardAndResultNotShown();
    const bool canStart = !isWaiting && !isUnseenResult && (status == levelNotEnough || status == notjoined);
    const int left = race.GetRemainingTimeInSeconds();
    const bool isRanked = !isWaiting && (isUnseenResult || status == rewarded || status == joined);
    ShowRank(isRanked ? race.GetMyPlayerRank() : 0);
    // Time that has run out counts as a claim state even without a reward. With status joined,
    // left 0 and no result awaited or unseen, this is true, yet the exclamation sign stays off and
    // the text is the finished one.
    isInClaimState = !isWaiting && !isUnseenResult && !canStart && (status == rewarded || left == 0);
    ChangeExclamationSignState(!isWaiting && !isUnseenResult && (canStart || status == rewarded));
    // The order matters: canStart is asked before left == 0, so a player who has not joined sees
    // the ready text even when no time is left.
    if (isWaiting)
      UpdateView(badgeRaceEventButtonAwaitLocalizedString.Text());
    else if (canStart)
      UpdateView(badgeRaceEventButtonReadyLocalizedString.Text());
    else if (!isUnseenResult && status == rewarded)
      UpdateView(badgeRaceEventButtonClaimLocalizedString.Text());
    else if (isUnseenResult || left == 0)
      UpdateView(badgeRaceEventButtonFinishedLocalizedString.Text());
    else
      UpdateView(left);
  }

 private:
  static void OnNormalClick() {
    if (!MarketingSDK::IsConnectedToInternet()) return ShowInternetNeededPopup();
    BadgeRaceEventManager& race = *BadgeRaceEventManager::Instance();
    // Both flags live in the manager and outlast a popup, so a value set on another way in would
    // still hold for the one opened here.
    race.EventInfoPopup_ShouldOpenLevelStartPopupAfter = race.EventPopup_ShouldOpenLevelStartPopupAfter = false;
    if (race.HasNothingToShow())
      Signals::Get<RequestShowBadgeRaceEventInfoPopup>().Dispatch(BadgeRaceInfoPopupType::Default);
    else
      Signals::Get<RequestShowBadgeRaceEventPopup>().Dispatch();
  }

  // Chooses between a steady ribbon and one that changes its number. A win changes it until
  // WinStreakCount reaches the number of multipliers, and a loss changes it unless the multiplier
  // was already 0. If the list had 5 entries, a win at count 4 would turn from before to after in
  // green, while at count 5 only after would be shown, in the neutral colour.
  void ShowButtonMultiplierAnimation(bool isSuccess, int id, const Action<>& onComplete) {
    const int before = BadgeRaceEventManager::GetPreviousWinStreakMultiplier();
    const int after = BadgeRaceEventManager::GetNextWinStreakMultiplier();
    const int cells = static_cast<int>(BadgeRaceEventRemoteSettings::WinStreakMultipliers.size());
    if (isSuccess ? BadgeRaceEventManager::WinStreakCount >= cells : before == 0)
      PlayRibbon(after, {}, id, onComplete);
    else
      PlayRibbon(before, Change{after, isSuccess ? RaisedColor : DroppedColor}, id, onComplete);
  }

  struct Change {
    int Multiplier;
    Color TextColor;
  };

  void PlayRibbon(int multiplier, const std::optional<Change>& change, int id, const Action<>& onComplete) {
    HideMultiplierAnimation();
    _onRibbonShown = onComplete;
    multiplierRibbonTransform->SetActive(true);
    multiplierText->text = Format("x{0}", multiplier);
    multiplierText->color = NeutralColor;
    // This has to follow the colour, whose own alpha is 1; the other way round the text would be
    // visible at once instead of fading in.
    multiplierText->SetAlpha(0);
    Engine::RectTransform& ribbon = multiplierRibbonTransform->GetRect();
    multiplierSequence = Tweens::NewSequence()
                             .Append(Tweens::Width(ribbon, RibbonWidth, RibbonSeconds).SetEase(Ease::OutBounce))
                             .Join(Tweens::Fade(*multiplierText, 1, RibbonSeconds));
    if (change)
      AppendChange(*change);
    else
      multiplierSequence.AppendInterval(multiplierAnimationDelay);
    // The ribbon closes to 0, not to its folded width, which HideMultiplierAnimation restores in
    // the same call that hides it. The text is gone halfway through.
    multiplierSequence.Append(Tweens::Width(ribbon, 0, RibbonSeconds).SetEase(Ease::InSine))
        .Join(Tweens::Fade(*multiplierText, 0, TextFadeOutSeconds));
    multiplierSequence.SetId(id);
    multiplierSequence.OnComplete(this, [this] {
      // Hiding comes first, because after the callback it would kill a ribbon that the callback
      // had just started.
      HideMultiplierAnimation();
      std::exchange(_onRibbonShown, {})();
    });
  }

  // With the default delay of 1.5 a turn takes 0.25 s, so the ribbon stays out for 0.275 + 0.25 +
  // 0.25 + 0.55 = 1.325 s. The two waits are fixed, so multiplierAnimationDelay only sets the
  // speed of the turns here.
  void AppendChange(const Change& change) {
    const float turn = multiplierAnimationDelay / 6;
    // Read while the sequence is built, right after HideMultiplierAnimation has set the scale to
    // 1. A scale left over from a killed turn would become the size the text returns to.
    const Vec3 scale = multiplierText->GetTransform().LocalScale();
    multiplierSequence.AppendInterval(WaitBeforeChange)
        .Append(Tweens::Scale(multiplierText->GetObject(), Vec3(0, 0, 1), turn).SetEase(Ease::InSine))
        .AppendCall(this,
                    [this, change] {
                      // The text is shrunk to nothing at this moment, so the swap of number and
                      // colour is not seen. The change is captured by value, because the caller's
                      // copy is gone by then.
                      multiplierText->text = Format("x{0}", change.Multiplier);
                      multiplierText->color = change.TextColor;
                    })
        .Append(Tweens::Scale(multiplierText->GetObject(), scale, turn).SetEase(Ease::OutSine))
        .AppendCall(this,
                    [this] {
                      MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Small,
                                                                  multiplierText->GetObject());
                    })
        .AppendInterval(WaitAfterChange);
  }

  Engine::Sequence multiplierSequence;
  Action<> _onRibbonShown;

  BOOST_DESCRIBE_CLASS(BadgeRaceEventButton, (AEventButton),
                       (badgeRaceEventButtonReadyLocalizedString, badgeRaceEventButtonClaimLocalizedString,
                        badgeRaceEventButtonFinishedLocalizedString, badgeRaceEventButtonAwaitLocalizedString,
                        multiplierRibbonTransform, multiplierText, multiplierAnimationDelay),
                       (), ())
};
ENGINE_COMPONENT(BadgeRaceEventButton);

const HomePageElement BadgeRaceButtonElement({HomeSlot::LeftColumn, "events/badge_race/Button",
                                              KnotwellEventType::BadgeRaceEvent});

}  // namespace
