/*
 * Runs the phases of a frame in a fixed order and owns the services that listen to them. Step
 * first closes the meter's last frame, then moves the clocks, then raises each phase. Loops can
 * nest: a new one becomes the current one and hands that role back when it is destroyed, so they
 * must end in the reverse order of their creation.
 */
#include "engine/frame/Loop.h"

#include <optional>
#include <utility>

#include "engine/frame/FrameLength.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/Time.h"

namespace Engine {

void OpenMainQueue(Loop& loop);
void CloseMainQueue();
void FinishPoolWork();

namespace {
Loop* current = nullptr;
std::optional<float> forcedFrameLength;

struct PhaseWork {
  const char* Name;
  FrameMeter::Work Work;
};
using Work = FrameMeter::Work;
// Indexed by Phase, so the entries must stay in the order of that enum.
constexpr PhaseWork WorkOf[static_cast<int>(Phase::Count)] = {
    {"Queue", Work::Game},     {"Application", Work::Game},  {"Touches", Work::Game},   {"Keys", Work::Game},
    {"Interface", Work::Game}, {"Hooks", Work::Game},        {"Animation", Work::Game}, {"Tweens", Work::Game},
    {"Routines", Work::Game},  {"DelayedCalls", Work::Game}, {"Late", Work::Game},      {"Followers", Work::Game},
    {"Layout", Work::Layout},  {"Draw", Work::Drawing},      {"Sound", Work::Game},     {"FrameEnd", Work::Game},
    {"Destroy", Work::Game}};
}  // namespace

void ForceNextFrameLength(float seconds) { forcedFrameLength = seconds; }

Loop::Loop() : _outer(current) {
  current = this;
  Time::Reset();
  forcedFrameLength.reset();
  OpenMainQueue(*this);
}

// Listeners of Closing still find all services. The loop stays the current one until the last
// service is gone.
Loop::~Loop() {
  Closing.Raise();
  CloseMainQueue();
  FinishPoolWork();  // it uses static data, which is gone when the process has ended
  // A service that another one gets in its constructor enters `_order` first, and so outlives it
  // here.
  for (std::size_t i = _order.size(); i-- > 0;) _services[_order[i]].reset();
  current = _outer;
  if (current) OpenMainQueue(*current);
}

Loop& Loop::Current() {
  if (!current) throw std::logic_error("No loop is running");
  return *current;
}

bool Loop::IsRunning() { return current != nullptr; }

int Loop::NextServiceIndex() {
  static int next = 0;
  return next++;
}

Service& Loop::AddService(int index, std::unique_ptr<Service> service) {
  // Indices are shared by all loops, so the gaps are types that this loop has not used yet.
  if (index >= static_cast<int>(_services.size())) _services.resize(index + 1);
  _services[index] = std::move(service);
  _order.push_back(index);
  return *_services[index];
}

void Loop::Step(float seconds) {
  FrameMeter::BeginFrame();
  // A forced length holds for one frame only.
  Time::BeginFrame(std::exchange(forcedFrameLength, {}).value_or(seconds));
  for (int i = 0; i < static_cast<int>(Phase::Count); ++i) {
    const FrameMeter::Part part(WorkOf[i].Work, WorkOf[i].Name);
    // Counted before the listeners run, so they already see this frame's step.
    ++_steps[i];
    _phases[i].Raise();
  }
}

void Loop::Run(double seconds, float frame) {
  RunUntil([] { return false; }, seconds, frame);
}

bool Loop::RunUntil(const std::function<bool()>& condition, double atMost, float frame) {
  const double end = Time::UnscaledNow() + atMost;
  while (!condition()) {
    const double left = end - Time::UnscaledNow();
    // The last frame is shortened to fit: 0.04 s at 60 frames a second takes two full frames and
    // one of 0.0067 s. The tolerance keeps a rounding remainder from becoming a frame.
    if (left <= 1e-6) return false;
    Step(left < frame ? static_cast<float>(left) : frame);
  }
  return true;
}

}  // namespace Engine
