// Writes the state of the board into the dump that scripts read.
#include "board/grid/BoardGeometry.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/data/EnumWords.h"
#include "engine/draw/Screen.h"
#include "engine/input/Dump.h"

namespace {

using Engine::JsonValue;

// Null unless both managers exist, the board has columns and a level is current.
// ResetColumnManagers clears the columns, so after it both dump parts return a default value
// instead of reading a board that is gone.
Ref<Level> PlayedLevel() {
  const Ref<LevelManager>& levels = LevelManager::Instance();
  const Ref<BoardManager>& board = BoardManager::Instance();
  return levels && board && !board->columnManagers.empty() ? levels->CurrentLevel() : nullptr;
}

JsonValue ToJson(Vec2Int at) { return JsonValue::List{at.x, at.y}; }

// The screen position of a cell, in script units.
JsonValue PlaceOf(const BoardCell& cell) {
  // The board instance is not checked here, so callers must have got a level from PlayedLevel
  // first.
  const Ref<Engine::Camera>& camera = BoardManager::Instance()->boardCamera;
  if (!camera) return {};
  const Vec2 seen = camera->WorldToScreen(BoardUtils::GetWorldPositionFromLocation(cell.Location()));
  // Subtracting from the screen height turns the vertical axis over: on a screen 1000 high, a y of
  // 300 from the camera becomes 700.
  return ToJson({static_cast<int>(std::lround(seen.x)),
                 static_cast<int>(std::lround(Engine::Screen::Current().Height() - seen.y))});
}

const Engine::DumpPart board("board", [] {
  const Ref<Level> level = PlayedLevel();
  if (!level) return JsonValue();
  JsonValue missions = JsonValue::EmptyList(), link = JsonValue::EmptyList();
  // A count of 0 is a completed mission, the same test as in BoardManager::OnLevelMissionUpdated.
  for (const auto& mission : level->missions)
    missions.Append(JsonValue::Members{{"id", mission->metaId}, {"count", mission->count}});
  for (const auto& piece : BoardLinkController::LinkStack) link.Append(ToJson(piece->Location));
  // The dereference is covered by the check above, as PlayedLevel returns a level only when the
  // instance exists.
  const BoardManager& manager = *BoardManager::Instance();
  return JsonValue(JsonValue::Members{{"level", level->id},
                                      {"state", Engine::EnumName(manager.BoardState)},
                                      {"moves", level->RemainingMoveCount()},
                                      {"missions", missions},
                                      {"link", link}});
});

// The top row first.
const Engine::DumpPart cells("cells", [] {
  if (!PlayedLevel()) return JsonValue();
  JsonValue cells = JsonValue::EmptyList();
  for (const auto& cell : BoardUtils::AllBoardCells) {
    JsonValue shields = JsonValue::EmptyList();
    for (const auto& shield : cell->Shields)
      shields.Append(JsonValue::Members{{"item", shield->ItemId()}, {"health", shield->CurrentHealth}});
    // An empty cell still gets an entry, with 0 for item and health, and its shields are listed
    // all the same.
    const Cell* item = cell->Cell.Get();
    cells.Append(JsonValue::Members{{"cell", ToJson(cell->Location())},
                                    {"at", PlaceOf(*cell)},
                                    {"item", item ? item->ItemId() : 0},
                                    {"health", item ? item->CurrentHealth : 0},
                                    {"shields", shields}});
  }
  return cells;
});

}  // namespace
