#pragma once

// The pages of the main menu, as NavigationMenuItemClickedSignal and the pages' `menuIndex` count them.
namespace MainMenuPages {
inline constexpr int Shop = 0, Leaderboards = 1, Home = 2, Team = 3, Places = 4;
}
