#include "meta/rewards/EventLives.h"

#include <algorithm>
#include <utility>

#include "meta/rewards/PlayerHealthSaveData.h"

void EventLives::Limit(int allowedMinutes, DiffInfo reason) {
  const int allowed = std::max(allowedMinutes, 0);
  if (Minutes <= allowed || TimeManager::GetUtcTime() >= Start + std::chrono::minutes(Minutes)) return;
  reason.claimId += Format("/{}", allowed);  // each device of the player takes them back, and one of them counts
  PlayerHealthSaveData::AddUnlimitedHealthDurationInMinutes(allowed - std::exchange(Minutes, allowed), reason, true);
}
