/*
 * Turns the text of a level's cells into BoardCellMeta objects. DeserializeBoardCellMeta splits
 * the text into entries, has the runs counted against the board size, and then parses the token of
 * a run once for each cell. ReadToken cuts a token into its parts and calls back into LevelJson
 * for JSON details, whose class the item's meta names. The metas must therefore be loaded first.
 * Text that cannot be used ends in Refuse, and the code behind such a call relies on its not
 * returning.
 */
#include <algorithm>

#include "board/items/ItemUtils.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelJson.h"
#include "board/level/LevelText.h"
#include "engine/data/Json.h"

using namespace LevelText;

namespace {

// Limits the columns as well as the rows, and also the size of a curtain.
constexpr int MostCellsInARow = 20;

// A run of consecutive cells with the same description.
struct Run {
  int Count = 1;
  // A view into the entry, so the entries must outlive the runs.
  std::string_view Token;
};

Run ReadRun(std::string_view entry) {
  const Cut cut = CutAt(entry, '/');
  if (!cut.Behind) return {1, entry};
  // "3/12" gives 3 cells of "12". A negative length counts as 0, so it cannot make up for a run
  // that is too long.
  return {std::max(0, ParseInt(cut.Before, "the length of a run")), *cut.Behind};
}

bool IsPossible(Vec2Int size) { return std::min(size.x, size.y) >= 1 && std::max(size.x, size.y) <= MostCellsInARow; }

// Level texts can come from the server, so the cells are counted before any is created.
std::vector<Run> ReadRuns(const std::vector<std::string>& entries, Vec2Int size) {
  if (!IsPossible(size)) Refuse("a board of {} x {} cells is not possible", size.x, size.y);
  std::vector<Run> runs;
  // Wider than the single lengths, so that a few huge runs cannot overflow the sum.
  std::int64_t count = 0;
  for (const std::string& entry : entries) {
    runs.push_back(ReadRun(entry));
    count += runs.back().Count;
  }
  if (count != std::int64_t{size.x} * size.y) Refuse("{} x {} cells are needed, {} are there", size.x, size.y, count);
  return runs;
}

// Returns nothing for a health below 1, which means the item's maximum.
std::optional<int> ReadHealth(std::string_view text, std::string_view what) {
  const int health = ParseInt(text, what);
  return health < 1 ? std::nullopt : std::optional(std::min(health, MostHealth));
}

ShieldInfo ReadShield(std::string_view token) {
  // The details are cut off first, so a '%' inside them is not taken for the health.
  const std::size_t extraAt = token.find('@');
  const std::string_view extra = extraAt == std::string_view::npos ? "" : token.substr(extraAt + 1);
  const std::string_view plain = token.substr(0, extraAt);
  const Cut cut = CutAt(plain, '%');

  ShieldInfo shield;
  shield.shieldType = static_cast<ShieldType>(Code(cut.Before, "a shield"));
  // ShieldInfo has no empty health, so a missing one or one below 1 is replaced here by the
  // maximum from the meta.
  if (const auto health = cut.Behind ? ReadHealth(*cut.Behind, "the health of a shield") : std::nullopt) {
    shield.health = *health;
  } else {
    const Shared<ShieldMeta> meta = MetaManager::TryGetShieldMeta(shield.shieldType);
    if (!meta) Refuse("nothing is known of the shield \"{}\"", Abbreviate(plain));
    shield.health = meta->maxHealth;
  }
  if (!extra.empty()) shield.shieldExtraBase = LevelJson::GetShieldExtra(shield.shieldType, extra);
  return shield;
}

void ReadPosition(std::string_view text, BoardCellMeta& cell) {
  const std::vector<std::string_view> parts = Engine::Split(text, '|');
  // An offset without a '|' is ignored, and the position stays as it was.
  if (parts.size() > 1) cell.itemAdditionalPos = {ParseFloat(parts[0], "an offset"), ParseFloat(parts[1], "an offset")};
}

void ReadTeleport(std::string_view text, BoardCellMeta& cell) {
  const std::vector<std::string_view> parts = Engine::Split(text, '|');
  cell.navigationId = Code(parts[0], "a teleport");
  if (parts.size() > 1) cell.navigationPairId = ParseInt(parts[1], "the pair of a teleport");
}

void PlaceItem(std::string_view code, BoardCellMeta& cell) {
  // A hole still yields a cell, so the number of cells fits the board.
  if (code == "-1") {
    cell.isActive = false;
    return;
  }
  // A code that cannot be read counts as 0 and is not refused.
  const int id = TryCode(code).value_or(0);
  if (Game::Common::Utils::IsItemIdObstacle(id))
    cell.obstacleId = id;
  else if ((id >= 1 && id <= 6) || Game::Common::Utils::IsItemIdPiece(id))
    cell.pieceId = id;
}

// The order of the splits matters: shields have their own healths and extras, which precede those of the cell.
BoardCellMeta ReadToken(std::string_view token) {
  BoardCellMeta cell;
  // Clears the defaults of 0 and -1, so that an empty value means that the token did not give one.
  cell.health = cell.pieceId = cell.obstacleId = cell.navigationId = cell.navigationPairId = {};

  // A token reads item@details%health_shields;teleport#offset. With "12%2;4001|5#1|0" the offset
  // is (1, 0), the teleport part is "4001|5" with pair 5, the health is 2 and the item is 12.
  const Cut position = CutAt(token, '#');
  if (position.Behind) ReadPosition(*position.Behind, cell);
  const Cut teleport = CutAt(position.Before, ';');
  if (teleport.Behind) ReadTeleport(*teleport.Behind, cell);
  const Cut shields = CutAt(teleport.Before, '_');
  const Cut health = CutAt(shields.Before, '%');
  if (health.Behind) cell.health = ReadHealth(*health.Behind, "a health");
  const Cut extra = CutAt(health.Before, '@');

  // Has to precede the details, because DeserializeCellExtra finds their meta through the piece or
  // obstacle id.
  PlaceItem(extra.Before, cell);
  if (extra.Behind && !extra.Behind->empty()) LevelJson::DeserializeCellExtra(cell, *extra.Behind);
  if (shields.Behind)
    for (const std::string_view shield : Engine::Split(*shields.Behind, '|'))
      if (!shield.empty()) cell.shieldInfos.push_back(ReadShield(shield));
  return cell;
}

template <class Extra, class Json>
void ReadExtra(const Json& from, std::string_view text, Extra& into) {
  std::string error;
  if (!Engine::FromJson(from, into, error)) Refuse("the details {} cannot be read: {}", Abbreviate(text), error);
}

Engine::JsonValue ParseExtra(std::string_view text) {
  Engine::JsonValue json;
  std::string error;
  if (!Engine::ParseJson(text, json, error)) Refuse("the details {} cannot be read: {}", Abbreviate(text), error);
  return json;
}

}  // namespace

