#pragma once
#include <string>

// The state of the game and the ids of the visible screens, from back to front.
std::string OpenScreens();
