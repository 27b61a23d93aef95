/*
 * Runs a backend race from the first fetch to the claimed reward. Each accepted answer passes
 * through Apply, which stores it, compares it with the one before, tells listeners and starts the
 * countdown. The menu button, the banners and the automatic popups hold no state of their own
 * about the race: they ask UserStatus(), which reads the stored answer. Joining, scoring and
 * claiming send an action to the backend. What differs between the races comes from the Race
 * parameter and from the virtual hooks.
 */
#pragma once
#include <optional>

#include "analytics/TallymetricEventHelper.h"
#include "board/level/CurrentDifficulty.h"
#include "engine/data/Record.h"
#include "engine/text/LocalisedText.h"
#include "engine/text/Terms.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "foundation/records/BackendRecords.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/AnswerOrder.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/rewards/RewardClaim.h"
#include "player/PlayerUtils.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/util/UserUtils.h"
#include "ui/popups/InternetNeededPopup.h"

// Base of the two races that the backend runs: fetching, joining, the countdown, the claim and the popups that open by
// themselves. `Race` names the records, signals and words of one race; LevelRace has them all. What counts as score is
// up to the derived manager.
template <class T, class Race>
class ARaceEventManager : public OnlineBaseEventManager<T>, public IBannerJoinEvent, public IBannerLeaderboardEvent {
 public:
  using Names = Race;
  using Information = typename Race::Information;
  using Save = typename Race::SaveData;
  using Status = decltype(Information::userStatus);
  using User = typename decltype(Information::leaderboardUsers)::value_type;

  Engine::LocalisedText bannerLeaderboardTitle;
  bool ShouldOpenLevelStartPopupAfter = false;  // The level start popup has opened the race.

  // The last answer since the game has started. Save::LastEventInfo also has that of the run before.
  const Information& CurrentEventInfo() const {
    // One shared empty record, so that a reference can be returned before the first answer too.
    static const Information none;
    return _isFetched ? Save::LastEventInfo : none;
  }
  // A count rather than a flag, because forced fetches may overlap and the first to end must not
  // hide the other.
  bool IsFetchingLeaderboard() const { return _leaderBoardRequestCount > 0; }
  // Counts down from the last answer without asking again: 100 seconds received 30 seconds ago
  // give 70. It drops below zero once the time has passed.
  int GetRemainingTimeInSeconds() const { return CurrentEventInfo().remainingTime - SecondsSinceFetch(); }
  // The backend may offer the race before the player's level allows it.
  Status UserStatus() const {
    const Status status = CurrentEventInfo().userStatus;
    return status == Status::notjoined && !IsUnlocked() ? Status::levelNotEnough : status;
  }
  // A lost race is over only when its time has run out as well; until then the player may still
  // join again.
  bool IsOver() const {
    return UserStatus() == Status::closed || (UserStatus() == Status::lose && GetRemainingTimeInSeconds() < 1);
  }
  // Whoever has lost can join another group until the race ends.
  bool CanJoin() const { return UserStatus() == Status::notjoined || (UserStatus() == Status::lose && !IsOver()); }

  // Fetches the state of the race, unless it was fetched a few seconds ago.
  void GetLeaderboard(bool isForcedFetch, bool shouldShowLoading, int customThreshold = -1,
                      const Action<bool>& onComplete = {}) {
    const int threshold = customThreshold == -1 ? FetchThreshold : customThreshold;
    const bool isRecent = _isFetched && SecondsSinceFetch() < threshold;
    // The callback also gets false when the last answer is merely recent, so false means that
    // nothing new came, not that the backend failed. Forcing skips the test of age but not
    // CanFetch().
    if (!CanFetch() || (isRecent && !isForcedFetch)) return onComplete(false);
    if (shouldShowLoading) Signals::Get<RequestLoadingPopup>().Dispatch(Race::FetchReason);
    ++_leaderBoardRequestCount;
    Send<Information>("leaderboard", {}, 5,
                      [this, shouldShowLoading, onComplete, fetch = _answers.NextRequest()](bool isAccepted,
                                                                                            const Information& answer) {
                        if (shouldShowLoading) Signals::Get<RequestCloseLoadingPopup>().Dispatch(Race::FetchReason);
                        // Counted off before the callbacks run, so that they no longer see this
                        // fetch as pending.
                        --_leaderBoardRequestCount;
                        // An answer that no longer counts is not applied, yet the callback still
                        // learns that it was accepted. Applying comes before the callback, which
                        // reads the new race.
                        if (isAccepted && _answers.Counts(fetch)) Apply(answer);
                        onComplete(isAccepted);
                        // Also after a failure: the popup waits for the end of the fetch to show the positions.
                        AnnounceUpdate();
                      });
  }

