/*
 * Registers the saved team state and filters out the lives already collected.
 */
#include "social/teams/TeamSaveData.h"

#include "foundation/utils/Lists.h"
#include "sdk/core/save/SaveDefinitionClass.h"

static const SaveDefinitionClass<TeamSaveData> teamSave(SaveFieldType::OfServer);

std::vector<TeamHealthStore> TeamSaveData::GetNotCollectedTeamHealthStores() {
  std::vector<TeamHealthStore> waiting;
  // With a, b and c listed and b collected, a and c remain, in that order.
  for (const TeamHealthStore& life : LastReceivedTeamHealthStoreResponseMessage.list)
    if (!Game::Common::Contains(CollectedTeamHealthMessageIds, life.msg_id)) waiting.push_back(life);
  return waiting;
}
