#pragma once
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

class Loop;

// Plays the game as a person would. One thing a line:
//
//   wait SECONDS
//   tap X Y               units of the screen from its upper left; it is 1080 wide
//   tap NAME              an object by its name or the end of its path, as soon as a finger reaches it
//   drag X Y X Y ...      presses at the first place and lets go at the last
//   key back              or f7, f9; while a text is written also enter and erase
//   type TEXT             where a text is being written
//   shot FILE.png         what is to be seen
//   dump FILE.json        what is to be known
//   quit                  leaves the game
//   # a comment
class Script {
 public:
  static constexpr float Frame = 1.0f / 60;

  explicit Script(Loop& loop);

  // How one frame passes; by default the loop steps at once.
  std::function<void(float seconds)> Step;

  // True when everything could be done. What cannot is noted, and the rest is done all the same.
  bool Run(std::string_view lines);
  const std::vector<std::string>& Failures() const { return _failures; }

  // Each of these throws a std::runtime_error when it cannot be done.
  void Do(std::string_view line);
  void Wait(double seconds);
  void Tap(Vec2 place);
  void Tap(std::string_view name);
  void Drag(const std::vector<Vec2>& places);

 private:
  void StepFrames(int count);
  Vec2 ToScreen(Vec2 place) const;  // touches count from the lower left

  Loop& _loop;
  std::vector<std::string> _failures;
};

// While it lives every clock steps with the frames, from a fixed moment or from where the last run on the same data
// ended, and new ids follow from that moment, so that a run can be repeated.
class ScriptClock {
 public:
  ScriptClock();
  ~ScriptClock();
  ScriptClock(const ScriptClock&) = delete;
  ScriptClock& operator=(const ScriptClock&) = delete;
};

}  // namespace Engine
