/*
 * Works out where the board camera stands and how much of the world it shows. A record chosen by
 * the board's width gives the usual position and size. Frame shifts that position to the middle of
 * the active cells, zooms out if they need more room, and then moves the board clear of the
 * panels. Read refuses an empty list, because the lookup falls back to the first record.
 */
#include "board/effects/camera/BoardCameraSettings.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "engine/draw/Screen.h"
#include "foundation/constants/Constants.h"

ENGINE_RECORD(std::shared_ptr<BoardCameraSettings>);

const BoardCameraSpecificSettings& BoardCameraSettings::GetBoardCameraSpecificSettings(int boardSizeX,
                                                                                       int /*boardSizeY*/) const {
  const auto& list = boardCameraSpecificSettingsList;
  const auto found = std::find_if(list.begin(), list.end(), [boardSizeX](const BoardCameraSpecificSettings& settings) {
    return settings.boardSizeX == boardSizeX;
  });
  return found != list.end() ? *found : list.at(0);
}

// Computed for the shortest supported screen, so that the board still fits if the window is resized.
BoardCameraSettings::Framing BoardCameraSettings::Frame(Engine::Vec2Int boardSize, Engine::Vec2Int firstActive,
                                                        Engine::Vec2Int lastActive) const {
  using Engine::Screen, Engine::Vec2, Game::Common::Constants::BoardCellSize;
  const BoardCameraSpecificSettings& usual = GetBoardCameraSpecificSettings(boardSize.x, boardSize.y);
  const Vec2 first = firstActive, last = lastActive;
  const Vec2 usualLast = Engine::Vec2Int(usual.boardSizeX - 1, usual.boardSizeY - 1);
  // The record is taken as centred on its own full board. With a usual width of 8 and active
  // columns 1 to 8, the shift is (1 + 8 - 7) / 2 = 1 cell to the right.
  Vec2 aside = BoardCellSize * (first + last - usualLast) * 0.5f;

  // Both ends are inclusive, so columns 1 to 8 are 8 cells wide, not 7.
  const Vec2 extent = BoardCellSize * (last - first + Vec2(1, 1));
  const Vec2 room(Screen::Width - 2 * roomBeside, Screen::LowestHeight - roomAbove - roomBelow);
  const float usualZoom = Screen::ReferenceHeight / 2 / usual.cameraSize;  // screen units per world unit
  // The usual zoom is the upper limit, so a small board is not enlarged.
  const float zoom = std::min({usualZoom, room.x / extent.x, room.y / extent.y});

  const float margin = (Screen::LowestHeight - extent.y * zoom) / 2;
  // If the board's margin is 200 and the panels need 300 above and 150 below, the camera rises by
  // 100 screen units and the board appears lower. The zoom leaves room for both panels together,
  // so at most one of the two shortfalls is above zero.
  aside.y += (std::max(0.0f, roomAbove - margin) - std::max(0.0f, roomBelow - margin)) / zoom;
  return {usual.cameraPosition + Engine::Vec3(aside), usual.cameraSize * (usualZoom / zoom)};
}

std::shared_ptr<BoardCameraSettings> Engine::AssetOf<BoardCameraSettings>::Read(const std::string& path,
                                                                                std::string& error) {
  std::shared_ptr<BoardCameraSettings> settings;
  if (!ReadAssetRecord(ValueTypeOf<std::shared_ptr<BoardCameraSettings>>(), &settings, path, error)) return nullptr;
  if (!settings->boardCameraSpecificSettingsList.empty()) return settings;
  error = path + ": names no board";
  return nullptr;
}
