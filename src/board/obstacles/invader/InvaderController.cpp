/*
 * Decides after each turn whether an invader spreads, and keeps the mission count in step with the
 * board. Listeners fill the registry when a carried invader is freed, and empty it when one is
 * hit. A turn without a hit refreshes the targets, orders the candidates and gives the first
 * usable pair to MakeInvader. The state is static, so Initialize has to clear it for each level.
 * The listeners are removed once no invader can spread and none is carried.
 */
#include "board/obstacles/invader/InvaderController.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/invader/InvaderAnimController.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/tween/Tweens.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"

using Game::InvaderController;

namespace {

constexpr int InvaderId = static_cast<int>(ObstacleType::Invader);

const StaticReset invaderReset(&InvaderController::ResetStaticVariables);
const LevelStartHook countInvaders("invaders", LevelStartHook::BoardStands, &InvaderController::Initialize);

// Null for an empty cell as well as for one with another kind of obstacle.
Game::Obstacles::InvaderObstacle* InvaderIn(const BoardCell& cell) {
  return dynamic_cast<Game::Obstacles::InvaderObstacle*>(cell.Obstacle());
}

// A piece that lands in the cell or falls through it would collide with the new invader.
bool IsInPathOfFallingPiece(const BoardCell& cell) {
  // Checks the cell and the rows below it. For a cell in row 5, a piece bound for row 2 blocks the
  // spread because it passes through, while one bound for row 6 does not.
  const ColumnManager& column = *BoardUtils::GetColumns()[cell.Location().x];
  for (int row = 0; row <= cell.Location().y; ++row)
    if (column.GetBoardCell(row).IsTargetedFromCell) return true;
  return false;
}

// The cells are direct neighbours, so they differ on one axis only: from (3, 4) to (3, 5) is Top,
// to (2, 4) is Left.
Direction DirectionOfSpread(Vec2Int from, Vec2Int to) {
  if (to.y != from.y) return to.y > from.y ? Direction::Top : Direction::Down;
  return to.x < from.x ? Direction::Left : Direction::Right;
}

}  // namespace

void InvaderController::Initialize() {
  // Removing the old listeners first keeps a restarted level from handling each signal twice.
  Deinitialize();
  Signals::Get<GameStateChanged>().AddListener(&OnGameStateChanged);
  Signals::Get<OnTurnFinished>().AddListener(&Handle_OnTurnFinished);
  Signals::Get<InvaderTookDamage>().AddListener(&Handle_OnInvaderTookDamage);
  Signals::Get<CarriedItemFreed>().AddListener(&OnCarriedItemFreed);
  ResetStaticVariables();
  for (const auto& cell : BoardUtils::AllBoardCells) {
    Register(*cell);
    if (cell->Cell && cell->Cell->CarriedCellId == InvaderId) ++_carriedInvadersCount;
  }
  // A level that is restarted during play gets no change of the game state.
  if (GameStatus::CurrentGameState == GameState::Gameplay) UpdateMissionsAndStopWhenCleared();
}

void InvaderController::Deinitialize() {
  Signals::Get<GameStateChanged>().RemoveListener(&OnGameStateChanged);
  Signals::Get<OnTurnFinished>().RemoveListener(&Handle_OnTurnFinished);
  Signals::Get<InvaderTookDamage>().RemoveListener(&Handle_OnInvaderTookDamage);
  Signals::Get<CarriedItemFreed>().RemoveListener(&OnCarriedItemFreed);
}

void InvaderController::ResetStaticVariables() {
  _invaders.clear();
  _turnIds.clear();
  _carriedInvadersCount = 0;
}

// Reads the level data and not the board, and leaves out invaders that are carried by other items.
int InvaderController::GetInitialInvaderCount() {
  return static_cast<int>(
      std::ranges::count_if(LevelManager::Instance()->CurrentLevel()->boardCellMetas,
                            [](const auto& cell) { return cell->isActive && cell->obstacleId == InvaderId; }));
}

void InvaderController::Register(const BoardCell& cell) {
  if (InvaderObstacle* invader = InvaderIn(cell)) _invaders.push_back({invader, {}});
}

