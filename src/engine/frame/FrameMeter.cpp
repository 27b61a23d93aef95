/*
 * Charges the time between two readings of a clock to whichever Part is innermost, so that nested
 * parts split a frame without counting anything twice. Parts form a stack through `_outer`, and
 * beginning or ending one settles the time so far. EndFrame adds the finished frame to the totals
 * and offers it to two lists, the slowest in game work and the slowest in drawing. Report prints
 * both lists and starts afresh.
 */
#include "engine/frame/FrameMeter.h"

#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <fstream>

#include "engine/base/Format.h"
#include "engine/frame/Time.h"

namespace Engine {

namespace {

constexpr std::size_t KeptFrames = 12, ListedParts = 12;
constexpr double LongPart = 0.3, GameBudget = 8;  // ms

double ToTenths(double value) { return std::round(value * 10) / 10; }

// Longest first, cut to ListedParts. Parts of 0.52 ms "Draw" and 1.26 ms "Hooks" give " Hooks 1.3,
// Draw 0.5".
std::string ListOf(std::vector<std::pair<double, std::string>> parts) {
  std::ranges::sort(parts, std::greater());
  if (parts.size() > ListedParts) parts.resize(ListedParts);
  std::string list;
  for (const auto& [time, name] : parts) list += Format("{} {} {}", list.empty() ? "" : ",", name, ToTenths(time));
  return list;
}

}  // namespace

FrameMeter::FrameMeter(std::function<std::string()> describe, std::function<double()> clock)
    : _describe(std::move(describe)), _clock(std::move(clock)) {
  current = this;
}
FrameMeter::~FrameMeter() { current = nullptr; }

void FrameMeter::Part::Begin(Work work, std::string_view name) {
  _meter = current;
  // The time until now belongs to the part outside, so it is counted before this one takes its
  // place.
  _meter->CountTime();
  _outer = std::exchange(_meter->_part, this);
  _work = work;
  _name = name;
}

void FrameMeter::Part::End() {
  _meter->CountTime();
  _meter->_part = _outer;
  // `_time` excludes the parts inside: a part with 0.2 ms of its own around one of 5 ms is not
  // listed.
  if (_time >= LongPart && !_name.empty()) _meter->_frame.Parts.emplace_back(_time, _name);
}

void FrameMeter::CountTime() {
  const double now = _clock();
  // If Game begins at 10, Uploads inside it runs from 12 to 15 and Game ends at 16, Game gets 3 ms
  // and Uploads 3. Time outside any part is dropped.
  if (_part) {
    _part->_time += now - _counted;
    _frame.Times[static_cast<int>(_part->_work)] += now - _counted;
  }
  _counted = now;
}

void FrameMeter::EndFrame() {
  if (_counted == 0) return;  // the first frame is about to begin
  ++_frames;
  _lateFrames += _frame.Game() > GameBudget;
  _gameTime += _frame.Game();
  _drawingTime += _frame.Drawing();
  Keep(_slowestInGame, &Frame::Game);
  Keep(_slowestInDrawing, &Frame::Drawing);
  _frame = {};
}

// The list is sorted with the slowest first, so once it is full its last frame is the one to beat.
void FrameMeter::Keep(std::vector<Frame>& slowest, Total total) {
  const double time = (_frame.*total)();
  if (slowest.size() == KeptFrames && time <= (slowest.back().*total)()) return;
  // Made only for a frame that enters a list, and reused if the same frame enters the second one.
  if (_frame.Situation.empty())
    _frame.Situation = Format("{} s (clock {}), {}", std::round(Time::UnscaledNow() * 100) / 100,
                              std::round(Time::Real() * 1000) / 1000, _describe());
  const auto isSlower = [total](double time, const Frame& other) { return time > (other.*total)(); };
  slowest.insert(std::upper_bound(slowest.begin(), slowest.end(), time, isSlower), _frame);
  if (slowest.size() > KeptFrames) slowest.pop_back();
}

std::string FrameMeter::Report() {
  // At least 1, so that a report without frames does not divide by zero.
  const auto frames = static_cast<double>(std::max<std::int64_t>(_frames, 1));
  std::string text =
      Format("{} frames: {} ms of game work and {} ms of drawing on average, {} above {} ms; {} MB\n", _frames,
             std::round(_gameTime / frames * 100) / 100, std::round(_drawingTime / frames * 100) / 100, _lateFrames,
             GameBudget, std::round(ResidentMegabytes()));
  for (const auto* slowest : {&_slowestInGame, &_slowestInDrawing}) {
    text += slowest == &_slowestInGame ? "The slowest in the game:\n" : "The slowest to draw:\n";
    for (const Frame& frame : *slowest)
      text += Format("  game {} (layout {}, assets {}), drawing {} (uploads {}), server {} ms at {}:{}\n",
                     ToTenths(frame.Game()), ToTenths(frame.Of(Work::Layout)), ToTenths(frame.Of(Work::Assets)),
                     ToTenths(frame.Drawing()), ToTenths(frame.Of(Work::Uploads)), ToTenths(frame.Of(Work::Server)),
                     frame.Situation, ListOf(frame.Parts));
  }
  _slowestInGame.clear();
  _slowestInDrawing.clear();
  _frames = _lateFrames = 0;
  _gameTime = _drawingTime = 0;
  return text;
}

double ThreadMilliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double ResidentMegabytes() {
  double allPages = 0, residentPages = 0;
  // The counts are in pages: 25600 resident pages of 4096 bytes make 104.9 MB. If the file cannot
  // be read, the result is 0.
  std::ifstream("/proc/self/statm") >> allPages >> residentPages;
  return residentPages * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
}

}  // namespace Engine
