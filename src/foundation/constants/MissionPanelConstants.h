#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// The layout of the mission panel. Each list has one entry per number of missions, starting at 1.
struct MissionPanelConstants {
  std::vector<Engine::Vec2> MissionCellSizes{{87, 87}, {80, 80}, {70, 70}, {60, 60}};
  std::vector<Engine::Vec2> MissionCellSpaces{{40, 15}, {100, 15}, {56, 15}, {36, 15}};
  std::vector<float> MissionScaleMultipliers{1.325f, 1.225f, 1.125f, 1};

  BOOST_DESCRIBE_CLASS(MissionPanelConstants, (), (MissionCellSizes, MissionCellSpaces, MissionScaleMultipliers), (),
                       ())
};
