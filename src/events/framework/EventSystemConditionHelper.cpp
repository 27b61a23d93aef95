/*
 * Turns the player's state at a level end into the condition reports that decide about offers.
 * SetConditionalParameters notes at the start of a session whether unlimited time is running, and
 * OnLevelFinished compares that memory with the present to tell that it has run out.
 */
#include "events/framework/EventSystemConditionHelper.h"

#include "events/framework/EventSystemRemoteConfigs.h"
#include "foundation/signals/EventSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerObserver.h"
#include "player/SuperPowerSaveData.h"

namespace {

// Remembers unlimited booster time for the offers that pop up when it ends.
const class EventPlayerObserver : PlayerObserver {
  void OnUnlimitedBoosterGained() const override {
    EventSystemConditionHelper::HasGainedOrSessionStartedWithUnlimitedBoosters = true;
  }
} eventPlayerObserver;

template <class Test>
bool AnyBooster(Test test) {
  return test(GlobalSaveData::RocketBooster) || test(GlobalSaveData::BombBooster) ||
         test(GlobalSaveData::ColorBlasterBooster);
}

bool HasUnlimitedBooster() {
  return AnyBooster([](const BoosterData& booster) { return booster.IsInsideUnlimitedTime(); });
}

bool LacksASuperPower() {
  for (const auto type : {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker, SuperPowerType::ColumnBreaker})
    if (SuperPowerSaveData::GetSuperPowerCount(type) == 0) return true;
  return false;
}

}  // namespace

void EventSystemConditionHelper::SetConditionalParameters() {
  HasGainedOrSessionStartedWithUnlimitedHealth = PlayerHealthManager::UnlimitedRemainingTime() > 0;
  HasGainedOrSessionStartedWithUnlimitedBoosters = HasUnlimitedBooster();
}

void EventSystemConditionHelper::OnLevelFinished(bool isSuccess) {
  using enum ConditionTriggeredAutoPopType;
  const auto& report = Signals::Get<UpdateConditionalAutoPopStatus>();
  // The receiver evaluates after as many reports as there are conditions, so each of the seven
  // must be sent once per level end, whether it holds or not.
  report.Dispatch(OnLevelFailed, !isSuccess);
  // One empty booster is enough, but unlimited time on any of the three suppresses the report.
  report.Dispatch(OnReachedZeroBoosters, !HasUnlimitedBooster() && AnyBooster([](const BoosterData& booster) {
                    return booster.boosterCount == 0;
                  }));
  report.Dispatch(OnReachedZeroSuperPowers, LacksASuperPower());
  report.Dispatch(OnReachedLowGold,
                  GlobalSaveData::_playerGold < EventSystemRemoteConfigs::minGoldForAutoPopConditions);
  report.Dispatch(OnReachedZeroHealth, PlayerHealthSaveData::_playerHealth == 0);
  report.Dispatch(OnInfiniteLivesExpired,
                  PlayerHealthManager::UnlimitedRemainingTime() < 1 && HasGainedOrSessionStartedWithUnlimitedHealth);
  // The memory is not cleared here, so an expiry is reported again at later level ends until
  // SetConditionalParameters runs anew.
  report.Dispatch(OnInfiniteBoostersExpired, !HasUnlimitedBooster() && HasGainedOrSessionStartedWithUnlimitedBoosters);
}
