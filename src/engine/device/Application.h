#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// The application's lifecycle state: pause, focus and quit. A window, a script or a test reports changes. They are
// dispatched in the next frame, first to the events below and then to all components in their order.
class Application : public Service {
 public:
  explicit Application(Loop& loop);
  static Application& Current() { return Loop::Of<Application>(); }

  int TargetFrameRate = 60;  // frames per second; 0 means the display's refresh rate

  void Pause(bool paused) { _reports.push_back(paused ? Report::Paused : Report::Resumed); }
  void ChangeFocus(bool focused) { _reports.push_back(focused ? Report::Focused : Report::Unfocused); }
  void Quit() { _reports.push_back(Report::Quit); }
  void Close() { _reports.push_back(Report::Close); }  // the player closes the window; the game may ask first
  bool HasPendingChanges() const { return !_reports.empty(); }

  // While the game is paused, a frame runs only to dispatch a reported change.
  bool IsPaused() const { return _isPaused; }
  bool HasFocus() const { return _hasFocus; }
  bool HasQuit() const { return _hasQuit; }

  Event<bool> PauseChanged, FocusChanged;
  Event<> Quitting;
  Event<bool&> Closing;  // a listener that asks the player sets it to false, and calls Quit later
  Event<> Asking;        // a listener of Closing asks, so the player has to see the window

 private:
  enum class Report { Paused, Resumed, Focused, Unfocused, Quit, Close };
  void Dispatch();
  void Dispatch(Report report);

  std::vector<Report> _reports;
  bool _isPaused = false, _hasFocus = true, _hasQuit = false;
};

}  // namespace Engine
