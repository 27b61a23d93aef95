#pragma once
#include <algorithm>

#include "engine/objects/EverySecond.h"
#include "engine/tween/Tweens.h"
#include "events/framework/BaseEventManager.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/EventUtils.h"
#include "events/framework/ScoreSender.h"
#include "foundation/managers/GameStatus.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/PendingSave.h"
#include "sdk/core/save/SaveManager.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

// Base of an event whose state lives on the backend. It periodically pushes the unsent score and then fetches the
// state.
template <class T>
class OnlineBaseEventManager : public BaseEventManager<T> {
 public:
  virtual KnotwellEventType EventType() const = 0;
  virtual int UnlockLevel() const = 0;

  void OnCreated() override {
    BaseEventManager<T>::OnCreated();
    if (!this->IsInstance()) return;
    MarketingSDK::OnNetworkReachabilityChanged.Add(this, &OnlineBaseEventManager::OnNetworkReachabilityChanged);
    MarketingSDK::OnApplicationPreFocus.Add(this, &OnlineBaseEventManager::OnApplicationPreFocus);
  }

  void OnStarted() override {
    if (QueryToBackendIntervalSeconds() > 0) this->StartRoutine(Engine::EverySecond([this] { Poll(); }, 3));
  }

 protected:
  virtual float QueryToBackendIntervalSeconds() const = 0;  // 0 or less: no polling
  virtual bool ShouldSaveEarnedScore() const { return true; }
  virtual void FetchDataFromBackend() = 0;
  // Both must always call back: with whether the backend has accepted the score, and with the player's score there, or
  // without one after a failed fetch.
  virtual void SendScoreToBackend(int amount, const Action<bool>& onComplete) = 0;
  virtual void FetchScore(const Action<std::optional<int>>& onFetched) = 0;
  // The player takes part since a moment ago. It is called once for each join, by the first fetch that shows it.
  virtual void OnJoined() {}

  virtual void OnNetworkReachabilityChanged(Engine::Reachability previous, Engine::Reachability current) {
    if (GameStatus::CurrentGameState == GameState::None) return;
    if (previous == Engine::Reachability::None && current != previous) FetchDataFromBackend();
  }

  virtual void OnApplicationPreFocus(bool hasFocus) {
    if (hasFocus && MarketingSDK::RemoteConfig().IsLoadingCompleted()) PushAndFetch();
  }

  // Fetching starts before the unlock, early enough for the teaser button.
  virtual bool IsEnoughLevelForFetchData() const {
    using Settings = MainMenuFloatingButtonRemoteSettings;
    const int level = GlobalSaveData::Level();
    return level >= std::min(UnlockLevel(), Settings::FloatingForeshadowingActiveLevel) &&
           level >= UnlockLevel() - Settings::FloatingForeshadowingMaxDifference;
  }

  void RequestSendScoreToBackend(KnotwellEventType /*eventType*/, int amount, const Action<bool>& onComplete = {},
                                 bool isIncremental = true, bool isForced = false) {
    isIncremental ? _scoreSender.Add(amount, onComplete, isForced) : _scoreSender.Replace(amount, onComplete, isForced);
  }
  void SettleScore(int score) { _scoreSender.Settle(score); }  // with one that was fetched for other reasons

  // Returns the score that came too late for the event.
  int ResetScore(KnotwellEventType /*eventType*/) { return _scoreSender.Reset(); }

  // Call it with each fetched state: whether the player takes part, and his score. Returns like ResetScore.
  int OnJoinStateReceived(KnotwellEventType eventType, bool state, int score = 0) {
    SettleScore(score);
    EventUtils::ChangeHasJointEventValue(eventType, state);
    if (EventSystemSaveData::IsJoinRequested(eventType) && (state || !_isJoining)) {
      EventSystemSaveData::SetJoinRequested(eventType, false);
      if (state) OnJoined();
    }
    return state ? 0 : ResetScore(eventType);
  }

