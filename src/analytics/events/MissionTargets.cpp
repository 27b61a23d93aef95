/*
 * Builds the targets of a level record, one entry for each item id, and brings them up to date
 * when the level ends. At the start the counts of the missions are added up; at the end they are
 * added up again, together with a count by health of the matching items still on the board. Both
 * passes find their entries through TargetOfItem, which keeps key and name consistent. The final
 * pass reads the live board and the missions' current counts, so it must run while both still show
 * the end of the level.
 */
#include "analytics/events/MissionTargets.h"

#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/Cell.h"
#include "board/items/MetaManager.h"
#include "board/items/Shield.h"
#include "board/level/Level.h"
#include "foundation/enums/EnumExtensions.h"

namespace TallymetricHelper::Events {

namespace {

Engine::OrderedMap<int, int> CountTargetsByHealth(const LevelMission& mission) {
  Engine::OrderedMap<int, int> counts;
  for (const Ref<BoardCell>& boardCell : BoardUtils::GetAllBoardCellsAsList()) {
    if (const Ref<Cell>& item = boardCell->Cell; item && mission.IsInTargetIds(item->ItemId())) {
      // A big item is met on several cells but must count once, so the cells other than its anchor
      // are skipped. An item over four cells would otherwise add 4 to its health entry.
      const bool isAnchor = boardCell->IsPivotCell() && item->CurrentBoardCell == boardCell;
      if ((item->IsBigItem() || item->IsBigCell()) && !isAnchor) continue;
      ++counts[item->CurrentHealth];
    }
    // Shields reached here count one by one under their own health, so two matching shields of
    // health 1 on a cell add 2 to that entry.
    for (const Ref<Shield>& shield : boardCell->Shields)
      if (mission.IsInTargetIds(shield->ItemId())) ++counts[shield->CurrentHealth];
  }
  return counts;
}

}  // namespace

TargetSpecs CreateTargetSpecsDict(const Level& level) {
  TargetSpecs targets;
  for (const auto& mission : level.missions) {
    Target& target = TargetOfItem(targets, mission->metaId);
    // Adds to the target first and then copies the sum. Two missions of 10 and 5 for one item id
    // end with 15 in both fields.
    target.remaining = target.target += mission->count;
  }
  return targets;
}

void CompleteTargetSpecs(TargetSpecs& targets, const Level& level) {
  // Clearing needs a loop of its own because missions can share an entry. If 3 and 2 are left for
  // the same item the result is 5; clearing inside the second loop would lose the 3.
  for (const auto& mission : level.missions) {
    Target& target = TargetOfItem(targets, mission->metaId);
    target.remaining = 0;
    target.detail.reset();
  }
  for (const auto& mission : level.missions) {
    Target& target = TargetOfItem(targets, mission->metaId);
    target.remaining += mission->count;
    // Missions that share an entry have the same metaId, and the first one to give details
    // supplies them.
    if (!target.detail) target.detail = GetTargetDetailsForMission(*mission);
  }
}

Target& TargetOfItem(TargetSpecs& targets, int itemId) {
  const std::string key = TallymetricEventHelper::TargetSpecPrefix + Engine::ToText(itemId);
  // emplace leaves an existing entry untouched, and first points to the entry in either case. The
  // reference lets callers change the entry in place.
  return targets.emplace(key, {.name = GetItemNameWithId(itemId)}).first->second;
}

std::string GetItemNameWithId(int id) {
  // The range of the id selects the table: below 2000 pieces, 2000 to 2999 shields, 3000 to 3999
  // obstacles, and missions from 4000. An id of 2500 is therefore looked up as a shield alone, and
  // a miss there does not try the other tables.
  if (id < 2000) {
    if (const auto meta = MetaManager::TryGetPieceMeta(id)) return ToStringFast(meta->pieceType);
  } else if (id < 3000) {
    if (const auto meta = MetaManager::TryGetShieldMeta(id)) return ToStringFast(meta->shieldType);
  } else if (id < 4000) {
    if (const auto meta = MetaManager::TryGetObstacleMeta(id)) return ToStringFast(meta->obstacleType);
  } else if (const auto meta = MetaManager::TryGetMissionMeta(id)) {
    return ToStringFast(meta->missionType);
  }
  return {};
}

std::optional<std::vector<TargetDetail>> GetTargetDetailsForMission(const LevelMission& mission) {
  if (mission.count < 1) return {};
  std::vector<TargetDetail> details;
  Engine::Guarded([&] {
    for (const auto& [health, count] : CountTargetsByHealth(mission)) {
      details.push_back({Engine::ToText(health), count});
      Log::Info("{} targetDetail : {}-{}", GetItemNameWithId(mission.metaId), health, count);
    }
  });
  // No matching item on the board gives an absent value, not an empty list, so CompleteTargetSpecs
  // lets a later mission with the same item try again.
  return details.empty() ? std::nullopt : std::optional(details);
}

}  // namespace TallymetricHelper::Events
