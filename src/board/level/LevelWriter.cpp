/*
 * Writes a level as the compact texts of a LevelJson. Every list is joined with its own
 * separators, and the cells become tokens whose equal neighbours are folded into runs. Separators
 * nest, so an inner list must not use the mark of the list around it: weights within a column rule
 * are split by "/" because "," already splits the columns. Several optional fields are left unset
 * when the level has nothing to put there.
 */
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/level/LevelJson.h"
#include "board/level/LevelText.h"
#include "engine/data/Json.h"
#include "foundation/enums/EnumExtensions.h"

using LevelText::CodeOf;

namespace {

template <class List, class Write>
std::string Join(const List& list, std::string_view separator, Write write) {
  std::string text;
  bool isFirst = true;
  for (const auto& item : list) {
    // The exchange returns the old flag, so a separator precedes each item except the first.
    if (!std::exchange(isFirst, false)) text += separator;
    text += write(item);
  }
  return text;
}

std::string WriteWeight(const PieceWeight& weight) {
  // Code G with weight 5 becomes "G:5", or "G:5:1" when willZero is set.
  return Format("{0}:{1}{2}", CodeOf(weight.pieceId), weight.weight, weight.willZero ? ":1" : "");
}

std::string WriteColumnRule(const ColumnRule& rule) {
  // A lone "1" marks a column on the default weights. Otherwise the text looks like "G:5/R:3",
  // followed by "|" and the lose streak weights if the column has its own.
  if (rule.useDefault) return "1";
  std::string text = Join(rule.pieceWeights, "/", WriteWeight);
  if (!rule.useDefaultLoseStreakManipulation)
    text += Format("|{}", Join(rule.loseStreakPieceWeights, "/", WriteWeight));
  return text;
}

std::string WriteExcluded(const ExcludedRandomPiecesJsonDictionary::value_type& group) {
  // Group 2 with the excluded values 1 and 4 becomes "2/1,4".
  return Format("{0}/", group.first) + Join(group.second.values, ",", [](int color) { return Engine::ToText(color); });
}

// The default health is not written.
std::string WriteHealth(const ItemMeta* meta, int health) {
  return meta && health > 0 && health != meta->maxHealth ? Format("%{}", health) : "";
}

std::string WriteExtra(const std::shared_ptr<CellExtraBase>& extra) {
  Engine::JsonValue json = Engine::ToJson(extra);
  json.Remove("$type");  // the item's meta names it
  const auto* cage = dynamic_cast<const CageObstacleExtra*>(extra.get());
  if (cage && !cage->ShouldSerializeCellExtraHealth()) json.Remove("ceH");
  return Format("@{}", Engine::ToText(json));
}

std::string WriteExtra(const ShieldExtraBase& extra) {
  const auto* curtain = dynamic_cast<const CurtainShieldExtraBase*>(&extra);
  // Only curtain extras are written; other shields get no "@" part.
  if (!curtain) return {};
  Engine::JsonValue json = Engine::ToJson(*curtain);
  json.Set("ShieldType", static_cast<int>(extra.ShieldType()));
  return Format("@{}", Engine::ToText(json));
}

std::string WriteShield(const ShieldInfo& shield) {
  return CodeOf(static_cast<int>(shield.shieldType)) +
         WriteHealth(MetaManager::TryGetShieldMeta(shield.shieldType).get(), shield.health) +
         (shield.shieldExtraBase ? WriteExtra(*shield.shieldExtraBase) : "");
}

Shared<ItemMeta> MetaOf(const BoardCellMeta& cell) {
  // A piece id of 1 or less has no meta looked up, and without a meta WriteHealth leaves the
  // health out.
  if (cell.pieceId) return *cell.pieceId > 1 ? MetaManager::TryGetPieceMeta(*cell.pieceId) : nullptr;
  return cell.obstacleId ? MetaManager::TryGetObstacleMeta(*cell.obstacleId) : nullptr;
}

}  // namespace

