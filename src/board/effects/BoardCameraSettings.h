#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "engine/data/Resources.h"

// How the board's camera sees a board of this width, before it is moved to the middle of what is active.
struct BoardCameraSpecificSettings {
  int boardSizeX = 0, boardSizeY = 0;
  Engine::Vec3 cameraPosition;
  float cameraSize = 0;

  BOOST_DESCRIBE_CLASS(BoardCameraSpecificSettings, (), (boardSizeX, boardSizeY, cameraPosition, cameraSize), (), ())
};

struct BoardCameraSettings {
  std::vector<BoardCameraSpecificSettings> boardCameraSpecificSettingsList;

  // The first one stands in for a width that none has.
  const BoardCameraSpecificSettings& GetBoardCameraSpecificSettings(int boardSizeX, int boardSizeY) const;

  BOOST_DESCRIBE_CLASS(BoardCameraSettings, (), (boardCameraSpecificSettingsList), (), ())
};

// An empty list is found out when it is read, not when a level needs it.
template <>
struct Engine::AssetOf<BoardCameraSettings> {
  static constexpr std::string_view Ending = ".json";
  static std::shared_ptr<BoardCameraSettings> Read(const std::string& path, std::string& error);
};
