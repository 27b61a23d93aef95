#pragma once
#include <vector>

// Registers a function that puts the static state of a class back to how the program starts. All of them run when the
// game scene is destroyed and before each test, in no particular order. In the class's .cpp:
//
//   const StaticReset shakerReset(&ScreenShaker::ResetStaticVariables);
class StaticReset {
 public:
  explicit StaticReset(void (*reset)()) { All().push_back(reset); }

  static void RunAll() {
    for (const auto reset : All()) reset();
  }

 private:
  static std::vector<void (*)()>& All() {
    static std::vector<void (*)()> all;
    return all;
  }
};
