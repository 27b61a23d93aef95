#pragma once

namespace Engine {

// Makes the next frame this long, whatever time has really passed. Replays use it to repeat a recording's frames.
void ForceNextFrameLength(float seconds);

}  // namespace Engine