  void TryJoin(const Action<>& onComplete = {}) {
    if (!CanJoin()) return TellIfOver(onComplete);
    // Must be read before joining, because OnJoined sets it and the tutorial would then never be
    // chosen.
    const bool isFirst = !Race::JoinedBefore();
    Signals::Get<RequestLoadingPopup>().Dispatch(Race::JoinReason);
    const auto send = [this](const Action<bool>& onAnswer) { SendAction("join", {}, 5, onAnswer); };
    const auto fetch = [this](const Action<bool>& onFetched) { GetLeaderboard(true, false, -1, onFetched); };
    this->Join(send, fetch, {this, [this, isFirst, onComplete](bool isJoined) {
                               Signals::Get<RequestCloseLoadingPopup>().Dispatch(Race::JoinReason);
                               if (!isJoined) {
                                 TellIfOver(onComplete);
                                 return this->OnAutoUIDismissed();
                               }
                               onComplete();
                               if (isFirst)
                                 Signals::Get<typename Race::ShowTutorial>().Dispatch(true);
                               else
                                 Signals::Get<typename Race::ShowPopup>().Dispatch(false);
                             }});
  }

  // Use ClaimReward to claim the reward; these two are its steps. A claim is named by its group.
  void SendGetReward(const Action<ClaimAnswer>& completeAction) {
    using Answer = Game::Common::BackendStatusMessage;
    Send<Answer>("getReward", {}, 8,
                 [completeAction](bool, const Answer& answer) { completeAction(Game::Common::ReadVerdict(answer)); });
  }
  void FindOutAboutReward(const RewardClaim& claim, const Action<ClaimAnswer>& onComplete) {
    // Asks the race itself whether the claim went through. If the player is still rewarded in the
    // same group, the reward is waiting and the answer is false; another group or status means
    // true. A failed fetch leaves the question open.
    GetLeaderboard(true, false, -1, {this, [this, group = claim.reward, onComplete](bool isFetched) {
                                       const bool isWaiting =
                                           UserStatus() == Status::rewarded && CurrentEventInfo().groupID == group;
                                       onComplete(isFetched ? ClaimAnswer(!isWaiting) : std::nullopt);
                                     }});
  }
  // Reports a claim to analytics. Make it before the claim, because the next answer replaces the race.
  Action<> ReportOfClaim() const {
    return {StaticOwner(), [report = EventOf(GetRankAtFinish(), MissionStatus::claimed,
                                             ClaimedMissions(MissionStatus::claimed), Winners())] { report(); }};
  }

  // The player's entry, and its index in the backend's order; an empty entry and -1 if there is none.
  const User& GetMyUser(int& index) const {
    static const User none;
    const std::vector<User>& users = CurrentEventInfo().leaderboardUsers;
    const auto own = std::find_if(users.begin(), users.end(),
                                  [id = UserUtils::UserId()](const User& user) { return user.userID == id; });
    index = own == users.end() ? -1 : static_cast<int>(own - users.begin());
    return index < 0 ? none : *own;
  }
  // The first five, the last of them the player unless he is higher up.
  std::vector<User> GetTopPlayersAndMyPlayer() const {
    std::vector<User> users = CurrentEventInfo().leaderboardUsers;
    int own = 0;
    const User player = GetMyUser(own);
    if (users.size() > ShownPlayers) users.resize(ShownPlayers);
    // With the player at index 7, places 0 to 3 keep the leaders and the fifth goes to the player.
    // The cast keeps the comparison signed: without it, the -1 of a missing player would turn into
    // a huge number and pass the test.
    if (own >= static_cast<int>(ShownPlayers)) users.back() = player;
    return users;
  }

  void OnEventButtonOnMenuClicked() {
    if (UserStatus() != Status::notjoined) return CheckAndShowEventPopup();
    FollowCurrentEvent();
    Signals::Get<typename Race::ShowInfoPopup>().Dispatch(false, {});
  }

