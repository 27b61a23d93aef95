#pragma once
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/base/Describe.h"
#include "engine/base/Math.h"

// The camera position and size for a board of this width, before it is centred on the active cells.
struct BoardCameraSpecificSettings {
  int boardSizeX = 0, boardSizeY = 0;
  Engine::Vec3 cameraPosition;
  float cameraSize = 0;

  BOOST_DESCRIBE_CLASS(BoardCameraSpecificSettings, (), (boardSizeX, boardSizeY, cameraPosition, cameraSize), (), ())
};

struct BoardCameraSettings {
  std::vector<BoardCameraSpecificSettings> boardCameraSpecificSettingsList;
  float roomAbove = 0, roomBelow = 0, roomBeside = 0;  // screen units kept free for the panels and the border

  struct Framing {
    Engine::Vec3 Position;
    float Size;
  };

  // Falls back to the first record when none has this width.
  const BoardCameraSpecificSettings& GetBoardCameraSpecificSettings(int boardSizeX, int boardSizeY) const;
  // Centres the active cells, and zooms out if they would not fit between the panels.
  Framing Frame(Engine::Vec2Int boardSize, Engine::Vec2Int firstActive, Engine::Vec2Int lastActive) const;

  BOOST_DESCRIBE_CLASS(BoardCameraSettings, (), (boardCameraSpecificSettingsList, roomAbove, roomBelow, roomBeside), (),
                       ())
};

// An empty list is rejected when the asset is loaded, not when a level needs it.
template <>
struct Engine::AssetOf<BoardCameraSettings> {
  static constexpr std::string_view Ending = ".json";
  static std::shared_ptr<BoardCameraSettings> Read(const std::string& path, std::string& error);
};
