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
  float roomAbove = 0, roomBelow = 0, roomBeside = 0;  // units of the screen that the panels and the frame need

  struct Framing {
    Engine::Vec3 Position;
    float Size;
  };

  // The first one stands in for a width that none has.
  const BoardCameraSpecificSettings& GetBoardCameraSpecificSettings(int boardSizeX, int boardSizeY) const;
  // On the middle of the active cells, and from further away where they would not fit between the panels.
  Framing Frame(Engine::Vec2Int boardSize, Engine::Vec2Int firstActive, Engine::Vec2Int lastActive) const;

  BOOST_DESCRIBE_CLASS(BoardCameraSettings, (), (boardCameraSpecificSettingsList, roomAbove, roomBelow, roomBeside), (),
                       ())
};

// An empty list is found out when it is read, not when a level needs it.
template <>
struct Engine::AssetOf<BoardCameraSettings> {
  static constexpr std::string_view Ending = ".json";
  static std::shared_ptr<BoardCameraSettings> Read(const std::string& path, std::string& error);
};