  // Sends what is unsent, fetches the race and opens its popup.
  void CheckAndShowEventPopup() {
    // Noted before anything is sent, as it decides the order below. A known race opens its popup
    // at once and refreshes behind it if the data is at least 5 seconds old. An unknown one is
    // fetched by force, and its popup opens only if that succeeds.
    const bool isFetchedBefore = Race::IsFetched(CurrentEventInfo());
    Signals::Get<RequestLoadingPopup>().Dispatch(Race::SendReason);
    SendUnsentScore({this, [this, isFetchedBefore](bool) {
                       Signals::Get<RequestCloseLoadingPopup>().Dispatch(Race::SendReason);
                       const Action<> showPopup(this, [] { Signals::Get<typename Race::ShowPopup>().Dispatch(false); });
                       GetLeaderboard(!isFetchedBefore, true, 5, {this, [isFetchedBefore, showPopup](bool isFetched) {
                                                                    if (isFetched && !isFetchedBefore) showPopup();
                                                                  }});
                       if (isFetchedBefore) showPopup();
                     }});
  }

  int UnlockLevel() const override { return Race::UnlockLevel(); }

  float GetEventPriority() override {
    // A finished race gives way to others by halving its priority, for instance from 10 to 5.
    const bool isOver = UserStatus() == Status::lose || UserStatus() == Status::rewarded;
    return this->GetBaseEventPriority() * (isOver ? 0.5f : 1.0f);
  }

  bool CanShowInMainMenu(EventButtonShowType type) override {
    if (!Race::IsActive()) return false;
    switch (UserStatus()) {
      case Status::levelNotEnough: return type == EventButtonShowType::Foreshadow;
      case Status::notjoined:
        // This query has a side effect: the first call after the count of joined races has changed
        // reports the race to analytics. With 1 stored and 2 joined, the exchange returns 1, sends
        // the event and stores 2, so the next call stays silent.
        if (std::exchange(Save::LastAvailableEventCount, Save::JoinedEventCount) != Save::JoinedEventCount) {
          TallymetricEventHelper::SendEventJoinEvent(Race::EventId, GameEventJoinType::click, Race::AnalyticsType);
          SaveManager::SaveClassAtFrameEnd<Save>();
        }
        return true;
      case Status::joined: return GetRemainingTimeInSeconds() > 0;
      case Status::rewarded: return true;
      case Status::lose: return !IsOver();
      case Status::closed: return false;
    }
    return false;
  }

  bool CanShowAutoPopup() const {
    const AutoPopKinds pops(Race::AutoPopType());
    if (!Race::IsActive() || !IsUnlocked()) return false;
    switch (UserStatus()) {
      case Status::rewarded: return pops.Success && !Save::IsAutoSuccessPopupShownForCurrentEvent;
      case Status::lose: return pops.Fail && !Save::IsAutoFailPopupShownForCurrentEvent;
      case Status::notjoined:
        // The invitation appears at most once per session and, for the same event, only up to the
        // configured number of times. A new event ID passes regardless of the old count, which
        // FollowCurrentEvent then resets.
        return pops.Join && !_hasShownAutoJoinPopupForThisSession &&
               (CurrentEventInfo().eventID != Save::LastEventID ||
                Save::AutoJoinPopupShowCountForCurrentEventID <
                    EventSystemRemoteConfigs::EventsAutoPopCountForEachState);
      default: return false;
    }
  }

  void ShowAutoPopup() {
    // Requested ahead of the switch because its cases return directly. The changes they make are
    // still included, as the save waits for the end of the frame.
    SaveManager::SaveClassAtFrameEnd<Save>();
    switch (UserStatus()) {
      case Status::lose: Save::IsAutoFailPopupShownForCurrentEvent = true; return CheckAndShowEventPopup();
      case Status::rewarded: Save::IsAutoSuccessPopupShownForCurrentEvent = true; return CheckAndShowEventPopup();
      case Status::notjoined:
        // Comes before the increment: for a new event it sets the count to 0, which then becomes
        // 1. The other way round, this showing would be lost.
        FollowCurrentEvent();
        ++Save::AutoJoinPopupShowCountForCurrentEventID;
        _hasShownAutoJoinPopupForThisSession = true;
        return Signals::Get<typename Race::ShowInfoPopup>().Dispatch(false, {});
      default: return;
    }
  }

  bool WillMakeActionAfterMenuRewards() override {
    // After a lost level the player is left without an automatic popup.
    return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
  }
  void EventManagerOnMenuRewardsDataAnimationFinished(AutoPopTriggerType) override { ShowAutoPopup(); }

