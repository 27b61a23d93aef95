#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Log.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"

// A fixture with a new loop, a stepped clock and an empty data folder. An unexpected error in the log fails the test.
class EngineTest : public testing::Test {
 protected:
  EngineTest();
  ~EngineTest() override;
  void TearDown() override;

  // Takes the errors logged so far; they then count as expected.
  std::vector<std::string> TakeErrors();

  std::vector<std::string> Errors;
  std::optional<Engine::Loop> World;

 private:
  std::filesystem::path _data;
  int _listener;
};
