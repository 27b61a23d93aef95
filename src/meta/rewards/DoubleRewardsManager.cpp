/*
 * Runs a timed boost: requests extend or clear a saved end time, and a routine tells the interface
 * about it once a second until the time is over. A boost that begins during a level is saved at
 * once but counts as inactive until the menu is back. Both kinds of request end in the same
 * method, which changes the time and starts the routine if it is not running yet.
 */
#include "meta/rewards/DoubleRewardsManager.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "meta/rewards/DoubleRewardsRemoteSettings.h"
#include "meta/rewards/DoubleRewardsSaveData.h"

ENGINE_COMPONENT(DoubleRewardsManager);

namespace Game::DoubleRewards {

// Without an instance the saved time alone decides.
bool DoubleRewardsManager::IsDoubleRewardsActive() {
  return DoubleRewardsSaveData::IsInsideDoubleRewardsTime() && !(Instance() && Instance()->_startsAfterLevel);
}

int DoubleRewardsManager::DoubleRewardsRemainingTime() {
  const auto left = DoubleRewardsSaveData::DoubleRewardsDateTime() - TimeManager::GetUtcTime();
  // The cast drops fractions, so 0.9 seconds give 0, and a time that has passed is raised to 0 as
  // well.
  return static_cast<int>(std::max<std::int64_t>(std::chrono::duration_cast<std::chrono::seconds>(left).count(), 0));
}

void DoubleRewardsManager::SetDoubleBoostAnimationComplete() {
  // Cleared before the signals go out, so that their listeners already find the animation done.
  if (Instance()) Instance()->_willShowAnimation = false;
  Signals::Get<RequestArrangeDoubleBoostIndicator>().Dispatch();
  Signals::Get<RequestUpdateDoubleBoost>().Dispatch();
}

void DoubleRewardsManager::OnCreated() {
  Singleton::OnCreated();
  // A surplus instance stops here and registers no listeners, so requests are not handled twice.
  if (!IsInstance()) return;
  Signals::Get<GameStateChanged>().AddListener(this, &DoubleRewardsManager::OnGameStateChanged);
  Signals::Get<MenuShownAfterLevelFinished>().AddListener(this, [this] {
    // Must be cleared before the comparison, because IsDoubleRewardsActive reads it. If the level
    // began without a boost and one was granted in it, the comparison is now true against false.
    _startsAfterLevel = false;
    _isJustActivatedFromLevel = IsDoubleRewardsActive() != _doubleRewardsPreviousActiveState;
  });
  Signals::Get<UserDataUpdatedByBackend>().AddListener(this, &DoubleRewardsManager::StartRefreshIfNeeded);
  Signals::Get<RequestDoubleRewardsBoost>().AddListener(this, &DoubleRewardsManager::OnDoubleRewardsBoostRequested);
  Signals::Get<RequestDoubleRewardsBoostDebug>().AddListener(this,
                                                             &DoubleRewardsManager::OnDoubleRewardsBoostRequestedDebug);
  // The indicator stays hidden until the animation has played, and an interruption drops that animation.
  Signals::Get<OnMenuRewardsAreInterrupted>().AddListener(this, [] {
    if (WillShowAnimation()) SetDoubleBoostAnimationComplete();
  });
  StartRefreshIfNeeded();
}

void DoubleRewardsManager::OnGameStateChanged(GameState oldState, GameState newState) {
  _isInLevel = newState == GameState::Gameplay;
  // Lifts the delay before StartRefreshIfNeeded asks for the active state; otherwise a boost from
  // the level would not start ticking in the menu.
  _startsAfterLevel = false;
  if (newState == GameState::Menu) StartRefreshIfNeeded();
  if (oldState == GameState::Menu && newState == GameState::Gameplay)
    _doubleRewardsPreviousActiveState = IsDoubleRewardsActive();
}

void DoubleRewardsManager::OnDoubleRewardsBoostRequested(int timeInMinutes, const std::optional<DiffInfo>& diffInfo,
                                                         bool shouldSendSync) {
  // Asked before the end time changes, since afterwards the boost could already count as active.
  // An extension of a running boost therefore brings neither an animation nor a delay.
  if (DoubleRewardsRemoteSettings::DoubleRewardsIsActive && timeInMinutes != -1 && !IsDoubleRewardsActive()) {
    _willShowAnimation = true;
    _startsAfterLevel = _isInLevel;
  }
  OnDoubleRewardsBoostRequestedDebug(timeInMinutes, diffInfo, shouldSendSync);
}

void DoubleRewardsManager::OnDoubleRewardsBoostRequestedDebug(int timeInMinutes,
                                                              const std::optional<DiffInfo>& diffInfo,
                                                              bool shouldSendSync) {
  if (!DoubleRewardsRemoteSettings::DoubleRewardsIsActive) return;
  // -1 clears the timer; other values are added as minutes.
  if (timeInMinutes == -1)
    DoubleRewardsSaveData::SetDoubleRewardsTimer(TimeManager::UnsetDateTime);
  else
    DoubleRewardsSaveData::AddDoubleRewardsDurationInMinutes(timeInMinutes, diffInfo, shouldSendSync);
  Signals::Get<RequestUpdateDoubleBoost>().Dispatch();
  StartRefreshIfNeeded();
}

void DoubleRewardsManager::StartRefreshIfNeeded() {
  // The check for a running routine keeps repeated calls from starting a second one.
  if (IsDoubleRewardsActive() && !_doubleBoosterTimer.IsRunning()) _doubleBoosterTimer = StartRoutine(Refresh());
}

// The last tick comes after the end, also when less than a whole second was left at the tick before it.
Engine::Task<> DoubleRewardsManager::Refresh() {
  while (true) {
    const bool isActive = IsDoubleRewardsActive();
    Signals::Get<RequestUpdateDoubleBoost>().Dispatch();
    if (!isActive) co_return;
    co_await Engine::Seconds(1);
  }
}

}  // namespace Game::DoubleRewards
