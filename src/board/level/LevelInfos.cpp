/*
 * Finds level records by id. The constructor only collects the ids from the folder; the first Find
 * of an id reads, parses and stores its record, and later ones return the stored one. Parsing
 * first turns a drawn board into the text form that LevelJson expects.
 */
#include "board/level/LevelInfos.h"

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Json.h"

using Engine::JsonValue;

namespace {

// Rows are joined from the bottom up. The rows "1 ." and "2 3" become "!2,3,1,-1".
std::string ReadRows(const JsonValue::List& rows) {
  std::string text = "!";
  for (auto row = rows.rbegin(); row != rows.rend(); ++row) {
    const std::string_view cells = row->AsText() ? std::string_view(*row->AsText()) : "";
    for (const std::string_view cell : Engine::Split(cells, ' ')) {
      // Repeated spaces give empty parts, which are not cells.
      if (cell.empty()) continue;
      if (text.size() > 1) text += ',';
      text += cell == "." ? "-1" : cell;
    }
  }
  return text;
}

}  // namespace

LevelInfos::LevelInfos(std::string folder) : _folder(std::move(folder)) {
  for (const std::string& file : Engine::ListAssets(Engine::AssetRoot(), _folder, ".json"))
    _ids.insert(file.substr(_folder.size() + 1));
}

const LevelJson* LevelInfos::Find(const std::string& id) {
  if (!Contains(id)) return nullptr;
  // Failed reads are not stored, so the next call tries the file again.
  if (!LevelIdToLevelJsonDictionary.contains(id)) {
    const std::optional<std::string> text = Engine::ReadAssetFile(Engine::AssetRoot() / _folder / (id + ".json"));
    LevelJson level;
    std::string error = "it cannot be opened";
    const bool isRead = text && Parse(*text, level, error);
    if (!isRead || level.id != id) {
      Log::Error("The level file {} is unreadable: {}", id, isRead ? "it holds another id" : error);
      return nullptr;
    }
    Set(level);
  }
  return &LevelIdToLevelJsonDictionary.at(id);
}

void LevelInfos::Set(const LevelJson& level) {
  // A record without an id throws here, before anything is stored.
  _ids.insert(level.id.value());
  LevelIdToLevelJsonDictionary.insert_or_assign(*level.id, level);
}

bool LevelInfos::Parse(const std::string& text, LevelJson& level, std::string& error) {
  JsonValue json;
  if (!Engine::ParseJson(text, json, error)) return false;
  // This has to come before FromJson, because the field behind "me" takes a text and not a list.
  if (JsonValue* board = json.Find("me"); board && board->IsList()) *board = ReadRows(board->Items());
  return Engine::FromJson(json, level, error);
}

std::shared_ptr<LevelInfos> Engine::AssetOf<LevelInfos>::Read(const std::string& path, std::string&) {
  return std::make_shared<LevelInfos>(path);
}
