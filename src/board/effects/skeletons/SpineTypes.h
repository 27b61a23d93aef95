/*
 * Names the board's skeletons and the clips that can be asked of them, as two enums whose
 * enumerators also carry Boost.Describe reflection data. Values are implicit and count up from
 * zero, so a name's place in its list is its number: None is 0, Idle is 1 and EndlessLeagueEnter
 * is 70. The assertions at the end tie the last number of each list to a fixed value at compile
 * time.
 */
#pragma once
#include "engine/base/Describe.h"

// The skeletons of the board; each has a pool.
BOOST_DEFINE_ENUM_CLASS(SpineAnimationType, None, RocketVertical, RocketHorizontal, Bomb, Bird, LargeBird, ColorBlaster,
                        ComboBombWithBomb, TicketBox, WinStreak, Propeller, ComboPropellerWithPropeller, TileBreaker,
                        ComboRocketWithBomb, RoadBlock, BubbleSpawner, Cage, Bubble, PaintBucket, ExplosivePiece,
                        BottleHolder, Balloon, LightBulb, CurtainChain, RocketSpawner, CloudMaker, PieOven)

// The clips that can be requested from a skeleton. Assets refer to them by number.
BOOST_DEFINE_ENUM_CLASS(SpinePlayAnimationType, None, Idle, InGameGeneration, OnLevelStartGeneration, Dropping, Escape,
                        NonDamage, WinStreak1, IdleSelfLoopOnHp1, ColorBlasterRedExplosionStart,
                        ColorBlasterRedExplosionLoop, ColorBlasterGreenExplosionStart, ColorBlasterGreenExplosionLoop,
                        ColorBlasterBlueExplosionStart, ColorBlasterBlueExplosionLoop, ColorBlasterPurpleExplosionStart,
                        ColorBlasterPurpleExplosionLoop, ColorBlasterYellowExplosionStart,
                        ColorBlasterYellowExplosionLoop, ColorBlasterColorBlasterExplosionStart,
                        ColorBlasterColorBlasterExplosionLoop, TicketBoxJump, CollectionItem, Close, TileBreaker,
                        BombWithBomb, RocketVerticalWithBomb, RocketHorizontalWithBomb, RoadBlockLeft, RoadBlockRight,
                        RoadBlockUp, RoadBlockDown, PropellerCw, PropellerCcw, TakeDamage3, TakeDamage2, OnClickOnHp2,
                        OnClickOnHp3, IdleSelfLoopOnHp2, IdleSelfLoopOnHp3, BubbleSpawning, IdleConditional,
                        BottleHolderBottleShake, BottleHolderBottleLocationChange, BottleHolderBottleExplosion,
                        TakeDamage, TakeDamage4, TakeDamage5, IdleOnHp2, IdleBg, CageFront, CageBg, TakeDamageBg,
                        ColorBlasterCoinExplosionStart, ColorBlasterCoinExplosionLoop, Destroy, WinStreak2, WinStreak3,
                        TakeDamage6, TakeDamage7, Destroy2, Destroy3, Destroy4, Destroy5, Destroy6, Destroy7, IdleOnHp3,
                        IdleOnHp4, IdleOnHp5, OnClick, EndlessLeagueEnter)

static_assert(static_cast<int>(SpineAnimationType::PieOven) == 26);
// A name added or removed before the last one shifts the numbers after it and stops the build
// here. Two names that trade places inside the list keep the total, so their order has to be kept
// by hand. A new clip belongs at the end, where existing numbers stay valid.
static_assert(static_cast<int>(SpinePlayAnimationType::EndlessLeagueEnter) == 70);
