#pragma once
#include "board/items/MissionMeta.h"
#include "board/items/NavigationMeta.h"
#include "board/items/ObstacleMeta.h"
#include "board/items/PieceMeta.h"
#include "board/items/ShieldMeta.h"
#include "engine/base/OrderedMap.h"

class Level;
class ThemeInformation;

// Holds the meta of every kind of item by id, for the current theme. A failed look-up returns an empty pointer.
class MetaManager {
 public:
  template <class Value>
  using ById = Engine::OrderedMap<int, Value>;

  // Reads the metas again when the theme has changed.
  static void Reload();
  static void ResetStaticVariables();

  // With rainbow blasters on, all colour blasters use the rainbow blaster's meta.
  static Shared<PieceMeta> TryGetPieceMeta(int id);
  static Shared<PieceMeta> TryGetPieceMeta(PieceType type) { return TryGetPieceMeta(static_cast<int>(type)); }
  static Shared<ObstacleMeta> TryGetObstacleMeta(int id);
  static Shared<ObstacleMeta> TryGetObstacleMeta(ObstacleType type) {
    return TryGetObstacleMeta(static_cast<int>(type));
  }
  static Shared<ShieldMeta> TryGetShieldMeta(int id);
  static Shared<ShieldMeta> TryGetShieldMeta(ShieldType type) { return TryGetShieldMeta(static_cast<int>(type)); }
  static Shared<NavigationMeta> TryGetNavigationMeta(int id);
  static Shared<MissionMeta> TryGetMissionMeta(int id);
  static Shared<CellMeta> TryGetCellMeta(int id);  // pieces and obstacles
  static Shared<ItemMeta> TryGetItemMeta(int id);  // all items that can be placed on the board

  // The mission that covers the item's family; -1 when there is none.
  static int GetCustomMissionIdWithItemId(int itemId);

  static const std::vector<Shared<CellMeta>>& GetAllCellMetas() { return _cellMetas; }
  static const std::vector<Shared<ShieldMeta>>& GetAllShieldMetas() { return _shieldMetas; }
  static const ById<Engine::Sprite>& ItemIdsToSpritesDict() { return _sprites; }  // at full health
  static const ById<Engine::Sprite>& ItemIdsToMissionSpritesDict() { return _missionSprites; }
  // Goals whose picture is the item at full health show it as most of them look when this level begins.
  static void ChooseMissionSprites(const Level& level);

  // Public for tests, which bring metas of their own.
  static inline ById<Shared<PieceMeta>> PieceMetasDict;
  static inline ById<Shared<ObstacleMeta>> ObstacleMetasDict;
  static inline ById<Shared<ShieldMeta>> ShieldMetasDict;
  static inline ById<Shared<NavigationMeta>> NavigationMetasDict;
  static inline ById<Shared<MissionMeta>> MissionMetasDict;
  static inline ById<int> ItemIdsToMissionMetasIdsDict;

 private:
  static void ListAll();

  static inline ById<Engine::Sprite> _sprites, _missionSprites;
  static inline std::vector<Shared<CellMeta>> _cellMetas;
  static inline std::vector<Shared<ShieldMeta>> _shieldMetas;
  static inline Shared<ThemeInformation> _lastLoadedTheme;
};
