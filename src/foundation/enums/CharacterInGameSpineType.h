#pragma once
#include "engine/base/Describe.h"

// The animations of the character above the board.
BOOST_DEFINE_ENUM_CLASS(CharacterInGameSpineType, None, Idle, Scared, ScaredIdle, Wave, Win, WinFromScared)
