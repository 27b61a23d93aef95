#pragma once
#include "board/items/ItemMeta.h"

namespace Game::Enum {
enum class NavigationType { None = 0, TeleportIn = 4001, TeleportOut = 4002 };
BOOST_DESCRIBE_ENUM(NavigationType, None, TeleportIn, TeleportOut)
}  // namespace Game::Enum

// Describes one end of a teleport.
struct NavigationMeta : ItemMeta {
  NavigationType navigationType = {};
  Engine::Sprite visualSprite;
  std::vector<Engine::Sprite> pairSprites;  // one for each pair of a level; a further pair shows visualSprite
  bool isNavigationInPoint = false;         // pieces enter here

  int ItemId() const override { return static_cast<int>(navigationType); }
  static bool IsValidType(NavigationType type) { return type != NavigationType::None; }

  std::string_view DefaultComponent() const override { return "NavigationItem"; }
  BOOST_DESCRIBE_CLASS(NavigationMeta, (ItemMeta), (navigationType, visualSprite, pairSprites, isNavigationInPoint), (),
                       ())
};
