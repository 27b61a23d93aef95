#pragma once
#include <string>
#include <string_view>

struct ItemMeta;

namespace Game::Common::Utils {

constexpr bool IsItemIdPiece(int itemId) { return itemId > 1000 && itemId < 2000; }
constexpr bool IsItemIdShield(int itemId) { return itemId > 2000 && itemId < 3000; }
constexpr bool IsItemIdObstacle(int itemId) { return itemId > 3000 && itemId < 4000; }

// Returns the spawner of this item; only spawned obstacles have one.
bool TryGetSpawnerItemId(int itemId, int& spawnerId);

std::string GetItemNameFromItemId(int itemId);

// The component class for a meta, which also names its template and its pool. Empty when the meta is not an item.
std::string_view GetTypeForItemMeta(const ItemMeta* itemMeta);

}  // namespace Game::Common::Utils
