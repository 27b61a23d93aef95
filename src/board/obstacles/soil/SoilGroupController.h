#pragma once
#include <vector>

#include "board/items/DamageType.h"
#include "engine/base/OrderedMap.h"
#include "engine/tween/Tween.h"

class SoilObstacle;

// The tiles that share a soil group id.
struct SoilGroupContainer {
  std::vector<Ref<SoilObstacle>> SoilObstacles;
  std::vector<int> GroupDamageIds;  // hits that have already shaken the group
  Ref<Object> SoilGroupGo;          // parent of the tiles
  Engine::Tween TakeDamageAnimSequence;
};

// Groups the soil tiles of a level, shakes a group as one piece and spreads its destruction from tile to tile.
class SoilGroupController {
 public:
  static inline Engine::OrderedMap<int, SoilGroupContainer> SoilGroups;

  static void Initialize();  // once all cells of a level are filled
  static void DeInitialize();
  static void AddTile(SoilObstacle& tile);
  static void RemoveTile(SoilObstacle& tile);
  static void UpdateSoilGroupsCorners();

  static void PlayNotLinkableAnimationForGroup(int groupId);
  static void PlayOnTakeDamageAnim(int groupId, int damageId);
  static void OnSoilExploded(const Ref<SoilObstacle>& start, const ItemDamageParams& itemDamageParams);
};
