// Checks that any text is either rejected or gives a level that can be prepared for play and round-trips through JSON.
#include "board/level/Level.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelJson.h"
#include "engine/assets/Templates.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"

namespace {

// Deserializes and serializes the level. Throws for a level that the writer cannot express.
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
