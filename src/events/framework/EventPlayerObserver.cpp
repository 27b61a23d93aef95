#include "events/framework/EventSystemConditionHelper.h"
#include "player/PlayerObserver.h"

namespace {

// Remembers unlimited booster time for the offers that pop up when it ends.
const class EventPlayerObserver : PlayerObserver {
  void OnUnlimitedBoosterGained() const override {
    EventSystemConditionHelper::HasGainedOrSessionStartedWithUnlimitedBoosters = true;
  }
} eventPlayerObserver;

}  // namespace
