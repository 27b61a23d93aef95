/*
 * Names the stages of the game, counted from None as 0.
 */
#pragma once
#include "engine/base/Describe.h"

BOOST_DEFINE_ENUM_CLASS(GameState, None, Loading, Menu, Gameplay, FinishSuccess, FinishFail)
