#pragma once
#include <algorithm>

#include "app/game/GameManager.h"
#include "events/framework/BaseEventManager.h"
#include "events/framework/EventScoreSender.h"
#include "events/framework/EventUtils.h"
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

  virtual void OnNetworkReachabilityChanged(Engine::Reachability previous, Engine::Reachability current) {
    if (GameManager::CurrentGameState == GameState::None) return;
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

  void ResetScore(KnotwellEventType eventType) { _scoreSender.Reset(eventType); }

  void OnJoinStateReceived(KnotwellEventType eventType, bool state) {
    EventUtils::ChangeHasJointEventValue(eventType, state);
    if (!state) ResetScore(eventType);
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
  EventScoreSender _scoreSender{{this, &OnlineBaseEventManager::SendScoreToBackend}};
};
