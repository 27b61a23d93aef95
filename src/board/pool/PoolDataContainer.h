/*
 * Holds the pool sizes planned for the coming levels, which are written together by UpdatePoolData
 * and read by the pools when they are made or topped up.
 */
#pragma once
#include <string>

#include "board/effects/skeletons/SpineTypes.h"
#include "board/items/Shared.h"
#include "board/pool/PoolInformation.h"
#include "engine/base/OrderedMap.h"

struct ItemMeta;

// The pool sizes that the coming levels need, by item class and by skeleton.
class PoolDataContainer {
 public:
  // Limits only what is created in advance.
  static constexpr int MaxInitialGenerationCountCap = 100;
  using MetaCounts = Engine::OrderedMap<Shared<ItemMeta>, int>;
  using SpineCounts = Engine::OrderedMap<SpineAnimationType, int>;

  const Engine::OrderedMap<std::string, PoolInformation>& GetTypePoolInformations() const { return _types; }
  const Engine::OrderedMap<SpineAnimationType, PoolInformation>& GetSpineTypePoolInformations() const {
    return _spines;
  }
  static bool DoesItemMetaExistInTypePoolList(const ItemMeta& itemMeta);
  void UpdatePoolData(const MetaCounts& metaTypeCountDictionary, const SpineCounts& spineTypeCountDictionary);

 private:
  void SetCount(std::string_view type, int count);

  // Has no entry for the class that DoesItemMetaExistInTypePoolList rejects; the template sets the
  // size of that pool.
  Engine::OrderedMap<std::string, PoolInformation> _types;
  Engine::OrderedMap<SpineAnimationType, PoolInformation> _spines;
};
