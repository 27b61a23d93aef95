#include "board/items/NavigationItem.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/NavigationMeta.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/SpriteRenderer.h"

ENGINE_COMPONENT(NavigationItem);

void NavigationItem::Initialize(Shared<::NavigationMeta> navigationMeta, const BoardCell& boardCell) {
  NavigationMeta = std::move(navigationMeta);
  navigationSprite->sprite = NavigationMeta->visualSprite;
  GetTransform().SetLocalPosition(BoardUtils::GetWorldPositionFromLocation(boardCell.Location()));
}
