/*
 * Passes changes of the player's records on to analytics, by overriding the observer's callbacks
 * in a single static object. Nothing here uses that object by name, so its link to the records
 * rests on the PlayerObserver base. The object is const, and so are the callbacks: they keep no
 * state and just forward.
 */
#include "analytics/PlayerValueSystem.h"
#include "analytics/TallymetricEventHelper.h"
#include "player/PlayerObserver.h"

namespace {

// Reports the changes of the player's records to analytics.
const class AnalyticsPlayerObserver : PlayerObserver {
  void OnGoldChanged(int gold) const override { TallymetricEventHelper::UpdateUserDataGold(gold); }
  void OnStarsChanged(int stars) const override { TallymetricEventHelper::UpdateUserDataStar(stars); }
  void OnLevelNumberChanged(int level) const override { TallymetricEventHelper::UpdateUserDataLevel(level); }
  void OnBoosterSpent(Game::Enum::BoosterType type) const override { TallymetricEventHelper::SetBoosterUsed(type); }
  void OnEngagementChanged() const override { PlayerValueSystem::CheckAndSendSkanPlayerValueEvent(); }

  void OnOwnedChanged(DiffItemId id, DiffItemType type, int change, int lastValue, DiffType direction,
                      const DiffInfo& info) const override {
    // The order differs from the callback's: the reasons go before lastValue and direction.
    TallymetricEventHelper::SendDiffEvent(id, type, change, info.diffReason, info.diffReasonAction, lastValue,
                                          direction, info.reasonId, info.reasonStep);
  }
} analyticsPlayerObserver;

}  // namespace
