#pragma once
#include "engine/base/Describe.h"

// What the character over the board does.
BOOST_DEFINE_ENUM_CLASS(CharacterInGameSpineType, None, Idle, Scared, ScaredIdle, Wave, Win, WinFromScared)
