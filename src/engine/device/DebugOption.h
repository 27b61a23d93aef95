#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/device/DebugPanel.h"

namespace Engine {

// Registers one row of the debug panel, which a script uses as `debug NAME [VALUE]`. A feature declares its options
// beside its code; names are single lower-case words joined by hyphens and unique in the game:
//
//   const auto noRain = Engine::DebugOption::Switch("Weather", "no-rain", Weather::IsRainDisabled);
//   const auto clouds = Engine::DebugOption::Number("Weather", "clouds", 0, 9, GetClouds, SetClouds);
//   const auto storm = Engine::DebugOption::Button("Weather", "storm", [] { Weather::StartStorm(); });
//
// A callback rejects a value by throwing std::runtime_error, and waits for the right moment with Require.
class DebugOption {
 public:
  // Thrown by Require.
  struct NotReady : std::runtime_error {
    using std::runtime_error::runtime_error;
  };

  static DebugOption Switch(const char* group, const char* name, bool& variable);
  static DebugOption Switch(const char* group, const char* name, std::function<bool()> get,
                            std::function<void(bool)> set);
  static DebugOption Number(const char* group, const char* name, int min, int max, std::function<int()> get,
                            std::function<void(int)> set, int step = 1);
  static DebugOption Real(const char* group, const char* name, float min, float max, float step, float& variable);
  static DebugOption Real(const char* group, const char* name, float min, float max, float step,
                          std::function<float()> get, std::function<void(float)> set);
  // One of several words; `get` and `set` use the index of the word.
  static DebugOption Choice(const char* group, const char* name, std::vector<std::string> words,
                            std::function<int()> get, std::function<void(int)> set);
  static DebugOption Button(const char* group, const char* name, void (*press)());
  // A button that takes a text, which may be empty. `hint` describes the text, such as "LEVEL-ID".
  static DebugOption Command(const char* group, const char* name, const char* hint,
                             std::function<void(const std::string&)> run);

  // Call this first in a callback that cannot run at every moment. The panel shows the reason; a script tries again
  // each frame for some seconds before it fails.
  static void Require(bool condition, const char* reason);

  // Adds all registered options to the panel, unless that has been done.
  static void AddAllTo(DebugPanel& panel);

 private:
  DebugOption(const char* group, DebugItem item);
};

}  // namespace Engine
