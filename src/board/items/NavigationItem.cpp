/*
 * Gives a navigation item its meta, the sprite for its pair and its place on the board.
 */
#include "board/items/NavigationItem.h"

#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/NavigationMeta.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/SpriteRenderer.h"

ENGINE_COMPONENT(NavigationItem);

void NavigationItem::Initialize(Shared<::NavigationMeta> navigationMeta, const BoardCell& boardCell) {
  NavigationMeta = std::move(navigationMeta);
  const auto& sprites = NavigationMeta->pairSprites;
  // Pair 1 takes index 0. Pair 0 gives -1, which the cast turns into a huge index, so it gets the
  // general sprite, as do pairs beyond the list.
  const std::size_t pair = static_cast<std::size_t>(boardCell.GetNavigationPairId() - 1);  // counted from 1
  navigationSprite->sprite = pair < sprites.size() ? sprites[pair] : NavigationMeta->visualSprite;
  GetTransform().SetLocalPosition(BoardUtils::GetWorldPositionFromLocation(boardCell.Location()));
}
