/*
 * Turns a level's record, whose fields are texts with nested separators, into a Level. Read takes
 * the size of the board first, because the cells and the number of column rules depend on it, and
 * the difficulty before the missions, because it chooses the classes of the level and its
 * missions. A value that is refused ends the reading with an exception, which
 * DeserializeLevelFromLevelJson raises again with the level's id. Some optional values are skipped
 * or replaced by a default instead.
 */
#include <limits>

#include "board/items/MetaManager.h"
#include "board/level/BonusLevel.h"
#include "board/level/LevelJson.h"
#include "board/level/LevelText.h"
#include "engine/data/EnumWords.h"

using namespace LevelText;
using Engine::Split;

namespace {

// An empty text counts as missing. The result refers into the record, which has to outlive its
// use.
const std::string& Needed(const std::optional<std::string>& text, std::string_view key) {
  if (!text || text->empty()) Refuse("\"{}\" is missing", key);
  return *text;
}

// "9,10" means 9 columns and 10 rows. Parts after the second are ignored.
Vec2Int ReadBoardSize(std::string_view text) {
  const std::vector<std::string_view> parts = Split(text, ',');
  if (parts.size() < 2) Refuse("the size of the board is no pair: \"{}\"", Abbreviate(text));
  return {ParseInt(parts[0], "the number of columns"), ParseInt(parts[1], "the number of rows")};
}

// The name is tried first, then a number from 0 up to the value of M. Other numbers and unreadable
// text give N, so a difficulty beyond M has to be written by name.
LevelDifficulty ReadDifficulty(std::string_view text) {
  if (const auto known = Engine::EnumFromName<LevelDifficulty>(text)) return *known;
  const int number = TryParseInt(text).value_or(0);
  return number >= 0 && number <= static_cast<int>(LevelDifficulty::M) ? static_cast<LevelDifficulty>(number)
                                                                       : LevelDifficulty::N;
}

// The count stands before the underscore and the item after it. A count of 0 is accepted, a
// negative one is not, and an unreadable item becomes 0.
std::shared_ptr<LevelMission> ReadMission(std::string_view text, bool isBonus) {
  const std::vector<std::string_view> parts = Split(text, '_');
  if (parts.size() < 2) Refuse("a mission lacks its item: \"{}\"", Abbreviate(text));
  const int count = ParseInt(parts[0], "the count of a mission");
  const int code = TryCode(parts[1]).value_or(0);
  if (count < 0) Refuse("a mission counts {}", count);
  // LevelMission would be left without target ids for such a code, so no item could ever count for
  // it.
  if (code >= 5000 && code <= 5999 && !MetaManager::TryGetMissionMeta(code))
    Refuse("nothing is known of the mission {}", code);
  if (isBonus) return std::make_shared<BonusLevelMission>(count, code);
  return std::make_shared<LevelMission>(count, code);
}

// Reads one list of weights and keeps their sum for random picks.
class WeightList {
 public:
  explicit WeightList(std::vector<PieceWeight>& into) : _into(into) {}

  void Add(const std::vector<std::string_view>& parts) {
    if (parts.size() < 2) Refuse("a piece lacks its weight: \"{}\"", Abbreviate(parts[0]));
    const PieceWeight weight{Code(parts[0], "a weight"), ParseInt(parts[1], "a weight"),
                             parts.size() > 2 && parts[2] == "1"};
    if (weight.weight < 0) Refuse("a weight is {}", weight.weight);
    _total += weight.weight;
    // The sum is kept in 64 bits and tested after each weight, so it cannot overflow itself. Two
    // weights of 2000000000 make 4000000000, which is above the 2147483647 that fits a 32-bit int.
    if (_total > std::numeric_limits<int>::max()) Refuse("the weights are too large");
    _into.push_back(weight);
  }
  // The default entry keeps a place in the list and leaves the sum as it is.
  void AddNothing() { _into.emplace_back(); }

