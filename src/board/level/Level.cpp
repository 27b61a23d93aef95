/*
 * Answers questions about the cells and missions of the level in play and changes its move count.
 * Mission queries go through one shared search that stops at the first match, so a level without
 * missions answers false. Cell lookups use a flat list stored column by column.
 */
#include "board/level/Level.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "foundation/economy/DiffInfo.h"

namespace {
using Missions = std::vector<std::shared_ptr<LevelMission>>;

template <class Test>
bool HasMission(const Missions& missions, Test test) {
  return std::any_of(missions.begin(), missions.end(), [&](const auto& mission) { return test(*mission); });
}
}  // namespace

// The two ids are static and would otherwise carry over from one level object to the next.
void Level::ResetLevelSpecificCounters() {
  DamageID = 0;
  ColorBlasterID = 0;
  MissionElementInGameAnimController::ResetMissionElementLevelSpecifics();
}

std::string Level::ToString() const {
  std::string text = Format("BoardSize : ({}, {})\n", boardSize.x, boardSize.y);
  for (const auto& cell : boardCellMetas) text += Format("BoardCellMeta : {}\n", cell->ToString());
  return text;
}

const std::shared_ptr<BoardCellMeta>& Level::GetBoardCellMeta(int i, int j) const {
  // On a board with 8 rows, cell (2, 3) has index 2 * 8 + 3 = 19. An index past the end of the
  // list throws.
  return _cellMatrix.at(static_cast<std::size_t>(i * boardSize.y + j));
}

std::vector<std::vector<bool>> Level::GetIsActiveMatrix() const {
  std::vector<std::vector<bool>> matrix(static_cast<std::size_t>(boardSize.x),
                                        std::vector<bool>(static_cast<std::size_t>(boardSize.y)));
  // Locations that no cell record names stay false.
  for (const auto& cell : boardCellMetas) matrix.at(cell->location.x).at(cell->location.y) = cell->isActive;
  return matrix;
}

void Level::ChangeRemainingMoveCount(int delta, const DiffInfo* diffInfo, bool sendEvent) {
  // The event goes out before the change because it reports the old count. A delta of 0 is sent as
  // a sink.
  if (diffInfo && sendEvent)
    TallymetricEventHelper::SendDiffEvent(
        DiffItemId::move_count, DiffItemType::property, delta, diffInfo->diffReason, diffInfo->diffReasonAction,
        _remainingMoveCount, delta > 0 ? DiffType::Source : DiffType::Sink, diffInfo->reasonId, diffInfo->reasonStep);
  // The sum is made in 64 bits so that a huge delta cannot overflow before the cap: 9990 + 20
  // gives 9999. There is no lower limit.
  SetRemainingMoveCount(static_cast<int>(std::min<std::int64_t>(std::int64_t{_remainingMoveCount} + delta, MostMoves)));
}

bool Level::IsInMissionTargets(int itemId) const {
  return HasMission(missions, [&](const LevelMission& mission) { return mission.IsInTargetIds(itemId); });
}

bool Level::IsPieceInNotCompletedMission(PieceType pieceType) const {
  return HasMission(missions, [&](const LevelMission& mission) {
    // In a bonus level a target still matches when its count has reached 0.
    return mission.IsInTargetIds(static_cast<int>(pieceType)) && (mission.count > 0 || IsBonus());
  });
}