void InvaderController::OnGameStateChanged(GameState, GameState newState) {
  if (newState == GameState::Gameplay) UpdateMissionsAndStopWhenCleared();
}

void InvaderController::OnCarriedItemFreed(int itemId, const Ref<BoardCell>& cell) {
  if (itemId != InvaderId) return;
  // The invader moves from the carried count to the registry. The cell must already hold it, or
  // Register adds nothing.
  _carriedInvadersCount = std::max(_carriedInvadersCount - 1, 0);
  Register(*cell);
}

void InvaderController::Handle_OnInvaderTookDamage(int turnId, const Ref<InvaderObstacle>& invader) {
  // An invader that was hit can no longer spread, even if it is not destroyed yet. The turn id is
  // kept so that the end of this turn brings no spread at all.
  std::erase_if(_invaders, [&invader](const Entry& entry) { return entry.Invader == invader; });
  AudioManager::Play(Audio::AudioEnum::FreezerJarBreak);
  _turnIds.push_back(turnId);
}

// Counts on the board, because an invader that survived a hit has left the registry but must still be destroyed.
void InvaderController::ConfigureInvaders() {
  int count = _carriedInvadersCount;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (const InvaderObstacle* invader = InvaderIn(*cell); invader && !invader->IsCountedAsDestroyed()) ++count;
  Ref<LevelMission> last;
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions) {
    if (!mission->IsInTargetIds(InvaderId)) continue;
    mission->SetMissionCount(count);
    last = mission.get();
  }
  // Sent once, after the loop has set every matching mission, so listeners do not see a
  // half-updated list.
  if (last) Signals::Get<LevelMissionUpdate>().Dispatch(last, false);
}

void InvaderController::UpdateMissionsAndStopWhenCleared() {
  ConfigureInvaders();
  // With an empty registry and nothing carried, no new invader can appear by spreading or by being
  // freed.
  if (_invaders.empty() && _carriedInvadersCount == 0) Deinitialize();
}

void InvaderController::Handle_OnTurnFinished(int turnId) {
  if (Common::Contains(_turnIds, turnId)) return;
  UpdateInvaders();
  // At most one invader spreads in a turn. If every target of a candidate lies in the path of a
  // falling piece, the next candidate is tried.
  for (const Entry& entry : SelectAvailableInvaders())
    if (BoardCell* target = GetTargetBoardCell(entry.Targets)) return MakeInvader(*entry.Invader, *target);
  UpdateMissionsAndStopWhenCleared();
}

// A piece in the player's link counts as a target and cancels that link.
BoardCells InvaderController::FindInvaderNeighbors(const BoardCell& cell) {
  BoardManager& board = *BoardManager::Instance();
  BoardCells targets;
  for (const auto& neighbour : BoardUtils::GetNeighbors4D(cell)) {
    const Piece* piece = neighbour->Piece();
    if (piece && piece->IsBasic && board.IsInBoardLinkControllerLinkStack(*piece)) board.CancelLink(false);
    // Read after the link has been cancelled. A basic piece that is still moving does not count as
    // a target.
    const bool isRestingBasicPiece = piece && piece->IsBasic && piece->PieceState == PieceState::Stationary;
    if (neighbour->IsActive() && (isRestingBasicPiece || neighbour->CellIsNull())) targets.push_back(neighbour);
  }
  return targets;
}

void InvaderController::UpdateInvaders() {
  // Entries whose invader or cell is gone must be dropped first, since the next line dereferences
  // both.
  std::erase_if(_invaders, [](const Entry& entry) { return !entry.Invader || !entry.Invader->CurrentBoardCell; });
  for (Entry& entry : _invaders) entry.Targets = FindInvaderNeighbors(*entry.Invader->CurrentBoardCell);
}

std::vector<InvaderController::Entry> InvaderController::SelectAvailableInvaders() {
  // The result holds copies, so PlaceInvader can add to the registry while the caller still uses
  // an entry.
  std::vector<Entry> available;
  for (const Entry& entry : _invaders)
    if (!entry.Targets.empty() && !entry.Invader->CurrentBoardCell->HasAnyHidingShield()) available.push_back(entry);
  SortInvadersByLowestPlace(available);
  return available;
}

