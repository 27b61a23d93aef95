#pragma once
#include <string>
#include <string_view>

struct ItemMeta;

namespace Game::Common::Utils {

constexpr bool IsItemIdPiece(int itemId) { return itemId > 1000 && itemId < 2000; }
constexpr bool IsItemIdShield(int itemId) { return itemId > 2000 && itemId < 3000; }
constexpr bool IsItemIdObstacle(int itemId) { return itemId > 3000 && itemId < 4000; }

// The item that makes this one; only spawned obstacles have one.
bool TryGetSpawnerItemId(int itemId, int& spawnerId);

std::string GetItemNameFromItemId(int itemId);

// The class whose instances serve a meta. It is the name of their template and of their pool; empty for no item.
std::string_view GetTypeForItemMeta(const ItemMeta* itemMeta);

}  // namespace Game::Common::Utils
