#pragma once
#include <map>
#include <string>

// The first line of a test that shows a screen which the player of NewPlayersMonthTest does not always reach:
//
//   ShowsScreen("News_Popup");
//
// The test fails if the screen did not open until its end.
void ShowsScreen(const std::string& screenId);
void CheckShownScreens();  // at the end of every test

// The ids in all such lines of the source folder, with the file names of their tests.
std::map<std::string, std::string> ScreensShownByTests();
