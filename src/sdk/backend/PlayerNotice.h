#pragma once

// Shows a term as a short message, once per run, as soon as the loading screen is gone.
void TellPlayer(const char* term);
