#pragma once
#include "engine/base/Describe.h"

// What a projectile of a propeller carries.
BOOST_DEFINE_ENUM_CLASS(PropellerAnimationType, FromPropellerSpawner, SinglePropeller, WithVerticalRocket,
                        WithHorizontalRocket, WithBomb, WithColorBlaster, PropellerWithPropeller)
