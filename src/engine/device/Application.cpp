/*
 * Applies reported lifecycle changes once per frame, in the order they were reported. A report
 * that changes nothing is dropped, and so is everything that follows a quit.
 */
#include "engine/device/Application.h"

#include "engine/input/Touches.h"
#include "engine/objects/Objects.h"

namespace Engine {

Application::Application(Loop& loop) : Service(loop) {
  loop.In(Phase::Application).Add(this, [this] { Dispatch(); });
}

void Application::Dispatch() {
  if (_reports.empty()) return;
  // The list is emptied first, so a report that a listener makes meanwhile waits for the next
  // Dispatch and does not disturb this loop.
  for (const Report report : std::exchange(_reports, {})) Dispatch(report);
}

void Application::Dispatch(Report report) {
  Objects& objects = Objects::Current();
  if (_hasQuit) return;
  if (report == Report::Close) {
    bool mayQuit = true;
    Closing.Raise(mayQuit);
    if (!mayQuit) return Asking.Raise();
    // A close that no listener refused goes on as a quit below.
    report = Report::Quit;
  }
  if (report == Report::Quit) {
    _hasQuit = true;
    Quitting.Raise();
    objects.Quit();
  } else if (report == Report::Paused || report == Report::Resumed) {
    if (_isPaused == (report == Report::Paused)) return;
    _isPaused = !_isPaused;
    if (_isPaused) Touches::Current().CancelAll();
    PauseChanged.Raise(_isPaused);
    objects.Pause(_isPaused);
  } else {
    if (_hasFocus == (report == Report::Focused)) return;
    _hasFocus = !_hasFocus;
    if (!_hasFocus) Touches::Current().CancelAll();
    FocusChanged.Raise(_hasFocus);
    objects.ChangeFocus(_hasFocus);
  }
}

}  // namespace Engine