// Each optional part opens with its own mark, so it can be missing without shifting the others:
// code, "@" extra, "%" health, "_" shields, ";" navigation, "#" offset. A piece G with health 2
// and a maximum of 1 becomes "G%2". An inactive cell is "-1", whereas an active cell with nothing
// in it is an empty text.
std::string LevelJson::GenerateMetaString(const BoardCellMeta& boardCellMeta) {
  const BoardCellMeta& cell = boardCellMeta;
  if (!cell.isActive) return "-1";
  std::string text;
  // A piece id of 0 counts as absent, and the obstacle is used instead.
  if (const int id = cell.pieceId.value_or(0) ? *cell.pieceId : cell.obstacleId.value_or(0)) text += CodeOf(id);
  if (cell.extra) text += WriteExtra(cell.extra);
  text += WriteHealth(MetaOf(cell).get(), cell.health.value_or(0));
  if (!cell.shieldInfos.empty()) text += Format("_{}", Join(cell.shieldInfos, "|", WriteShield));
  // A navigation cell without a partner is written with -1 as its pair.
  if (cell.navigationId.value_or(0))
    text += Format(";{}|{}", CodeOf(*cell.navigationId), cell.navigationPairId.value_or(-1));
  if (cell.itemAdditionalPos != Vec2()) text += Format("#{}|{}", cell.itemAdditionalPos.x, cell.itemAdditionalPos.y);
  return text;
}

void LevelJson::GetBoardCellMetas(const std::vector<std::shared_ptr<BoardCellMeta>>& boardCellMetas,
                                  std::string& text) {
  const std::size_t count = boardCellMetas.size();
  std::vector<std::string> tokens;
  for (const auto& cell : boardCellMetas) tokens.push_back(GenerateMetaString(*cell));
  // Three G cells, two empty ones and an R become "3/G,,,R". Empty tokens are never folded, so
  // each of them keeps its own place between commas.
  for (std::size_t i = 0, end; i < count; i = end) {
    end = i + 1;
    while (end < count && !tokens[i].empty() && tokens[end] == tokens[i]) ++end;
    // Tests the cell index rather than the text, which may already hold the "!" prefix; testing
    // the text would put a comma behind that prefix.
    if (i) text += ",";
    text += end - i > 1 ? Format("{0}/", end - i) + tokens[i] : tokens[i];
  }
}

LevelJson LevelJson::SerializeLevelToLevelJson(const Level& level, BoardCellCompressDirection compressDirection) {
  const auto cell = [](Vec2Int location) { return Format("{0}-{1}", location.x, location.y); };
  LevelJson json;
  json.id = level.id;
  json.difficulty = Game::Enum::ToStringFast(level.difficulty);
  json.boardSize = Format("{0},{1}", level.boardSize.x, level.boardSize.y);
  json.maxMoveCount = level.maxMoveCount;
  // The direction only sets this prefix. The cells follow in the order in which the level holds
  // them.
  json.boardCellMetas = compressDirection == BoardCellCompressDirection::Horizontal ? "!" : "";
  GetBoardCellMetas(level.boardCellMetas, *json.boardCellMetas);
  // A mission for 10 of code G becomes "10_G".
  json.missions = Join(level.missions, ",", [](const std::shared_ptr<LevelMission>& mission) {
    return Format("{0}_{1}", mission->count, CodeOf(mission->metaId));
  });

  const auto isEmpty = [](const auto& text) { return text.empty(); };
  // One scripted column is enough to write them all, as empty columns must keep their place:
  // "G,R:2__B" leaves the middle column without a script.
  if (!std::all_of(level.extraPieces.begin(), level.extraPieces.end(), isEmpty))
    json.extraPieces = Join(level.extraPieces, "_", [](const std::string& column) { return column; });
  json.defaultPieceWeights = Join(level.defaultPieceWeights, ",", WriteWeight);
  // The number of losses that activates these weights comes first, as in "3/G:5,R:2".
  if (level.isActiveLoseStreakManipulation)
    json.loseStreakPieceWeights =
        Format("{0}/", level.loseStreakActivateCount) + Join(level.loseStreakPieceWeights, ",", WriteWeight);
  json.columnRules = Join(level.columnRules, ",", WriteColumnRule);

  if (!level.tutorialMetas.empty()) json.tutorialMetas = level.tutorialMetas;
  if (level.canReverseLinkOnTutorial) json.canReverseLinkOnTutorial = "1";
  if (!level.nonBoosterAndWinStreakPlaceableCellLocations.empty())
    json.nonBoosterAndWinStreakPlaceableCells = Join(level.nonBoosterAndWinStreakPlaceableCellLocations, ",", cell);
  const auto& excluded = level.excludedRandomsDict;
  const bool hasEmptyGroup =
      std::any_of(excluded.begin(), excluded.end(), [](const auto& group) { return group.second.values.empty(); });
  // One group without values is enough to leave the whole dictionary out.
  if (!excluded.empty() && !hasEmptyGroup) json.excludedRandomsDict = Join(excluded, "_", WriteExcluded);
  if (!level.forcedBoosterMetas.empty()) json.forcedBoosterMetas = level.forcedBoosterMetas;
  if (!level.forcedWinStreakMetas.empty()) json.forcedWinStreakMetas = level.forcedWinStreakMetas;
  return json;
}
