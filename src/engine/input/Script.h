#pragma once
#include <functional>
#include <iosfwd>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"
#include "engine/frame/Time.h"

namespace Engine {

class Loop;

// Drives the game with simulated input, one command per line. ScriptUsage lists the commands.
class Script {
 public:
  static constexpr float Frame = 1.0f / 60;

  explicit Script(Loop& loop);

  // Runs one frame; by default the loop steps without waiting.
  std::function<void(float seconds)> Step;
  // Called with the message of each line that fails.
  std::function<void(const std::string& message)> OnFailure;

  // Returns true when every line succeeded. A line that fails is recorded, and the following lines still run.
  bool Run(std::string_view lines);
  // The same, but each line runs as soon as it has been read. With `stopsAtQuit` nothing is read after the game ended.
  bool Run(std::istream& lines, bool stopsAtQuit);
  const std::vector<std::string>& Failures() const { return _failures; }

  // Each of these throws std::runtime_error when it fails.
  void Do(std::string_view line);
  void Wait(double seconds);
  void Away(double seconds);
  void Tap(Vec2 place);
  void Tap(std::string_view name);
  void Drag(const std::vector<Vec2>& places);

  void StepFrames(int count);

 private:
  Vec2 ToScreen(Vec2 place) const;  // touches count from the lower left

  Loop& _loop;
  std::vector<std::string> _failures;
};

// Adds a command to all scripts. The game declares its commands beside their code:
//
//   const Engine::ScriptCommand jump("jump", "jump HEIGHT", "makes the hero jump", [](Script&, std::string_view)
//   {...});
struct ScriptCommand {
  using Handler = void (*)(Script& script, std::string_view arguments);
  ScriptCommand(const char* verb, const char* syntax, const char* help, Handler handler);
};

// One line of help for each command.
std::string ScriptUsage();

// While it exists, all clocks advance only with the frames and generated ids depend only on the start time, so that a
// run can be repeated. Without `start` it continues where the last run on the same data ended, or at a fixed date.
class ScriptClock {
 public:
  explicit ScriptClock(std::optional<DateTime> start = {});
  ~ScriptClock();
  ScriptClock(const ScriptClock&) = delete;
  ScriptClock& operator=(const ScriptClock&) = delete;
};

}  // namespace Engine
