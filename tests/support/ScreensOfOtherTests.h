#pragma once
#include <span>
#include <string_view>

// A screen that the test of a new player's month does not always reach, and the test that opens it instead. That test
// fails when it does not open the screen.
struct ScreenOfOtherTest {
  std::string_view ScreenId, Suite, Test;
};

std::span<const ScreenOfOtherTest> ScreensOfOtherTests();