 private:
  std::vector<PieceWeight>& _into;
  std::int64_t _total = 0;
};

// Entries are separated by commas here, in a column's list by slashes. An entry without a weight
// is skipped, so an empty text gives an empty list.
std::vector<PieceWeight> ReadWeights(std::string_view text) {
  std::vector<PieceWeight> weights;
  WeightList list(weights);
  for (const std::string_view entry : Split(text, ','))
    if (const auto parts = Split(entry, ':'); parts.size() >= 2) list.Add(parts);
  return weights;
}

// A column's own weights are parsed strictly; in the losing-streak weights an item without a weight is skipped.
std::vector<PieceWeight> ReadColumnWeights(std::string_view text, bool isForLoseStreak) {
  std::vector<PieceWeight> weights;
  WeightList list(weights);
  for (const std::string_view item : Split(text, '/')) {
    const std::vector<std::string_view> parts = Split(item, ':');
    // Tested first, because an empty item has no weight and Add would refuse it. A list with two
    // slashes in a row thus gets a default entry between its neighbours.
    if (item.empty())
      list.AddNothing();
    else if (!isForLoseStreak || parts.size() >= 2)
      list.Add(parts);
  }
  return weights;
}

// Rules belong to columns by position, so their number must match exactly. The text "1" keeps the
// defaults for a column. Otherwise the part before "|" holds its own weights and the part after it
// those for a losing streak.
std::vector<ColumnRule> ReadColumnRules(std::string_view text, int columns) {
  const std::vector<std::string_view> parts = Split(text, ',');
  if (parts.size() != static_cast<std::size_t>(columns))
    Refuse("{} columns need as many rules, {} are there", columns, parts.size());
  std::vector<ColumnRule> rules;
  for (const std::string_view part : parts) {
    ColumnRule& rule = rules.emplace_back();
    if (part == "1") continue;
    const std::vector<std::string_view> lists = Split(part, '|');
    rule.useDefault = false;
    rule.pieceWeights = ReadColumnWeights(lists[0], false);
    // Without a "|" the column has its own weights but keeps the default ones for a losing streak.
    if (lists.size() < 2) continue;
    rule.useDefaultLoseStreakManipulation = false;
    rule.loseStreakPieceWeights = ReadColumnWeights(lists[1], true);
  }
  return rules;
}

std::vector<std::string> ReadExtraPieces(std::string_view text) {
  const std::vector<std::string_view> columns = Split(text, '_');
  // A text without an underscore names no second column and is read as no extra pieces.
  if (columns.size() < 2) return {};
  return {columns.begin(), columns.end()};
}

// The number before the slash is the streak, and the list after it is read like the default
// weights: "3/" followed by weights sets the activation count to 3.
void ReadLoseStreak(std::string_view text, Level& level) {
  const std::vector<std::string_view> parts = Split(text, '/');
  if (parts.size() < 2) Refuse("the weights for a losing streak lack their \"/\"");
  level.isActiveLoseStreakManipulation = true;
  level.loseStreakActivateCount = ParseInt(parts[0], "the losing streak");
  level.loseStreakPieceWeights = ReadWeights(parts[1]);
}

// "3-4,5-0" gives the cells (3, 4) and (5, 0), which CanPlaceBooster compares with a piece's
// location. An unreadable number skips the item, but a column without a row is refused.
std::vector<Vec2Int> ReadLocations(std::string_view text) {
  std::vector<Vec2Int> locations;
  for (const std::string_view item : Split(text, ',')) {
    const std::vector<std::string_view> parts = Split(item, '-');
    const std::optional<int> x = TryParseInt(parts[0]);
    if (!x) continue;
    if (parts.size() < 2) Refuse("a cell without boosters lacks its row: \"{}\"", Abbreviate(item));
    if (const std::optional<int> y = TryParseInt(parts[1])) locations.push_back({*x, *y});
  }
  return locations;
}

// "2/5,7" excludes the colours 5 and 7 from random group 2. An unreadable group is logged and left
// out, while an unreadable colour is kept as 0.
ExcludedRandomPiecesJsonDictionary ReadExcludedColors(std::string_view text, const std::string& levelId) {
  ExcludedRandomPiecesJsonDictionary excluded;
  for (const std::string_view item : Split(text, '_')) {
    const std::vector<std::string_view> parts = Split(item, '/');
    const std::optional<int> group = TryParseInt(parts[0]);
    if (!group) {
      Log::Warning("Invalid random group id. Level id: {}", levelId);
      continue;
    }
    if (parts.size() < 2) Refuse("the random group {} lacks its colours", *group);
    IntValues colors;
    for (const std::string_view color : Split(parts[1], ',')) colors.values.push_back(TryParseInt(color).value_or(0));
    // For a key that is already there emplace changes nothing, so without this test the second
    // list would be lost silently.
    if (!excluded.emplace(*group, std::move(colors)).second) Refuse("the random group {} is there twice", *group);
  }
  return excluded;
}

std::shared_ptr<Level> Read(const LevelJson& from) {
  const Vec2Int size = ReadBoardSize(Needed(from.boardSize, "s"));
  const LevelDifficulty difficulty = ReadDifficulty(from.difficulty.value_or(""));
  const bool isBonus = difficulty == LevelDifficulty::B;
  const std::shared_ptr<Level> level = isBonus ? std::make_shared<BonusLevel>() : std::make_shared<Level>();
  level->id = from.id.value_or("");
  level->difficulty = difficulty;
  level->boardSize = size;
  // A missing move count becomes 0, and a larger one than MostMoves is cut to it.
  level->maxMoveCount = std::min(from.maxMoveCount.value_or(0), Level::MostMoves);
  level->boardCellMetas = LevelJson::DeserializeBoardCellMeta(Needed(from.boardCellMetas, "me"), size);

  if (from.missions && !from.missions->empty())
    for (const std::string_view mission : Split(*from.missions, ','))
      level->missions.push_back(ReadMission(mission, isBonus));
  if (from.extraPieces) level->extraPieces = ReadExtraPieces(*from.extraPieces);
  level->defaultPieceWeights = ReadWeights(from.defaultPieceWeights.value_or(""));
  if (from.loseStreakPieceWeights && !from.loseStreakPieceWeights->empty())
    ReadLoseStreak(*from.loseStreakPieceWeights, *level);
  if (!from.columnRules) Refuse("\"cR\" is missing");
  level->columnRules = ReadColumnRules(*from.columnRules, size.x);

  if (from.tutorialMetas) level->tutorialMetas = *from.tutorialMetas;
  // A null step is refused here, so users of the list can count on each step being there.
  if (std::count(level->tutorialMetas.begin(), level->tutorialMetas.end(), nullptr))
    Refuse("a step of the tutorial is none");
  level->canReverseLinkOnTutorial = from.canReverseLinkOnTutorial == "1";
  if (from.nonBoosterAndWinStreakPlaceableCells)
    level->nonBoosterAndWinStreakPlaceableCellLocations = ReadLocations(*from.nonBoosterAndWinStreakPlaceableCells);
  if (from.excludedRandomsDict && !from.excludedRandomsDict->empty())
    level->excludedRandomsDict = ReadExcludedColors(*from.excludedRandomsDict, level->id);
  if (from.forcedBoosterMetas) level->forcedBoosterMetas = *from.forcedBoosterMetas;
  if (from.forcedWinStreakMetas) level->forcedWinStreakMetas = *from.forcedWinStreakMetas;
  return level;
}

}  // namespace

// ApplyOverrides relies on the exception to reject a record, and its message carries the level's
// id into the log.
std::shared_ptr<Level> LevelJson::DeserializeLevelFromLevelJson(const LevelJson& levelJson) {
  try {
    return Read(levelJson);
  } catch (const std::exception& error) {
    Refuse("The level {} is refused: {}", levelJson.id.value_or(""), error.what());
  }
}
