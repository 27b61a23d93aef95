/*
 * Shows the badge race ranking while the race runs, and its result with a reward to collect once
 * it is over. ArrangeUI derives the whole look from the BadgeRaceEventManager; besides the
 * opening, it runs whenever the race data changes, except during a claim. Leaving the popup must
 * either end its turn in the automatic sequence with OnAutoUIDismissed or disable that sequence
 * and go to the level start; Close chooses between the two. Collecting and opening the info popup
 * bypass Close and hand the end of the turn on. The header animation's events drive haptics and
 * shines, while the clouds drift on endless tweens that On_UIClose stops.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "engine/tween/Tweens.h"
#include "events/races/BadgeRaceEventManager.h"
#include "events/races/screens/BadgeRaceEventPopupMultiplierVisual.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/RewardClaim.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/ui/ALeaderboardPopup.h"
#include "ui/framework/ScreenRoute.h"

namespace {

using BadgeRace = BadgeRaceEventManager;
using BadgeStatus = BadgeRaceEventUserStatus;

// The numbers of the header animation's events.
enum HeaderEvent { LightHaptic = 0, StrongHaptic = 1, Shine = 10 };

// The ranking of the badge race with the strip of multipliers, and after the race its result and reward.
class BadgeRaceEventPopup : public ALeaderboardPopup {
 public:
  Ref<Engine::SkeletonGraphic> headerSkeleton;
  std::string headerAnimation;
  std::vector<Ref<BadgeRaceEventPopupMultiplierVisual>> multiplierVisuals;
  Ref<Object> multiplierStrip;  // above the list, which grows into its place after the race
  Ref<Object> slideAnimParentTransform;
  std::vector<Ref<Object>> cloudTransforms;
  Ref<Object> startPositionRT, endPositionRT;
  std::vector<Ref<Engine::ParticleGraphic>> badgeRaceEventShineParticles;

  void On_BackgroundClickClose() override {
    if (!parts->closeButton->GetObject().IsActive()) return;  // a reward that waits is not closed by accident
    Close();
    SendClick(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  void AddListeners() override {
    ALeaderboardPopup::AddListeners();
    // The top that the list has in the layout. ArrangeUI calculates from this value and not from
    // the current top, so repeated calls do not push the list further each time.
    _listTop = parts->rankingList->GetObject().GetRect().Top();
    Signals::Get<BadgeRaceEventDataUpdated>().AddListener(this, [this] {
      // During a claim the rearranging is skipped, because ArrangeUI may find nothing left to show
      // and would then close the popup and end its turn before the claim has answered.
      if (IsVisible() && !_isClaiming) ArrangeUI(false);
    });
    headerSkeleton->Happened.Add(this, [this](const Engine::SkeletonEntry&, const Engine::AnimationEvent& event) {
      OnHeaderEvent(event.Value);
    });
  }

  void On_UIOPen() override {
    // A claim made during an earlier opening leaves this set, which would block every later update
    // of the data.
    _isClaiming = false;
    ALeaderboardPopup::On_UIOPen();
    // The header animation starts anew, so its first shine event gets the first particle again.
    _nextIndex = 0;
    headerSkeleton->Play(headerAnimation);
    headerSkeleton->Advance(0);
    StartClouds();
  }

  void On_UIClose() override {
    ALeaderboardPopup::On_UIClose();
    // Cleared here so that the request to return to the level start holds for one opening. Close
    // reads it before it calls UI_Close.
    BadgeRace::Instance()->EventPopup_ShouldOpenLevelStartPopupAfter = false;
    // The clouds loop without end and would go on moving unseen. The list is emptied as well,
    // because StartClouds appends to it on the next opening.
    for (Engine::Tween& cloud : _cloudTweenSequences) cloud.Kill();
    _cloudTweenSequences.clear();
    for (const auto& shine : badgeRaceEventShineParticles) shine->StopAndClear();
  }

  void ArrangeUI(bool isCalledFromUIOpen) override {
    const BadgeRace& race = *BadgeRace::Instance();
    const BadgeStatus status = race.BadgeRaceEventInformation().userStatus;
    // The race is over and its result has not been shown yet. Close marks it as shown, after which
    // this no longer holds.
    const bool isUnseenResult = race.IsRaceFinishedNotRewardAndResultNotShown();
    if (race.HasNothingToShow()) {
      if (isCalledFromUIOpen) Log::Error("Must not call this popup !");
      return Close();  // the race may also end while it is shown
    }
    // Both a reward that waits and a result not yet seen count as finished. This switches the list
    // to the previous ranking and removes the strip of multipliers.
    const bool isFinished = status == BadgeStatus::rewarded || isUnseenResult;
    // A running race shows its ranking, a finished one offers to collect if the player won
    // something and otherwise just to continue.
    parts->ShowState(!isFinished ? State::Running : race.IsPlayerRewarded() ? State::Collect : State::Continue);
    // With a reward waiting, the close button is hidden, which also blocks the click on the
    // background, since On_BackgroundClickClose tests this button.
    parts->closeButton->GetObject().SetActive(status != BadgeStatus::rewarded);
    parts->ShowRemainingTime(std::chrono::seconds(race.GetRemainingTimeInSeconds()));
    multiplierStrip->SetActive(!isFinished);
    // With a list top of 300 and a strip 120 high, the top is 300 during the race and 180 after
    // it.
    parts->rankingList->GetObject().GetRect().SetTop(_listTop - (isFinished ? multiplierStrip->GetRect().Height() : 0));
    ArrangeMultiplier();
    if (race.IsWaitingForResult())
      parts->ShowWaitingForResults(BadgeRaceEventSaveData::WfrEtaRemainingSeconds());
    else
      ShowRows(race.BadgeRaceEventInformation(), isFinished);
  }

  // Starts the claim and leaves the popup open until the answer comes. The rank and the rewards
  // are read from the race now, as its data may change in the meantime.
  void OnCollectButtonClicked() override {
    BadgeRace& race = *BadgeRace::Instance();
    race.HasAutoUIAnimationMenuRewardSequence = true;
    const int rank = race.GetMyPlayerRank();
    // Holds the manager and not the popup, so it can still be called by the reward display after
    // this popup has closed.
    const auto endTurn = [&race] { race.OnAutoUIDismissed(); };
    // Must be set before the claim begins, so that a data update caused by it does not rearrange
    // or close the popup.
    _isClaiming = true;
    BadgeRaceEventSaveData::UpdateNonRewardedLeaderboardShownState(true);  // the result needs no other popup
    // The turn in the automatic sequence ends in one of two places. A paid claim ends it through
    // onShown, once the reward has been displayed; a claim that is not paid has nothing to
    // display, so the answer ends it here. Calling endTurn in both cases would end it too early
    // for a paid one.
    ClaimReward({.source = BadgeRace::ClaimId,
                 .reward = race.NameOfResult(),
                 .grants = {{GetRewardTypeAndAmountForRank(race.BadgeRaceEventInformation(), rank),
                             {DiffReason::badge_event, DiffReasonAction::badge_event_earn},
                             BadgeRace::ClaimId}},
                 .popup = {.AcquireType = race.GetEventMenuRewardType(rank),
                           .Title = rewardsLocalizedString,
                           .AnimateTitle = true,
                           .ShouldSkewText = true},
                 .requester = "BadgeRaceEventCollectButton",
                 .onShown = {&race, endTurn}},
                {this, [this, endTurn](bool isPaid) {
                   UI_Close();
                   if (!isPaid) endTurn();
                 }});
    SendClick(ClickButtonNames::Claim);
  }

  void OnContinueButtonClicked() override {
    OnCloseButtonClicked();
    SendClick(ClickButtonNames::Continue);
  }

  void OnCloseButtonClicked() override {
    Close();
    SendClick(ClickButtonNames::ExitButton);
  }

  // Calls UI_Close and not Close, since the turn is not over yet: the info popup takes it over.
  // With its flag set to false, closing that popup ends the turn instead of opening the level
  // start.
  void OnInfoButtonClicked() override {
    UI_Close();
    BadgeRace::Instance()->EventInfoPopup_ShouldOpenLevelStartPopupAfter = false;
    Signals::Get<RequestShowBadgeRaceEventInfoPopup>().Dispatch(BadgeRaceInfoPopupType::Default);
    SendClick(ClickButtonNames::Information);
  }

 private:
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::BadgeRacePopup, button);
  }

  // Takes the first of the rewards found for the rank. A rank without a reward gives an empty
  // list, which ShowRows passes on for places that win nothing.
  static std::vector<Game::MenuRewards::EventTypeAmount> GetRewardTypeAndAmountForRank(
      const BadgeRaceEventInformation& race, int rank) {
    const auto rewards = RewardsOfRank(race.leaderboardRewards, rank);
    return rewards.empty() ? std::vector<Game::MenuRewards::EventTypeAmount>() : rewards.front().GetEventTypeAmounts();
  }

  // Ends the popup's turn on every path. An unseen result is first marked as shown, so that it
  // does not come up again, and the leaderboard is requested anew.
  void Close() {
    BadgeRace& race = *BadgeRace::Instance();
    if (race.IsRaceFinishedNotRewardAndResultNotShown()) {
      BadgeRaceEventSaveData::UpdateNonRewardedLeaderboardShownState(true);
      Signals::Get<RequestFetchBadgeRaceEventLeaderboard>().Dispatch();
    }
    // Must be read before UI_Close, as On_UIClose resets it.
    const bool returnsToLevelStart = race.EventPopup_ShouldOpenLevelStartPopupAfter;
    UI_Close();
    if (!returnsToLevelStart) return race.OnAutoUIDismissed();
    race.DisableCurrentAutoUISequence();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
  }

  // Fills the strip from the remote settings. Cells beyond the number of multipliers are hidden,
  // and multipliers beyond the number of cells are not shown.
  void ArrangeMultiplier() {
    const std::vector<int> multipliers = BadgeRaceEventRemoteSettings::Multipliers();
    const int next = BadgeRace::GetNextWinStreakMultiplier();
    const auto xOf = [this](int cell) { return multiplierVisuals[cell]->GetObject().GetRect().AnchoredX(); };
    // The spacing is measured on the first two cells, so it follows the layout: cells at 100 and
    // 250 give 150. A single cell has no neighbour, hence 0.
    const float distance = multiplierVisuals.size() > 1 ? xOf(1) - xOf(0) : 0;
    for (int i = 0; i < std::ssize(multiplierVisuals); ++i) {
      BadgeRaceEventPopupMultiplierVisual& cell = *multiplierVisuals[i];
      cell.GetObject().SetActive(i < std::ssize(multipliers));
      if (i >= std::ssize(multipliers)) continue;
      // The distance must be set before SetState, which may start a slide that uses it.
      cell.SetDistanceXBetweenTwoMultiplierVisuals(distance);
      cell.SetMultiplierValue(multipliers[i]);
      // The marker is found by value: with the multipliers 1, 2 and 5 and a next one of 5, it
      // stands on cell 2. The values must differ from one another for a single marker.
      cell.SetState(multipliers[i] == next, i, slideAnimParentTransform.Get());
    }
  }

  void ShowRows(const BadgeRaceEventInformation& race, bool isFinished) {
    const std::vector<BadgeRaceEventUser>& users = isFinished ? race.prevLeaderboardUsers : race.Users();
    std::vector<RankingEntry> entries;
    for (const BadgeRaceEventUser& user : users) {
      // The place follows from the order of the users, who must therefore arrive sorted. Two
      // players with 40 badges each in the third and fourth position get the places 3 and 4, not 3
      // twice.
      const int place = static_cast<int>(entries.size()) + 1;  // also of equals, since each place has its own reward
      const bool isPlayer = user.userID == UserUtils::UserId();
      entries.push_back({.userID = user.userID,
                         .username = isPlayer && user.username.empty() ? "Player19" : user.username,
                         .rank = place,
                         .score = user.badge,
                         .endlessScore = user.eS,
                         .isPlayer = isPlayer,
                         .teamID = user.teamID,
                         .teamName = user.teamName,
                         .teamLogo = user.teamLogo,
                         .lFID = user.logoFrameID,
                         .uEID = user.usernameEffectID,
                         .fbID = user.fbID,
                         .rewards = GetRewardTypeAndAmountForRank(race, place)});
    }
    parts->rankingList->Show(entries);
  }

  // Numbers without a meaning here are ignored. The test for an empty list also protects the
  // remainder below from a division by zero.
  void OnHeaderEvent(int event) {
    if (event == StrongHaptic) HapticManager::PlayEmphasisHaptic(0.1936f, 0.5f);
    if (event == LightHaptic) HapticManager::PlayEmphasisHaptic(0.16f, 0.85f);
    if (event != Shine || badgeRaceEventShineParticles.empty()) return;
    badgeRaceEventShineParticles[_nextIndex]->Play();
    // The particles take turns, so one can fade out while the next plays. Three of them play in
    // the order 0, 1, 2, 0.
    _nextIndex = (_nextIndex + 1) % badgeRaceEventShineParticles.size();
  }

  // Each cloud drifts along a flat curve, at its own height and pace.
  void StartClouds() {
    const Vec3 start = startPositionRT->GetTransform().LocalPosition();
    const Vec3 way = endPositionRT->GetTransform().LocalPosition() - start;
    // A way of (1000, 0) gives (0, -1000), so the offsets below are fractions of the distance
    // travelled.
    const Vec3 aside(way.y, -way.x, 0);  // to the right of the way, and as long
    for (const Ref<Object>& cloud : cloudTransforms) {
      const float period = Engine::VisualRandom().Range(20.0f, 40.0f);
      const Vec3 from = start + Vec3(0, static_cast<float>(Engine::VisualRandom().Range(-20, 35)), 0);
      cloud->GetTransform().SetLocalPosition(from);
      // With that way, a cloud passes (250, -135), (500, -180) and (750, -135) relative to its
      // start and ends at (1000, 0). The start is not among the points, so the cloud is placed
      // there beforehand.
      const std::vector<Vec3> points{from + way * 0.25f + aside * 0.135f, from + way * 0.5f + aside * 0.18f,
                                     from + way * 0.75f + aside * 0.135f, from + way};
      // Jumping to a random moment within the period spreads the clouds along the way at once;
      // otherwise all would set out together. The linear pace avoids slowing down at the end of
      // each loop.
      _cloudTweenSequences.push_back(
          Engine::Tweens::PathLocal(cloud, points, period, Engine::PathShape::Smooth, 10, Engine::PathFacing::Along)
              .SetEase(Engine::Ease::Linear)
              .SetLoops(-1)
              .GoTo(Engine::VisualRandom().Range(0.0f, period)));
    }
  }

  std::vector<Engine::Tween> _cloudTweenSequences;
  std::size_t _nextIndex = 0;  // of the shine that plays next
  float _listTop = 0;
  bool _isClaiming = false;  // The race may have closed by the time of the answer.

  BOOST_DESCRIBE_CLASS(BadgeRaceEventPopup, (ALeaderboardPopup),
                       (headerSkeleton, headerAnimation, multiplierVisuals, multiplierStrip, slideAnimParentTransform,
                        cloudTransforms, startPositionRT, endPositionRT, badgeRaceEventShineParticles),
                       (), ())
};
ENGINE_COMPONENT(BadgeRaceEventPopup);

const ScreenRoute BadgeRaceEventRoute = ScreenRoute::Open<RequestShowBadgeRaceEventPopup>("BadgeRaceEventPopup");

}  // namespace
