#pragma once
#include "engine/base/Describe.h"

// Where a propeller projectile comes from and what it carries.
BOOST_DEFINE_ENUM_CLASS(PropellerAnimationType, FromPropellerSpawner, SinglePropeller, WithVerticalRocket,
                        WithHorizontalRocket, WithBomb, WithColorBlaster, PropellerWithPropeller)
