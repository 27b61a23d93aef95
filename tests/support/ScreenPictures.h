#pragma once

// Takes pictures of the game's screens while the tests run, for the contact sheets of tools/screens. It is switched on
// by KNOTWELL_SCREEN_PICTURES=FOLDER and KNOTWELL_SCREEN_WINDOW=WIDTHxHEIGHT. A file is named ID.N.png, where N grows
// with the time for which the screen has been in front and uncovered.
namespace ScreenPictures {

void Attach();  // to the current loop; a test that restarts the game has a new one

}  // namespace ScreenPictures
