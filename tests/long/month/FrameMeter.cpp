/*
 * Times frames by the processor clock of the calling thread, from BeginFrame, which is posted in
 * the Queue phase, to EndFrame in the Destroy phase. EndFrame adds the time to the totals, draws
 * some of the frames and times that apart, then offers the frame to two short lists, which Report
 * prints. A _frameStart of 0 means that no frame has begun, and then EndFrame and Resume change
 * nothing.
 */
#include "long/month/FrameMeter.h"

#include <GLES3/gl3.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <fstream>

#include "engine/base/Text.h"
#include "engine/draw/Device.h"
#include "engine/draw/Drawing.h"
#include "engine/objects/Routines.h"
#include "support/ScreenAudit.h"

namespace {

constexpr std::size_t KeptFrames = 8;
constexpr int FramesBetweenDrawings = 180, LoadingFrames = 120;
constexpr double FrameBudget = 1000.0 / 60;

double ThreadMilliseconds() {
  timespec time;
  // This clock stands still while the thread waits or sleeps, so a busy machine does not make a
  // frame look slow.
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double ToHundredths(double value) { return std::round(value * 100) / 100; }

}  // namespace

FrameMeter::FrameMeter(std::function<std::string()> describe) : _describe(std::move(describe)) {
  ScreenAudit::ScreenOpened.Add(this, [this](UIScreen&) { _framesToDraw = 2; });
}

void FrameMeter::Attach(Engine::Loop& loop, Engine::Window* window) {
  _window = window;
  // The frames of the loading screen prepare the atlas pages and shaders.
  for (int frame = 0; window && frame < LoadingFrames; ++frame) window->Present();
  // Loading belongs to no frame, so EndFrame skips until BeginFrame has run in the new loop.
  _frameStart = 0;
  // The work that other threads have posted runs first in a frame, so the start of the next frame is posted too.
  loop.In(Engine::Phase::Queue).Add(this, [this] { Engine::PostToMain([this] { BeginFrame(); }); });
  loop.In(Engine::Phase::Destroy).Add(this, &FrameMeter::EndFrame);
}

void FrameMeter::BeginFrame() { _frameStart = ThreadMilliseconds(); }

void FrameMeter::Pause() { _pauseStart = ThreadMilliseconds(); }
void FrameMeter::Resume() {
  // Moves the start by the length of the pause: a start at 100 ms and a pause from 104 to 110 give
  // 106, so an end at 112 counts as 6 ms.
  if (_frameStart != 0) _frameStart += ThreadMilliseconds() - _pauseStart;
}

void FrameMeter::EndFrame() {
  if (_frameStart == 0) return;
  const double end = ThreadMilliseconds();
  Frame frame{end - _frameStart};
  _allMilliseconds += frame.GameMilliseconds;
  _lateFrames += frame.GameMilliseconds > FrameBudget;
  if (++_frames % FramesBetweenDrawings == 0 || _framesToDraw > 0) {
    _framesToDraw = std::max(_framesToDraw - 1, 0);
    ++_drawnFrames;
    const Engine::DrawList& list = Engine::Drawing::Current().Collect();
    if (_window) {
      Engine::Device::Get()->Draw(list);
      _window->Present();
      glFinish();  // without a screen, nothing else makes the driver draw
    }
    // Without a window this is the time to collect the list alone. A frame that is not drawn keeps
    // 0.
    frame.DrawMilliseconds = ThreadMilliseconds() - end;
  }
  Keep(_slowestInGame, &Frame::GameMilliseconds, frame);
  Keep(_slowestInDrawing, &Frame::DrawMilliseconds, frame);
}

void FrameMeter::Keep(std::vector<Frame>& slowest, double Frame::*time, Frame frame) const {
  // The last entry is the fastest one kept. Leaving here also spares the call of _describe for
  // most frames once the list is full.
  if (slowest.size() == KeptFrames && frame.*time <= slowest.back().*time) return;
  frame.Situation = Engine::Format("frame {}, {}", _frames, _describe());
  // Finds the first faster entry, so the list stays sorted from slow to fast: 30 goes into 40, 30,
  // 20 behind the other 30.
  slowest.insert(std::ranges::upper_bound(slowest, frame.*time, std::greater(), time), frame);
  if (slowest.size() > KeptFrames) slowest.pop_back();
}

std::string FrameMeter::Report() const {
  std::string text = Engine::Format("{} frames of {} ms on average, {} of them above 1/60 s; {} were {}\n", _frames,
                                    ToHundredths(_allMilliseconds / static_cast<double>(_frames)), _lateFrames,
                                    _drawnFrames, _window ? "drawn" : "batched without a window");
  for (const auto* slowest : {&_slowestInGame, &_slowestInDrawing}) {
    text += slowest == &_slowestInGame ? "The slowest frames (game + drawing):\n" : "The slowest to draw:\n";
    for (const Frame& frame : *slowest)
      text += Engine::Format("  {} + {} ms  {}\n", ToHundredths(frame.GameMilliseconds),
                             ToHundredths(frame.DrawMilliseconds), frame.Situation);
  }
  return text;
}

double FrameMeter::ResidentMegabytes() {
  double allPages = 0, residentPages = 0;
  // The first two numbers count pages, of the address space and of what lies in memory. With pages
  // of 4096 bytes, 25000 resident pages are 102.4 MB.
  std::ifstream("/proc/self/statm") >> allPages >> residentPages;
  return residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}
