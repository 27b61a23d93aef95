#pragma once

// Shows a term as a short message, once per run, as soon as the game has a screen to show it on.
void TellPlayer(const char* term);