  bool ShouldCloseLevelStartPopupAfterJoinClickAtBannerJoin() override { return false; }
  bool CanShowInBannerJoinEventPanel() override { return CanShowInMainMenu(EventButtonShowType::Normal) && CanJoin(); }
  void OnJoinButtonClicked(const Action<>& onComplete) override {
    TryJoin(onComplete);
    TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, Race::JoinClick);
  }

  bool CanShowInBannerLeaderboardPanel() override { return UserStatus() == Status::joined; }
  void OnBannerClicked() override {
    if (!MarketingSDK::IsConnectedToInternet()) return ShowInternetNeededPopup();
    OnEventButtonOnMenuClicked();
    ShouldOpenLevelStartPopupAfter = true;
    TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, Race::LeaderboardClick);
  }
  std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() override {
    std::vector<BannerLeaderboardPlayerData> rows;
    for (const User& user : GetTopPlayersAndMyPlayer()) {
      const bool isPlayer = user.userID == UserUtils::UserId();
      rows.push_back({.playerName = user.username,
                      .playerScore = user.score,
                      .playerRank = static_cast<int>(rows.size()) + 1,
                      .isPlayer = isPlayer,
                      .teamLogo = isPlayer ? Race::TeamLogo() : ""});
    }
    return rows;
  }
  std::string GetTitle() override { return bannerLeaderboardTitle; }

  void OnCreated() override {
    OnlineBaseEventManager<T>::OnCreated();
    // Only the actual instance registers, or a second copy of the manager would offer the banners
    // and answer the join request too.
    if (!this->IsInstance()) return;
    BannerEvents::RegisterJoinEvent(this->EventType(), *this);
    BannerEvents::RegisterLeaderboard(*this);
    Signals::Get<typename Race::JoinRequested>().AddListener(this, [this] { TryJoin(); });
  }
  // The races do not poll; these are the moments at which they are fetched anew.
  void OnStarted() override {
    MarketingSDK::BackendServiceManager().OnUserDataUpdated.Add(this, [this](const std::vector<std::string>& keys) {
      // A new level may unlock the race, so a change of that key fetches even if the last answer
      // is recent.
      if (std::find(keys.begin(), keys.end(), "level") != keys.end()) GetLeaderboard(true, false);
    });
  }

 protected:
  static constexpr int FetchThreshold = 15;  // seconds
  static constexpr std::size_t ShownPlayers = 5;

  virtual void OnInformationApplied() {}  // before analytics hears of a finished race
  virtual void OnRaceJoined() = 0;
  virtual void OnRaceLevelFinished(bool isSuccess) = 0;  // a level that counts, while the player is in the race
  virtual void SendUnsentScore(const Action<bool>& onComplete) {
    this->RequestSendScoreToBackend(this->EventType(), 0, onComplete);
  }
  virtual void ForgetUnsentScore() { this->ResetScore(this->EventType()); }
  virtual int GetRankAtFinish() const = 0;                      // by the id that analytics uses
  virtual int ClaimedMissions(MissionStatus status) const = 0;  // for analytics
  virtual std::vector<std::string> Winners() const = 0;
  virtual void PrepareAnswer(Information& /*answer*/) const {}

  int OwnScore() const {  // as the backend has counted it
    int index = 0;
    return GetMyUser(index).score;
  }
  // From 1; equal scores keep the backend's order. 0: not among them.
  static int RankByScore(std::vector<User> users, const std::string& id) {
    // Works on a copy, so the stored order stays. Scores of 5, 9 and 9 give the ranks 3, 1 and 2.
    std::stable_sort(users.begin(), users.end(), [](const User& a, const User& b) { return a.score > b.score; });
    const auto found = std::find_if(users.begin(), users.end(), [&](const User& user) { return user.userID == id; });
    return found == users.end() ? 0 : static_cast<int>(found - users.begin()) + 1;
  }

  bool ShouldSaveEarnedScore() const override { return false; }
  void FetchDataFromBackend() override { GetLeaderboard(false, false); }
  void FetchScore(const Action<std::optional<int>>& onFetched) override {
    GetLeaderboard(true, false, -1, {this, [this, onFetched](bool isFetched) {
                                       // An empty value keeps a failed fetch apart from a real
                                       // score of 0.
                                       onFetched(isFetched ? std::optional(OwnScore()) : std::nullopt);
                                     }});
  }
  void OnJoined() override {
    Race::JoinedBefore() = true;
    // Lowered for the new race, so that its result can be reported once and each of its result
    // popups can open once.
    Save::IsSentFinishEvent = Save::IsAutoFailPopupShownForCurrentEvent = Save::IsAutoSuccessPopupShownForCurrentEvent =
        false;
    ++Save::JoinedEventCount;
    SaveManager::SaveClassAtFrameEnd<Save>();
    OnRaceJoined();
    if (CurrentEventInfo().groupID.empty())
      Log::Error("{}{}", Race::NoGroupError, Engine::WriteJson(CurrentEventInfo()));
    // The count is 2 for a player who joins again after losing and 1 otherwise. Apply noted the
    // loss before the new answer replaced the old one.
    EventOf(_wasLost ? 2 : 1, MissionStatus::start, 0, {})();
  }
  void OnLoadingCompleted() override { GetLeaderboard(false, false); }

  void SendScoreToBackend(int amount, const Action<bool>& onComplete) override {
    SendAction("setScore", {{"score", amount}}, 8, onComplete);
  }

  // For a player outside the race the fetch is forced only if the stored answer still says that
  // the level is too low while the level now suffices. Otherwise the usual threshold applies.
  void OnLevelFinished(bool isSuccess) override {
    // What was saved counts, because the last fetch may have failed. Otherwise a race may have begun meanwhile, or the
    // level has unlocked it.
    if (!EventSystemSaveData::GetHasJoined(this->EventType()))
      return GetLeaderboard(UserStatus() == Status::levelNotEnough && IsUnlocked(), false);
    if (Race::IsActive() && CurrentDifficulty() != LevelDifficulty::CI) OnRaceLevelFinished(isSuccess);
  }

 private:
  // Also counts the time in the background.
  int SecondsSinceFetch() const { return static_cast<int>(Engine::Time::Real() - _lastFetchedTime); }
  static bool IsUnlocked() { return GlobalSaveData::Level() >= Race::UnlockLevel(); }
  // Fetching begins some levels before the race unlocks, so that the menu can already show its
  // teaser. With an unlock level of 30 and a difference of 5, it starts at level 25.
  bool CanFetch() const {
    return Race::IsActive() &&
           GlobalSaveData::Level() >=
               this->UnlockLevel() - MainMenuFloatingButtonRemoteSettings::FloatingForeshadowingMaxDifference;
  }

  template <class Answer, class F>
  void Send(const char* action, const BackendServiceManager::Variables& extra, int timeout, F onAnswer) {
    BackendServiceManager::Variables variables{{"action", action}};
    variables.insert(variables.end(), extra.begin(), extra.end());
    MarketingSDK::BackendServiceManager().SendQueryForJson<Answer>(
        Race::Field, Race::Query,
        {this, [onAnswer](bool isReceived,
                          const Answer& answer) { onAnswer(Game::Common::IsAccepted(isReceived, answer), answer); }},
        variables, {.Timeout = timeout, .IsCancelableWhenInBackground = true});
  }
  void SendAction(const char* action, const BackendServiceManager::Variables& extra, int timeout,
                  const Action<bool>& onAnswer) {
    using Game::Common::BackendStatusMessage;
    Send<BackendStatusMessage>(action, extra, timeout,
                               [onAnswer](bool isAccepted, const BackendStatusMessage&) { onAnswer(isAccepted); });
  }

  // The order matters throughout: what concerns the previous race is read before
  // Save::LastEventInfo is replaced, and the signals go out after it, so that listeners find the
  // new state.
  void Apply(Information answer) {
    PrepareAnswer(answer);
    for (User& user : answer.leaderboardUsers)
      if (user.username.empty() && user.userID == UserUtils::UserId())
        user.username = Game::Common::Utils::ShownUsername();
    const Status before = UserStatus();
    // Another device may have left the group meanwhile. What this one has not sent yet belongs to it.
    const std::string& group = Save::LastEventInfo.groupID;
    // Going from group A to group B without a join request from here drops the unsent score, which
    // would otherwise be credited to B. An empty group on either side proves no change. The check
    // has to precede the replacement below, since group refers to the stored record.
    if (!group.empty() && !answer.groupID.empty() && group != answer.groupID &&
        !EventSystemSaveData::IsJoinRequested(this->EventType()))
      ForgetUnsentScore();
    _wasLost = Save::LastEventInfo.userStatus == Status::lose;
    Save::LastEventInfo = std::move(answer);
    _isFetched = true;
    _lastFetchedTime = Engine::Time::Real();
    const Status now = UserStatus();
    // Sent only for a real change, so listeners may treat it as a transition.
    if (now != before) Signals::Get<typename Race::UserStateChanged>().Dispatch(before, now);
    OnInformationApplied();
    SendFinishEvent();
    this->OnJoinStateReceived(this->EventType(), now == Status::joined, OwnScore());
    // A running countdown reads the time anew on each turn and so follows this answer by itself; a
    // second one would double the ticks.
    if (!_isCountingDown) this->StartRoutine(CountDown());
    Signals::Get<typename Race::UserScoreChanged>().Dispatch();
    Signals::Get<typename Race::DataUpdated>().Dispatch();
    this->BackendAnswered();
  }
  // After an applied answer the listeners hear the signal a second time here, now with the fetch
  // counted off.
  void AnnounceUpdate() {
    Signals::Get<typename Race::DataUpdated>().Dispatch();
    this->DataUpdated();
  }

  // Goes on with the time of each new answer. At the end it asks for the result.
  Engine::Task<> CountDown() {
    if (GetRemainingTimeInSeconds() < 1) co_return;
    _isCountingDown = true;
    // The value is read before the wait and sent after it. Starting from 3, listeners get 3, 2 and
    // 1, but never 0.
    for (int left; (left = GetRemainingTimeInSeconds()) >= 1;) {
      co_await Engine::Seconds(1);
      Engine::Guarded([left] { Signals::Get<typename Race::Timer>().Dispatch(left); });
    }
    // Lowered before the fetch, so that its answer can start a new countdown if another race has
    // begun.
    _isCountingDown = false;
    AnnounceUpdate();
    GetLeaderboard(true, false);
  }

  // An invitation may outlast the race. `onTold` lets it go.
  void TellIfOver(const Action<>& onTold) const {
    if (!IsOver()) return;
    ShowInfoDialog(Engine::Terms::Current().Text("Races/Over"));
    onTold();
  }

  void FollowCurrentEvent() {
    // For the same event nothing changes. A new one is remembered and starts with no invitations
    // counted.
    if (std::exchange(Save::LastEventID, CurrentEventInfo().eventID) == CurrentEventInfo().eventID) return;
    Save::AutoJoinPopupShowCountForCurrentEventID = 0;
    SaveManager::SaveClassAtFrameEnd<Save>();
  }

  void SendFinishEvent() {
    const Status status = UserStatus();
    const bool isOver = status == Status::rewarded || status == Status::closed || status == Status::lose;
    // The exchange stands last on purpose: it raises the flag only if the race has ended and the
    // player has joined one before. Placed earlier, it would use up the single report while the
    // race is still running.
    if (!isOver || Save::JoinedEventCount == 0 || std::exchange(Save::IsSentFinishEvent, true)) return;
    std::vector<std::string> winners = Winners();
    // Keeps the number of entries but replaces the names: three winners become three times
    // "closed".
    if (status == Status::closed) winners.assign(winners.size(), "closed");
    EventOf(GetRankAtFinish(), MissionStatus::finished, ClaimedMissions(MissionStatus::finished), winners)();
    // Stores the raised flag, so that the next start of the game does not report the same race
    // again.
    SaveManager::SaveClass<Save>();
  }

  // Of the race as it is now; it can be sent later.
  std::function<void()> EventOf(int joinCount, MissionStatus status, int claimedMissions,
                                const std::vector<std::string>& winners) const {
    const Information& race = CurrentEventInfo();
    // These values are copied now because race refers to the stored answer, which the next one
    // replaces. The returned function can therefore outlive it.
    return [=, mission = Race::MissionId(race), total = Race::TotalMissions(race), group = race.groupID] {
      TallymetricEventHelper::SendGameEventEvent(Race::EventId, Race::AnalyticsType, joinCount, GameEventJoinType::free,
                                                 mission, status, "leaderboard", total, claimedMissions, {}, group,
                                                 winners.empty() ? std::nullopt : std::optional(winners));
    };
  }

  // On the clock of Engine::Time::Real(), in seconds; it means nothing until _isFetched is set.
  double _lastFetchedTime = 0;
  int _leaderBoardRequestCount = 0;
  // Gives each fetch its number and decides whether the answer to it is still to be applied.
  AnswerOrder _answers;
  bool _wasLost = false;  // before the last answer
  bool _isFetched = false, _isCountingDown = false, _hasShownAutoJoinPopupForThisSession = false;
};