std::vector<std::shared_ptr<BoardCellMeta>> LevelJson::DeserializeBoardCellMeta(std::string_view boardCellMetaString,
                                                                                Vec2Int levelBoardSize) {
  // A leading '!' means that the cells are listed row by row; without it they come column by
  // column.
  const bool isRowByRow = boardCellMetaString.starts_with('!');
  if (isRowByRow) boardCellMetaString.remove_prefix(1);
  std::vector<std::string> entries;
  SplitByComma(boardCellMetaString, entries);

  std::vector<std::shared_ptr<BoardCellMeta>> cells;
  for (const Run& run : ReadRuns(entries, levelBoardSize)) {
    for (int n = 0; n < run.Count; ++n) {
      // Each cell is parsed separately, so that cells share no data.
      cells.push_back(std::make_shared<BoardCellMeta>(ReadToken(run.Token)));
      const int i = static_cast<int>(cells.size()) - 1;
      // On a board of 9 x 10, cell 12 lies at (12 % 9, 12 / 9) = (3, 1) row by row and at (12 /
      // 10, 12 % 10) = (1, 2) otherwise.
      cells.back()->location = isRowByRow ? Vec2Int{i % levelBoardSize.x, i / levelBoardSize.x}
                                          : Vec2Int{i / levelBoardSize.y, i % levelBoardSize.y};
    }
  }
  return cells;
}

void LevelJson::SplitByComma(std::string_view source, std::vector<std::string>& result) {
  std::string entry;
  // Commas within braces belong to JSON details and do not end an entry.
  int depth = 0;
  for (const char c : source) {
    if (c == ',' && depth == 0) {
      result.push_back(std::exchange(entry, {}));
      continue;
    }
    depth += c == '{' ? 1 : c == '}' ? -1 : 0;
    entry += c;
  }
  // The last entry has no comma behind it. An empty source therefore still yields one empty entry.
  result.push_back(std::move(entry));
}

void LevelJson::DeserializeCellExtra(BoardCellMeta& boardCellMeta, std::string_view cellInfoExtra) {
  Shared<CellMeta> meta;
  // A piece id of 1 is passed over like 0, so no piece meta is looked up for it.
  if (boardCellMeta.pieceId.value_or(0) >= 2)
    meta = MetaManager::TryGetPieceMeta(*boardCellMeta.pieceId);
  else if (boardCellMeta.obstacleId.value_or(0) != 0)
    meta = MetaManager::TryGetObstacleMeta(*boardCellMeta.obstacleId);
  // Details for an item whose meta names no class for them are dropped without being parsed.
  if (!meta || meta->levelData.empty()) return;
  Engine::JsonValue json = ParseExtra(cellInfoExtra);
  // The meta decides which class is created behind the extra pointer, so the type has to be set
  // before the details are read.
  json.Set("$type", meta->levelData);
  ReadExtra(json, cellInfoExtra, boardCellMeta.extra);
  auto* cage = dynamic_cast<CageObstacleExtra*>(boardCellMeta.extra.get());
  // A cage whose details leave the health at 0 starts with its maximum.
  if (cage && cage->CellExtraHealth == 0) cage->CellExtraHealth = cage->CellExtraMaxHealth();
}

std::shared_ptr<ShieldExtraBase> LevelJson::GetShieldExtra(ShieldType shieldType, std::string_view shieldExtraInfo) {
  // Only curtains have details; for other shields the text is not even parsed.
  if (shieldType != ShieldType::Curtain) return nullptr;
  const auto curtain = std::make_shared<CurtainShieldExtraBase>();
  ReadExtra(ParseExtra(shieldExtraInfo), shieldExtraInfo, *curtain);
  if (!IsPossible({curtain->width, curtain->height}))
    Refuse("a curtain of {} x {} cells is not possible", curtain->width, curtain->height);
  return curtain;
}
