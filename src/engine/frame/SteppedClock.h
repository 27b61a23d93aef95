#pragma once

namespace Engine {

// Moves the stepped date and real-time clocks forward without a frame, as happens while the game is in the background.
void SkipSteppedClock(double seconds);

}  // namespace Engine
