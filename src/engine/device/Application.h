#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// Whether the game is on the screen, has the player's attention, and goes on at all. A window, a script or a test
// reports changes; the game hears of each in the next frame, services first, then all components by their order.
class Application : public Service {
 public:
  explicit Application(Loop& loop);
  static Application& Current() { return Loop::Of<Application>(); }

  int TargetFrameRate = 60;  // frames a second; 0: as many as the display shows

  void Pause(bool paused) { _reports.push_back(paused ? Report::Paused : Report::Resumed); }
  void ChangeFocus(bool focused) { _reports.push_back(focused ? Report::Focused : Report::Unfocused); }
  void Quit() { _reports.push_back(Report::Quit); }
  bool HasNews() const { return !_reports.empty(); }

  // While it is paused there are no frames but those that bring news.
  bool IsPaused() const { return _isPaused; }
  bool HasFocus() const { return _hasFocus; }
  bool HasQuit() const { return _hasQuit; }

  Event<bool> PauseChanged, FocusChanged;
  Event<> Quitting;

 private:
  enum class Report { Paused, Resumed, Focused, Unfocused, Quit };
  void Tell();
  void Tell(Report report);

  std::vector<Report> _reports;
  bool _isPaused = false, _hasFocus = true, _hasQuit = false;
};

}  // namespace Engine
