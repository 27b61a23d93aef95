/*
 * Holds the ids that a mission accepts, one item's or a whole family's, and tests collected items
 * against them.
 */
#include "board/level/LevelMission.h"

#include <cstdlib>

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "foundation/utils/Lists.h"

LevelMission::LevelMission(int count, int metaId) : count(count) { ChangeMissionTarget(metaId); }

void LevelMission::ChangeMissionTarget(int id) {
  metaId = id;
  _targetIds = {id};
  // Ids from 5000 to 5999 are families: their items replace the id, and an unknown family matches
  // nothing.
  if (id < 5000 || id > 5999) return;
  const Shared<MissionMeta> meta = MetaManager::TryGetMissionMeta(id);
  _targetIds = meta ? meta->missionTargetIds : std::vector<int>();
}

bool LevelMission::IsInTargetIds(int id) const { return Game::Common::Contains(_targetIds, id); }

bool LevelMission::IsBasicPieceMission() const {
  return _targetIds.size() == 1 && BoardUtils::IsBasicPiece(_targetIds[0]);
}

// A collected item arrives as -1, which takes a count of 4 to 5.
void BonusLevelMission::ChangeMissionCount(int delta) {
  count += std::abs(delta);
  MissionCountChanged(count);
}
