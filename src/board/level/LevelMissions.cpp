/*
 * Keeps the mission counts of the current level in step with the board and marks the level when
 * nothing is left to collect. Item events arrive by signal, change one mission and go out again as
 * LevelMissionUpdate. An explosion may set the completed mark unless block requests are pending,
 * and a recovered item takes it back. The signal handlers return at once when there is no level,
 * whereas HasOpenMission, CanFinishTargetMission and the test method need one.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardScans.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"

// Updates the missions from events on the board.

namespace {

void DispatchMissionChanged(const std::shared_ptr<LevelMission>& mission, bool shouldIgnoreAnimDelay) {
  Signals::Get<LevelMissionUpdate>().Dispatch(Ref<LevelMission>(mission.get()), shouldIgnoreAnimDelay);
}

bool IsCoin(int itemId) {
  return itemId == static_cast<int>(PieceType::CoinPiece) || itemId == static_cast<int>(PieceType::CoinPieceUnlinkable);
}

// Of several missions that want an item the last one gets it.
template <class Test>
std::shared_ptr<LevelMission> FindLast(const Level& level, Test test) {
  for (auto mission = level.missions.rbegin(); mission != level.missions.rend(); ++mission)
    if (test(**mission)) return *mission;
  return nullptr;
}

}  // namespace

bool LevelManager::HasOpenMission() const {
  return FindLast(*_currentLevel, [](const LevelMission& mission) { return mission.count > 0; }) != nullptr;
}

void LevelManager::OnItemExploded(int itemId, int damageId, DamageType, Vec3 position) {
  if (!_currentLevel) return;
  const bool isBonus = _currentLevel->IsBonus();
  // A finished mission is passed over, so that an earlier one that is still open gets the item and
  // no count falls below 0. A bonus mission counts upwards and may start at 0, so its count is not
  // asked.
  const auto mission = FindLast(*_currentLevel, [&](const LevelMission& mission) {
    return mission.IsInTargetIds(itemId) && (isBonus || mission.count > 0);
  });
  if (mission) {
    if (isBonus && IsCoin(itemId)) Signals::Get<BonusLevelCoinCollected>().Dispatch(position, damageId != -3);
    mission->ChangeMissionCount(-1);
    // The count was above 0 before the change, so 0 means that this very item finished the
    // mission, and the target is reported once.
    if (mission->count == 0) TallymetricEventHelper::AddCompletedTarget(mission->metaId);
    DispatchMissionChanged(mission, damageId < -1);
  }
  // Checked even if no mission wanted the item: the last count may have reached 0 while completion
  // was blocked, and the block may be gone by now.
  if (!HasOpenMission() && !IsMissionCompleteBlocked()) _currentLevel->SetIsAllMissionsCompleted(true);
}

void LevelManager::OnItemExplosionRecovered(int itemId, int damageId, DamageType, Vec3) {
  if (!_currentLevel) return;
  // Finished missions are included here, because the recovered item may be the one that closed the
  // mission: 1 went to 0 and now returns to 1.
  const auto mission =
      FindLast(*_currentLevel, [&](const LevelMission& mission) { return mission.IsInTargetIds(itemId); });
  if (mission) {
    mission->ChangeMissionCount(1);
    DispatchMissionChanged(mission, damageId < -1);
  }
  _currentLevel->SetIsAllMissionsCompleted(false);
}

// Raises a count when the board gains something to collect. A plain cell counts for the mission of
// its own item, a shield generator for the mission of its shields. If no mission fits, nothing
// changes.
void LevelManager::OnMissionCountRequested(const CellMeta& target, int amount) {
  if (!_currentLevel) return;
  Level& level = *_currentLevel;
  int ownIndex = -1, shieldIndex = -1;
  const Ref<LevelMission> own = TryGetLevelMission(target.ItemId(), ownIndex);
  const Ref<LevelMission> ofShield =
      target.isShieldGenerator ? TryGetLevelMission(target.generatedShieldId, shieldIndex) : nullptr;
  const bool isShieldWanted =
      ofShield && Game::Common::Contains(level.MissionTargetIdsOnInitial, target.generatedShieldId);

  int changed = -1;
  // Applies to shields that were no target at the start of the level, once the generator's own
  // mission stands at 0. That mission is then reused for the shields. On later requests it is no
  // longer found under the generator's id but under the shield's, so the other branch adds the
  // requested amount to it.
  if (target.isShieldGenerator && !isShieldWanted && own && own->count == 0) {
    // All generators are gone; their shields remain to be cleared.
    own->ChangeMissionTarget(target.generatedShieldId);
    // Replaces the requested amount: with 7 shields on the board the count goes from 0 to 7.
    amount = BoardUtils::GetShieldCountOnBoard(target.generatedShieldId);
    changed = ownIndex;
  } else {
    changed = target.isShieldGenerator ? shieldIndex : ownIndex;
  }
  if (changed == -1) return;
  const auto& mission = level.missions[static_cast<std::size_t>(changed)];
  mission->ChangeMissionCount(amount);
  level.ChangeRemainingSpawnPieceCount(changed, amount);
  DispatchMissionChanged(mission, false);
}

void LevelManager::DecreaseMissionCompleteBlockRequestCount() {
  // With two requests the first call only lowers the count to 1; the second reaches 0 and goes on.
  // A surplus call at 0 does nothing, so the count cannot become negative.
  if (_missionCompleteBlockRequestCount == 0 || --_missionCompleteBlockRequestCount > 0) return;
  // Listeners that wait for the missions check them again.
  if (BoardManager::Instance()) BoardManager::Instance()->CheckForAllColumnsStabilization();
}

// Returns the first match, unlike FindLast, and also a finished one, which OnMissionCountRequested
// relies on to find a mission at 0. The index is the mission's position in the level's list.
Ref<LevelMission> LevelManager::TryGetLevelMission(int targetId, int& index) const {
  index = -1;
  if (!_currentLevel) return nullptr;
  for (const auto& mission : _currentLevel->missions) {
    ++index;
    if (mission->IsInTargetIds(targetId)) return mission.get();
  }
  index = -1;
  return nullptr;
}

bool LevelManager::IsAnyActiveMissionWithItem(int itemId) const {
  return _currentLevel && FindLast(*_currentLevel, [&](const LevelMission& mission) {
           return mission.count > 0 && mission.IsInTargetIds(itemId);
         });
}

// False while a generator of this shield is itself wanted by an open mission: with 2 such
// generators left to collect the answer is no, at 0 it is yes. An id that no generator makes gives
// true.
bool LevelManager::CanFinishTargetMission(int metaId) const {
  const auto& generators = _currentLevel->ShieldGeneratorCellMetasOnLevel;
  return std::none_of(generators.begin(), generators.end(), [&](const Shared<CellMeta>& generator) {
    return generator->generatedShieldId == metaId && IsAnyActiveMissionWithItem(generator->ItemId());
  });
}

void LevelManager::CompleteLevel_TestMethod() {
  const Ref<TutorialManager>& tutorials = TutorialManager::Instance();
  // The tutorial and a link in progress are ended before the counts are changed.
  if (tutorials && tutorials->IsInTutorial) tutorials->ForceQuitTutorial();
  const Ref<BoardManager>& board = BoardManager::Instance();
  if (board) board->CancelLink(false);
  for (auto mission = _currentLevel->missions.rbegin(); mission != _currentLevel->missions.rend(); ++mission) {
    (*mission)->SetMissionCount(0);
    DispatchMissionChanged(*mission, false);
    _currentLevel->SetIsAllMissionsCompleted(true);
  }
  Signals::Get<UIManagerRequestBoardStateChangeSignal>().Dispatch(BoardState::Shifting);
  if (board) board->CheckForAllColumnsStabilization();
}
