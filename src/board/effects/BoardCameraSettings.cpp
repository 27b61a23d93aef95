/*
 * Picks the camera settings for a board by its width, and reads the list of them from an asset.
 * Reading refuses an empty list, which is what lets the lookup fall back on the first entry.
 */
#include "board/effects/BoardCameraSettings.h"

#include <algorithm>

#include "engine/data/Record.h"

ENGINE_RECORD(std::shared_ptr<BoardCameraSettings>);

const BoardCameraSpecificSettings& BoardCameraSettings::GetBoardCameraSpecificSettings(int boardSizeX,
                                                                                       int /*boardSizeY*/) const {
  const auto& list = boardCameraSpecificSettingsList;
  // If several entries have the same width, the first of them wins. The result refers into the
  // list, so it lasts no longer than the list does.
  const auto found = std::find_if(list.begin(), list.end(), [boardSizeX](const BoardCameraSpecificSettings& settings) {
    return settings.boardSizeX == boardSizeX;
  });
  return found != list.end() ? *found : list.at(0);
}

std::shared_ptr<BoardCameraSettings> Engine::AssetOf<BoardCameraSettings>::Read(const std::string& path,
                                                                                std::string& error) {
  std::shared_ptr<BoardCameraSettings> settings;
  if (!ReadAssetRecord(ValueTypeOf<std::shared_ptr<BoardCameraSettings>>(), &settings, path, error)) return nullptr;
  if (!settings->boardCameraSpecificSettingsList.empty()) return settings;
  // A record that reads well but has an empty list fails here, since at(0) would throw on it
  // later.
  error = path + ": names no board";
  return nullptr;
}
