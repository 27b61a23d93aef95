/*
 * Reports contradictions in the board's bookkeeping. Each report writes an error to the log, and
 * the two about placing and freeing cells also go out as analytics events through Send, which adds
 * the level and the cell's location. Nothing is repaired here: the board stays as it was.
 */
#include "board/grid/BoardReports.h"

#include "board/grid/BoardCell.h"
#include "board/items/Cell.h"
#include "board/level/LevelErrorPrefix.h"
#include "board/level/LevelManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AnalyticsManager.h"

namespace {

// Rounds to two decimals. snprintf cuts text that does not fit the buffer, so a huge value is
// shortened.
std::string Fixed(float value) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f", static_cast<double>(value));
  return text;
}

std::string PlaceOf(const Cell& item) {
  const Vec3 place = item.GetTransform().Position();
  return Format("({}, {}, {})", Fixed(place.x), Fixed(place.y), Fixed(place.z));
}

// The dash is only a separator, so a negative y puts two of them in a row.
std::string ShortPlaceOf(const Cell& item) {
  const Vec3 place = item.GetTransform().Position();
  return Format("{}-{}", place.x, place.y);
}

// The event is sent even without a level manager or a current level. The parameters of the single
// report follow the common ones.
void Send(const std::string& event, const BoardCell& cell, const AnalyticsManager::Params& more) {
  const Ref<Level> level = LevelManager::Instance() ? LevelManager::Instance()->CurrentLevel() : nullptr;
  AnalyticsManager::Params params{{"level", level ? level->id : ""},
                                  {"boardCellLocation", Format("{}-{}", cell.Location().x, cell.Location().y)}};
  params.insert(params.end(), more.begin(), more.end());
  MarketingSDK::Analytics().LogGenericEventWithParams(event, AnalyticPlatform::Firebase, params);
}

}  // namespace

// The taken cell must hold an item, because its position is read without a check. Items are
// reported by transform position, the cell by its column and row.
void BoardReports::MultiplePlacement(const BoardCell& taken, const Cell& item) {
  Log::Error(
      "{} PlaceCell-> BoardCell Wrong Multiple Placement at location : ({}, {}) , Existing Cell Location : ({}), "
      "TryingCell Location: ({})",
      Game::Common::Utils::GetLevelInfoForErrorLogging(), taken.Location().x, taken.Location().y, PlaceOf(*taken.Cell),
      PlaceOf(item));
  Send("MultiplePlacement", taken,
       {{"existingCellLocation", ShortPlaceOf(*taken.Cell)}, {"tryingCellLocation", ShortPlaceOf(item)}});
}

// Unlike in the report above, the cell may be empty here.
void BoardReports::FreedTooOften(const BoardCell& boardCell) {
  Log::Error("{} FreeBoardCell OccupiedCount : {}, Location : ({}, {})",
             Game::Common::Utils::GetLevelInfoForErrorLogging(), boardCell.OccupiedCount, boardCell.Location().x,
             boardCell.Location().y);
  Send("FreeBoardCell", boardCell,
       {{"occupiedCount", boardCell.OccupiedCount},
        {"cellInfo", boardCell.Cell ? boardCell.Cell->GetObject().Name() : "null"}});
}

// The last placeholder adds the hint about the piece meta only if the cell holds a piece.
void BoardReports::MissingMeta(const BoardCell& boardCell) {
  const auto word = [](bool value) { return value ? "True" : "False"; };
  Log::Error(
      "Error in HasAnyItemRelatedWithCompletedMission method. CellIsNull : {0}, IsPiece : {1}, IsObstacle : {2}{3}",
      word(boardCell.CellIsNull()), word(boardCell.IsPiece()), word(boardCell.IsObstacle()),
      boardCell.IsPiece() ? ", IsPiece and Piece is not null but PieceMeta is null !" : "");
}
