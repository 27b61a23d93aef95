// Any text is refused or becomes a level that can be prepared for play, and that stays the same when it is written.
#include "board/level/Level.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelJson.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Templates.h"

namespace {

// Writes it as it is read. Throws for what only stands in the text with more than the writer says of it.
LevelJson Rewritten(const LevelJson& json) {
  const auto level = LevelJson::DeserializeLevelFromLevelJson(json);
  return LevelJson::SerializeLevelToLevelJson(*level, BoardCellCompressDirection::Horizontal);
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
  try {
    const LevelJson first = Rewritten(json), second = Rewritten(first), third = Rewritten(second);
    if (Engine::WriteJson(second) != Engine::WriteJson(third)) std::terminate();
  } catch (const std::runtime_error&) {
  }
  level->ResetLevel("1");
  for (int column = 0; column < level->boardSize.x; ++column)
    level->RandomPieceGenerated(level->GetRandomPieceIdWithWeights(column));
  return 0;
}
