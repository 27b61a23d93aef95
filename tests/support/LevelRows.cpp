#include "support/LevelRows.h"

#include "engine/base/Format.h"
#include "engine/base/Text.h"

LevelJson LevelFromRows(const std::vector<std::string>& rows, const std::string& missions, const std::string& weights) {
  std::string cells;
  std::size_t count = 0;
  for (auto row = rows.rbegin(); row != rows.rend(); ++row)
    for (const std::string_view cell : Engine::Split(*row, ' ')) {
      if (cell.empty()) continue;
      cells += count++ == 0 ? "!" : ",";
      cells += cell == "." ? "-1" : cell;
    }
  const std::size_t columns = count / rows.size();
  LevelJson json;
  json.id = "T";
  json.boardSize = Format("{},{}", columns, rows.size());
  json.maxMoveCount = 20;
  json.missions = missions;
  json.defaultPieceWeights = weights;
  json.boardCellMetas = cells;
  json.columnRules = "1";
  for (std::size_t x = 1; x < columns; ++x) *json.columnRules += ",1";
  return json;
}
