#pragma once
#include <algorithm>

#include "events/framework/BaseEventManager.h"
#include "events/framework/EventScoreSender.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/EventUtils.h"
#include "foundation/managers/GameStatus.h"
#include "player/GlobalSaveData.h"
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
    if (QueryToBackendIntervalSeconds() > 0) this->StartRoutine(Poll());
  }

 protected:
  virtual float QueryToBackendIntervalSeconds() const = 0;  // 0 or less: no polling
  virtual bool ShouldSaveEarnedScore() const { return true; }
  virtual void FetchDataFromBackend() = 0;
  virtual void SendScoreToBackend(int amount, const Action<bool>& onComplete) = 0;  // must always call back
  // For an event whose backend adds up the pushes: fetches and passes the player's score to OnScoreFetched, if there is
  // an answer.
  virtual void FetchScore(const Action<>& onComplete) { onComplete(); }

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

  void RequestSendScoreToBackend(KnotwellEventType eventType, int amount, const Action<bool>& onComplete = {},
                                 bool isIncremental = true, bool isForced = false) {
    _scoreSender.Push({eventType, amount, isIncremental, isForced, ShouldSaveEarnedScore()}, onComplete);
  }

  // Call it when a fetch is sent, and OnScoreFetched with the answer. That returns false if a push makes the answer out
  // of date.
  int ScoreFetchMark() const { return _scoreSender.FetchMark(); }
  bool OnScoreFetched(int fetchMark, int score) {
    return _scoreSender.OnFetched({.eventType = EventType(), .isSaved = ShouldSaveEarnedScore()}, fetchMark, score);
  }

  // Returns the score that came too late for the event.
  int ResetScore(KnotwellEventType eventType) { return _scoreSender.Reset(eventType); }

  int OnJoinStateReceived(KnotwellEventType eventType, bool state) {
    EventUtils::ChangeHasJointEventValue(eventType, state);
    return state ? 0 : ResetScore(eventType);
  }

 private:
  void PushAndFetch() {
    RequestSendScoreToBackend(EventType(), 0, {this, [this] { FetchDataFromBackend(); }});
  }

  Engine::Task<> Poll() {
    co_await Engine::Seconds(3);
    for (;;) {
      if (--_queryToBackendTimer <= 0) {
        _queryToBackendTimer = QueryToBackendIntervalSeconds();
        Engine::Guarded([this] { PushAndFetch(); });
      }
      co_await Engine::Seconds(1);
    }
  }

  float _queryToBackendTimer = 0;
  UnansweredPush _cachedPush;
  EventScoreSender _scoreSender{{this, &OnlineBaseEventManager::SendScoreToBackend},
                                {this, &OnlineBaseEventManager::FetchScore},
                                [this]() -> UnansweredPush& {
                                  return ShouldSaveEarnedScore() ? EventSystemSaveData::UnansweredPushOf(EventType())
                                                                 : _cachedPush;
                                }};
};
