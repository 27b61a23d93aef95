#pragma once
#include "board/pool/PoolDataContainer.h"

class Level;

// Counts what the coming levels will need, so that their pools are filled before play.
class PoolDataCalculator {
 public:
  static inline PoolDataContainer LastCalculatedPoolDataContainer;

  // Called for each new level before it is announced.
  static void UpdatePoolDataContainerForNextLevels();

  static void IncrementOrCreateInDictionary(PoolDataContainer::MetaCounts& counts, const Shared<ItemMeta>& meta);
  static void CreateInDictionary(PoolDataContainer::MetaCounts& counts, const Shared<ItemMeta>& meta);
  static void AddToDictionaryIfNotContainsKey(PoolDataContainer::SpineCounts& counts, SpineAnimationType type,
                                              int value);

 private:
  static PoolDataContainer::MetaCounts CountItems(const Level& level);
  static PoolDataContainer::SpineCounts CountSkeletons(const PoolDataContainer::MetaCounts& total);
};
