// Any text is refused or becomes a level that can be prepared for play, and that stays the same when it is written.
#include "board/level/Level.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelJson.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Templates.h"

namespace {

LevelJson WriteAndRead(const LevelJson& json, std::string& text) {
  const auto level = LevelJson::DeserializeLevelFromLevelJson(json);
  text = Engine::WriteJson(LevelJson::SerializeLevelToLevelJson(*level, BoardCellCompressDirection::Vertical));
  LevelJson same;
  std::string error;
  if (!Engine::ReadJson(text, same, error)) std::terminate();
  return same;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static Engine::Loop loop;
  Log::SetConsole(false);
  if (MetaManager::PieceMetasDict.empty()) Engine::Templates::Find("board/Levels")->Copy();
  LevelJson json;
  std::string error;
  if (!Engine::ReadJson({reinterpret_cast<const char*>(data), size}, json, error)) return -1;
  std::shared_ptr<Level> level;
  try {
    level = LevelJson::DeserializeLevelFromLevelJson(json);
  } catch (const std::exception&) {
    return -1;
  }
  std::string first, second, third;  // the first may still give up what counts for nothing
  WriteAndRead(WriteAndRead(WriteAndRead(json, first), second), third);
  if (second != third) std::terminate();
  level->ResetLevel("1");
  for (int column = 0; column < level->boardSize.x; ++column)
    level->RandomPieceGenerated(level->GetRandomPieceIdWithWeights(column));
  return 0;
}
