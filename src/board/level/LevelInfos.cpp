#include "board/level/LevelInfos.h"

#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/AssetFile.h"
#include "engine/data/Json.h"

using Engine::JsonValue;

namespace {

std::string ReadRows(const JsonValue::List& rows) {
  std::string text = "!";
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    const std::string_view cells = row->AsText() ? std::string_view(*row->AsText()) : "";
    for (const std::string_view cell : Engine::Split(cells, ' ')) {
      if (cell.empty()) continue;
      if (text.size() > 1) text += ',';
      text += cell == "." ? "-1" : cell;
    }
  }
  return text;
}

bool ReadLevel(const std::string& file, LevelJson& level, std::string& error) {
  const std::optional<std::string> text = Engine::ReadAssetFile(Engine::AssetRoot() / (file + ".json"));
  JsonValue json;
  if (!text || !Engine::ParseJson(*text, json, error)) return false;
  if (JsonValue* board = json.Find("me"); board && board->IsList()) *board = ReadRows(board->Items());
  if (!Engine::FromJson(json, level, error)) return false;
  if (!level.id) error = "it has no id";
  return level.id.has_value();
}

}  // namespace

std::shared_ptr<LevelInfos> Engine::AssetOf<LevelInfos>::Read(const std::string& path, std::string&) {
  auto infos = std::make_shared<LevelInfos>();
  for (const std::string& file : ListAssets(AssetRoot(), path, ".json")) {
    LevelJson level;
    std::string error;
    if (ReadLevel(file, level, error))
      infos->LevelIdToLevelJsonDictionary.insert_or_assign(*level.id, level);
    else
      Log::Error("The level {} is left out: {}", file, error);
  }
  return infos;
}