void InvaderController::SortInvadersByLowestPlace(std::vector<Entry>& invaders) {
  // Orders by the invader's row, then by the mean row of its targets. Of two invaders in row 3,
  // one with a target in row 2 has the key (3, 2) and comes before one with targets in rows 2 and
  // 4, whose key is (3, 3). Equal keys keep the order of registration. The target lists must not
  // be empty, because their size is the divisor.
  std::ranges::stable_sort(invaders, {}, [](const Entry& entry) {
    float rows = 0;
    for (const auto& target : entry.Targets) rows += static_cast<float>(target->Location().y);
    return std::pair(entry.Invader->Location.y, rows / static_cast<float>(entry.Targets.size()));
  });
}

BoardCell* InvaderController::GetTargetBoardCell(BoardCells targets) {
  // Tries the lowest row first and the leftmost column within it. The list is passed by value, so
  // the entry keeps its own order.
  std::ranges::sort(targets, {},
                    [](const Ref<BoardCell>& cell) { return std::pair(cell->Location().y, cell->Location().x); });
  for (const auto& target : targets)
    if (!IsInPathOfFallingPiece(*target)) return target.Get();
  return nullptr;
}

Game::Obstacles::InvaderObstacle& InvaderController::PlaceInvader(BoardCell& target) {
  target.MakeObstacle(ObstacleType::Invader, {}, {.Health = 1});
  // The new invader has to be in the cell before it is registered, and the targets are worked out
  // again because its cell is no longer free.
  Register(target);
  UpdateInvaders();
  Signals::Get<LevelMissionUpdateCountRequest>().Dispatch(*MetaManager::TryGetCellMeta(InvaderId), 1);
  UpdateMissionsAndStopWhenCleared();
  return *InvaderIn(target);
}

void InvaderController::MakeInvader(InvaderObstacle& parent, BoardCell& target) {
  // A recorded target replaces the chosen one and skips the animation, so no delay is needed. If
  // the recorded location has no cell, the chosen target is used.
  if (const std::optional<Vec2Int> recorded = ErrorReport::TakeInvaderTargetBoardCell()) {
    BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(*recorded);
    PlaceInvader(cell ? *cell : target);
    Signals::Get<SetOutOfMovePanelDelay>().Dispatch(0);
    return BoardManager::Instance()->Gravity.ShiftInPassing();  // a shift changes when falling pieces land
  }
  ErrorReport::AddInvaderTargetBoardCell(target.Location().x, target.Location().y);
  auto& animation = PoolManager::Get<InvaderAnimController>();
  animation.GetTransform().SetPosition(BoardUtils::GetWorldPositionFromLocation(target.Location()));
  // The piece type has to be read before PlaceInvader puts an obstacle into the cell.
  animation.StartInvaderAnim(parent, DirectionOfSpread(parent.Location, target.Location()),
                             target.Piece() ? target.Piece()->GetPieceType() : PieceType::None);
  AudioManager::Play(Audio::AudioEnum::invasion);
  target.SetBoardCellLinkable(false);

  InvaderObstacle& invader = PlaceInvader(target);
  // The animation draws the new invader for now; its own sprite is shown when the take-over ends.
  invader.HideVisual();
  // Returning the animation to the pool also resets the parent's scale and material. The cell is
  // held by a reference that is tested before use.
  const auto finish = [&animation, &invader, cell = Ref<BoardCell>(target)] {
    PoolManager::ReturnToPool(animation);
    invader.ShowVisual();
    if (cell) cell->SetBoardCellLinkable(true);
    Signals::Get<SetOutOfMovePanelDelay>().Dispatch(0);
  };
  const float duration = InvaderAnimController::GetDuration();
  // The invader owns this tween and completes it when it is destroyed or reset, so an early end
  // still returns the animation and makes the cell linkable again.
  invader.SetCreationTween(Engine::Tweens::Call(duration, &invader, finish).SetId(LevelManager::LevelUniqueId));
  Signals::Get<SetOutOfMovePanelDelay>().Dispatch(duration);
  // The effect that ended the turn is still freeing its cells, so the board must not settle inside this call.
  BoardManager::Instance()->Gravity.ShiftInPassing();
}
