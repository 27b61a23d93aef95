#pragma once
#include <algorithm>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// How the camera sees a board of this width.
struct BoardCameraSpecificSettings {
  int boardSizeX = 0, boardSizeY = 0;
  Engine::Vec3 cameraPosition;
  float cameraSize = 0;

  BOOST_DESCRIBE_CLASS(BoardCameraSpecificSettings, (), (boardSizeX, boardSizeY, cameraPosition, cameraSize), (), ())
};

struct BoardCameraSettings {
  std::vector<BoardCameraSpecificSettings> boardCameraSpecificSettingsList;

  // The first one stands in for unknown widths.
  const BoardCameraSpecificSettings& GetBoardCameraSpecificSettings(int boardSizeX, int /*boardSizeY*/) const {
    const auto& list = boardCameraSpecificSettingsList;
    const auto found = std::find_if(
        list.begin(), list.end(),
        [boardSizeX](const BoardCameraSpecificSettings& settings) { return settings.boardSizeX == boardSizeX; });
    return found != list.end() ? *found : list.at(0);
  }

  BOOST_DESCRIBE_CLASS(BoardCameraSettings, (), (boardCameraSpecificSettingsList), (), ())
};
