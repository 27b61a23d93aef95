/*
 * A pooled board object that pairs the sprite of a teleport end with its shared, immutable meta;
 * Initialize receives the meta together with the cell.
 */
#pragma once
#include "board/items/Shared.h"
#include "board/pool/APoolable.h"

class BoardCell;
struct NavigationMeta;
namespace Engine {
class SpriteRenderer;
}

// Marks one end of a teleport.
class NavigationItem : public APoolable {
 public:
  Ref<Engine::SpriteRenderer> navigationSprite;
  Shared<::NavigationMeta> NavigationMeta;

  void Initialize(Shared<::NavigationMeta> navigationMeta, const BoardCell& boardCell);

  BOOST_DESCRIBE_CLASS(NavigationItem, (APoolable), (navigationSprite), (), ())
};
