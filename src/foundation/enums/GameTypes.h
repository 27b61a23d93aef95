/*
 * Gives small shared sets of choices for directions, button clicks, purchases, boosters, super
 * powers and sorting layers.
 */
#pragma once
#include "engine/base/Describe.h"

namespace Game::Enum {

// None comes last here, so a zero value means Right, while a zero ButtonClickType is None.
BOOST_DEFINE_ENUM_CLASS(Direction, Right, Left, Top, Down, RightTop, RightDown, LeftTop, LeftDown, None)

BOOST_DEFINE_ENUM_CLASS(ButtonClickType, None, ButtonClick, ButtonUnClick, LockedButtonClick)

BOOST_DEFINE_ENUM_CLASS(PurchasePopupType, RocketBooster, BombBooster, ColorBlasterBooster, TileBreaker, RowBreaker,
                        ColumnBreaker)

BOOST_DEFINE_ENUM_CLASS(BoosterType, Rocket, Bomb, ColorBlaster)

BOOST_DEFINE_ENUM_CLASS(SuperPowerType, TileBreaker, RowBreaker, ColumnBreaker)

}  // namespace Game::Enum

BOOST_DEFINE_ENUM_CLASS(SortingLayerType, Default, Animations, UI, TransparentFX)