  // Lets the player join. The answer can be lost after the backend has let him in, and it can be a refusal because he
  // has joined before. So `fetch` follows in any case, and it alone decides; the request is saved until then. `onEnd`
  // gets whether the player takes part now.
  using Request = std::function<void(const Action<bool>&)>;  // which must report whether it has succeeded
  void Join(const Request& send, const Request& fetch, const Action<bool>& onEnd = {}) {
    EventSystemSaveData::SetJoinRequested(EventType(), true);
    _isJoining = true;
    const auto onAnswer = [this, fetch, onEnd](bool isAccepted) {
      // The next level counts, even if the fetch fails.
      if (isAccepted) EventUtils::ChangeHasJointEventValue(EventType(), true);
      FetchAfterJoin(fetch, onEnd, FirstFetchPause);
    };
    const auto onSaved = [=, this](bool isSaved) {
      if (isSaved) return send({this, onAnswer});
      EventSystemSaveData::SetJoinRequested(EventType(), false);
      _isJoining = false;
      onEnd(false);
    };
    PendingSave(typeid(EventSystemSaveData)).Then({this, onSaved});
  }

 private:
  static constexpr float FirstFetchPause = 2, LongestFetchPause = 60;  // seconds

  void FetchAfterJoin(const Request& fetch, const Action<bool>& onEnd, float pause) {
    fetch({this, [this, fetch, onEnd, pause](bool isFetched) {
             const bool hasJoined = isFetched && EventSystemSaveData::GetHasJoined(EventType());
             if (isFetched) _isJoining = false;
             if (isFetched && !hasJoined) EventSystemSaveData::SetJoinRequested(EventType(), false);
             onEnd(hasJoined);
             if (isFetched || !EventSystemSaveData::IsJoinRequested(EventType())) return;
             Engine::Tweens::Call(pause, this, [this, fetch, pause] {
               FetchAfterJoin(fetch, {}, std::min(2 * pause, LongestFetchPause));
             });
           }});
  }

  void PushAndFetch() {
    RequestSendScoreToBackend(EventType(), 0, {this, [this] { FetchDataFromBackend(); }});
  }

  void Poll() {
    if (--_queryToBackendTimer > 0) return;
    _queryToBackendTimer = QueryToBackendIntervalSeconds();
    PushAndFetch();
  }

  float _queryToBackendTimer = 0;
  bool _isJoining = false;  // the answer of a fetch may be older than the join
  int _cachedScore = 0;
  UnansweredPush _cachedPush;
  ScoreSender _scoreSender{{
      .TakesPart = [this] { return EventSystemSaveData::GetHasJoined(EventType()); },
      .Unsent =
          [this] {
            return ShouldSaveEarnedScore() ? EventSystemSaveData::GetEarnedEventScore(EventType()) : _cachedScore;
          },
      .SetUnsent =
          [this](int score) {
            ShouldSaveEarnedScore() ? EventSystemSaveData::SetEarnedEventScore(EventType(), score)
                                    : void(_cachedScore = score);
          },
      .Unanswered = [this]() -> UnansweredPush& {
        if (!ShouldSaveEarnedScore()) return _cachedPush;
        const auto [push, isNew] = EventSystemSaveData::UnansweredPushes.try_emplace(EventType());
        if (isNew) SaveManager::SaveClassAtFrameEnd<EventSystemSaveData>();
        return push->second;
      },
      .Send = [this](int score, const Action<bool>& onComplete) { SendScoreToBackend(score, onComplete); },
      .Fetch = [this](const Action<std::optional<int>>& onFetched) { FetchScore(onFetched); },
  }};
};

// Base of an event or offer in which the player earns no score on the backend.
template <class T>
class ScorelessOnlineEventManager : public OnlineBaseEventManager<T> {
 protected:
  void SendScoreToBackend(int, const Action<bool>& onComplete) final { onComplete(false); }
  void FetchScore(const Action<std::optional<int>>& onFetched) final { onFetched({}); }
};
