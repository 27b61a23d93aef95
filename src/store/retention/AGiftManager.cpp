/*
 * Turns the amounts of a gift into the reward records that are granted and shown.
 */
#include "store/retention/AGiftManager.h"

MenuRewardsDatas GiftContents::ToRecords() const {
  using Kind = EventRewardType;
  // One amount serves three kinds: BoosterMinutes 15 gives three entries of 15, one for each timed
  // booster. Boosters and super powers share this list and so end up in a single record.
  std::vector<EventTypeAmount> elements;
  if (BoosterMinutes > 0)
    for (const Kind kind : {Kind::RocketBoosterTimed, Kind::BombBoosterTimed, Kind::ColorBlasterBoosterTimed})
      elements.push_back({kind, BoosterMinutes});
  if (SuperPowers > 0)
    for (const Kind kind : {Kind::TileBreakerPower, Kind::RowBreakerPower, Kind::ColumnBreakerPower})
      elements.push_back({kind, SuperPowers});

  MenuRewardsDatas records;
  if (Gold > 0) records.push_back(std::make_shared<HudRewardData>(MenuRewardsType::Gold, Gold));
  if (LivesMinutes > 0)
    records.push_back(std::make_shared<HudRewardData>(MenuRewardsType::UnlimitedHealth, LivesMinutes));
  if (!elements.empty())
    records.push_back(std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, 1, elements));
  return records;
}
