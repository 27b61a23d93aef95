/*
 * Registers the remote settings of the event, declares a range of 0 to 1,000,000,000 for the
 * reward, and formats the pot for the screens.
 */
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"

#include "foundation/utils/DisplayTexts.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

static const RemoteConfigDefinitionClass<SevenStreakEventRemoteConfigs> SevenStreakRemote;
static const RemoteRange SevenStreakPrizeRange(SevenStreakEventRemoteConfigs::SevenStreakEventRewardCoin, 0,
                                               1'000'000'000);

std::string SevenStreakEventRemoteConfigs::PrizeText() {
  return Game::Common::ToStoreAmountDisplayString(SevenStreakEventRewardCoin);
}
