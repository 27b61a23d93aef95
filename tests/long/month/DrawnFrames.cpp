/*
 * Counts the frames of the loop and hands only a few of them to the device. An opening screen sets
 * _framesToDraw, and EndFrame, which runs in the Destroy phase, uses it up.
 */
#include "long/month/DrawnFrames.h"

#include <algorithm>

#include "engine/draw/Device.h"
#include "engine/draw/Drawing.h"
#include "engine/frame/FrameMeter.h"
#include "support/ScreenAudit.h"

namespace {
constexpr int FramesBetweenDrawings = 180, LoadingFrames = 120;
}  // namespace

DrawnFrames::DrawnFrames() {
  ScreenAudit::ScreenOpened.Add(this, [this](UIScreen&) { _framesToDraw = 2; });
}

void DrawnFrames::Attach(Engine::Loop& loop, Engine::Window* window) {
  _window = window;
  // The frames of the loading screen prepare the atlas pages and shaders.
  for (int frame = 0; window && frame < LoadingFrames; ++frame) {
    window->Present();
    Engine::FrameMeter::BeginFrame();
  }
  loop.In(Engine::Phase::Destroy).Add(this, &DrawnFrames::EndFrame);
}

void DrawnFrames::EndFrame() {
  // The increment stands first in the condition, so that drawn frames are counted too.
  if (++_frames % FramesBetweenDrawings != 0 && _framesToDraw == 0) return;
  // A frame drawn for the interval alone finds 0 here; at -1 the test above would let the next
  // frames through.
  _framesToDraw = std::max(_framesToDraw - 1, 0);
  const Engine::FrameMeter::Part part(Engine::FrameMeter::Work::Drawing, "Draw");
  const Engine::DrawList& list = Engine::Drawing::Current().Collect();
  if (!_window) return;
  Engine::Device::Get()->Draw(list);
  _window->Present();
}
