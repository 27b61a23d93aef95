/*
 * Turns counts of items into pool sizes for their component classes, for the parts they consist of
 * and for skeletons.
 */
#include "board/pool/PoolDataContainer.h"

#include "board/items/MetaManager.h"

namespace {

// Every board is full of these, so the template sets the size of their pool.
constexpr std::string_view AlwaysNeeded = "GenericPiece";

}  // namespace

bool PoolDataContainer::DoesItemMetaExistInTypePoolList(const ItemMeta& itemMeta) {
  return itemMeta.Component() != AlwaysNeeded;
}

// A later call for the same class replaces the number. Counts are capped, so 250 becomes 100, and
// the capacities keep their defaults.
void PoolDataContainer::SetCount(std::string_view type, int count) {
  if (type != AlwaysNeeded)
    _types[std::string(type)].initialGenerationCount = std::min(count, MaxInitialGenerationCountCap);
}

void PoolDataContainer::UpdatePoolData(const MetaCounts& metaTypeCountDictionary,
                                       const SpineCounts& spineTypeCountDictionary) {
  const auto plan = [this](const ItemMeta& meta, int count) {
    SetCount(meta.Component(), count);
    // Three items with two of a part each need 6 of that part.
    for (const auto& [part, each] : meta.parts) SetCount(part, each * count);
  };
  // The zeros come first, so that each of these classes has an entry and the real counts then
  // overwrite them.
  for (const auto& meta : MetaManager::GetAllCellMetas()) plan(*meta, 0);
  for (const auto& meta : MetaManager::GetAllShieldMetas()) plan(*meta, 0);
  for (const auto& [meta, count] : metaTypeCountDictionary) plan(*meta, count);
  for (const auto& [type, count] : spineTypeCountDictionary)
    _spines[type].initialGenerationCount = std::min(count, MaxInitialGenerationCountCap);
}
