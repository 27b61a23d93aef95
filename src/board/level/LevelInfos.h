#pragma once
#include <set>

#include "board/level/LevelJson.h"
#include "foundation/records/SerializedDictionary.h"

// The levels that the game ships, by their ids. Each is a file named after its id and is read when it is first needed.
class LevelInfos {
 public:
  explicit LevelInfos(std::string folder);

  // The records that have been read or replaced so far.
  SerializedDictionary<std::string, LevelJson> LevelIdToLevelJsonDictionary;

  const std::set<std::string>& Ids() const { return _ids; }
  bool Contains(const std::string& id) const { return _ids.contains(id); }
  // Null when there is no such level, or when its file is unreadable, which is logged.
  const LevelJson* Find(const std::string& id);
  // Adds the record, or replaces the one with its id.
  void Set(const LevelJson& level);

  // Reads the text of a level file. There "me" may be a drawing of the board: a list of its rows, the top one first,
  // with spaces between the cells and "." for a hole.
  static bool Parse(const std::string& text, LevelJson& level, std::string& error);

 private:
  std::string _folder;
  std::set<std::string> _ids;
};

namespace Engine {
template <class T>
struct AssetOf;

template <>
struct AssetOf<LevelInfos> {
  static std::shared_ptr<LevelInfos> Read(const std::string& path, std::string& error);
};
}  // namespace Engine
