/*
 * Turns the pointer of each frame into connections between equal items. Update starts a drag
 * through Press, carries it on through Drag or ends it; the start cell and the growing trail make
 * up the drag, and ConnectItemsInformationContainers holds the finished connections that a new
 * trail must not touch. Connect hands the trail from the drag to that list, and
 * RemoveConnectItemContainer takes it out and returns it to the pool a little later. EndDrag drops
 * a drag for free, while FreeConnection also takes a move. The state is static, so Initialize has
 * to clear it when a level starts.
 */
#include "board/connect_items/ConnectItemsGameModeController.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/effects/camera/CameraManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/pool/PoolManager.h"
#include "engine/device/Application.h"
#include "foundation/constants/ConnectItemsGameModeConstants.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "guidance/haptics/HapticManager.h"

namespace Game::ConnectItemsGameMode {

using Brivanta::Utility::GenericUtilities::InputHandler;
using Controller = ConnectItemsGameModeController;
using Engine::TrailRenderer;

namespace {

constexpr float CrossMarkDuration = 0.5f, SelectionPulseInterval = 0.2f;

const LevelStartHook connectItemsStart("connect items", LevelStartHook::BoardStands, &Controller::Initialize);

Level& PlayedLevel() { return *LevelManager::Instance()->CurrentLevel(); }

Vec2 Flat(Vec3 position) { return {position.x, position.y}; }
// The trail needs at least one point, or the index would be -1. A trail held by the drag has one,
// because UpdateTrailRenderer adds a point as soon as it takes the trail.
Vec2 LastPointOf(const TrailRenderer& trail) { return Flat(trail.Point(trail.PointCount() - 1)); }

bool IsWithinReach(const BoardCell& cell, Vec2 point) {
  return cell.Piece() && Distance(Flat(cell.Piece()->GetTransform().LocalPosition()), point) <=
                             ConstantsManager::ConnectItemsGameModeConstants().minDiffPosToConnectItems;
}

BoardCell* ActiveCellAt(Vec2 point) {
  BoardCell* cell = Controller::FindBoardCellItemAtMousePosition(point);
  return cell && cell->IsActive() ? cell : nullptr;
}

Color TrailColorOf(PieceType type, Color otherwise) {
  switch (type) {
    case PieceType::Green: return {0, 1, 0, 1};
    case PieceType::Yellow: return {1, 149.0f / 255, 0, 1};
    case PieceType::Blue: return {0, 0, 1, 1};
    case PieceType::Red: return {1, 0, 0, 1};
    case PieceType::Purple: return {1, 0, 1, 1};
    default: return otherwise;
  }
}

void AddTrailPoint(TrailRenderer& trail, Vec2 point) {
  trail.AddPoint(Vec3(point));
  trail.GetTransform().SetPosition(Vec3(point));
}

void ReturnTrail(const Ref<TrailRenderer>& trail) {
  if (trail) PoolManager::ReturnConnectTrailToPool(trail->GetObject());
}

template <class Signal>
void ReportItem(const BoardCell& cell) {
  if (const Piece* piece = cell.Piece())
    Signals::Get<Signal>().Dispatch(piece->ItemId(), -1, DamageType::Link, piece->GetTransform().Position());
}

}  // namespace

void Controller::Initialize() {
  // Removing before adding keeps a single registration when Initialize runs again; a doubled skip
  // listener would send its analytics twice.
  auto& skip = Signals::Get<ConnectItemGameModeSkipClicked>();
  skip.RemoveListener(&OnConnectItemGameModeSkipClicked);
  skip.AddListener(&OnConnectItemGameModeSkipClicked);
  auto& options = Signals::Get<UI::Panels::Board::BoardOptionsStateChangeSignal>();
  options.RemoveListener(&OnBoardOptionsStateChangeSignal);
  options.AddListener(&OnBoardOptionsStateChangeSignal);
  ResetItems();
}

void Controller::ResetItems() {
  for (const Connection& connection : std::exchange(ConnectItemsInformationContainers, {}))
    ReturnTrail(connection.trailRenderer);
  EndDrag();
  _isBoardOptionsOpen = false;
}

void Controller::Update() {
  const Level& level = PlayedLevel();
  if (!level.IsConnectItems() || _isBoardOptionsOpen || level.RemainingMoveCount() < 1 ||
      level.IsAllMissionsCompleted())
    return;
  // A drag that the player did not end costs no move.
  const bool isInterrupted = BoardManager::Instance()->BoardState != BoardState::UserControl ||
                             !Engine::Application::Current().HasFocus() || !CameraManager::BoardCamera;
  // The second case is a drag whose piece has left its cell: nothing is left to match against, and
  // Drag reads the piece without a null check.
  if (isInterrupted || (_connectionBoardCell && !ConnectionPiece())) return EndDrag();

  const bool isPressed = InputHandler::GetMouseButtonDown();
  if (!isPressed && !InputHandler::GetMouseButton()) {
    // The button is up. With a drag running this is a release without a match, and it costs a move
    // even if the item was only tapped.
    if (!_connectionBoardCell) return;
    PlayHaptic();
    return FreeConnection();
  }
  const Vec2 point = Flat(CameraManager::BoardCamera->ScreenToWorld(Flat(InputHandler::GetMousePosition())));
  if (_connectionBoardCell)
    Drag(point);
  else if (isPressed && InputHandler::IsPointerOverSceneObject())  // a tap on a popup is not meant for the board
    Press(point);
}

void Controller::Press(Vec2 point) {
  // A press on a finished connection breaks it and starts no drag; a drag then needs a new press,
  // since a held button alone does not lead here.
  if (const std::optional<Connection> hit = CheckIfMousePositionCloseToAnotherTrail(point)) {
    PlayHaptic();
    return RemoveConnectItemContainer(*hit, point);
  }
  BoardCell* cell = ActiveCellAt(point);
  // The corners of a cell are out of its item's reach, but a connected item must not be counted again.
  if (!cell || !cell->Piece() || IsCellInConnectedCells(*cell)) return;
  PlayHaptic();
  // Set before the trail is made, because UpdateTrailRenderer takes the colour from
  // ConnectionPiece.
  _connectionBoardCell = cell;
  cell->Piece()->ChangeSelectedState(true, true, false);
  cell->Piece()->StartAddedToLinkAnim(SelectionPulseInterval);
  UpdateTrailRenderer(Flat(BoardUtils::GetWorldPositionFromLocation(cell->Location())) +
                      cell->BoardCellMeta->itemAdditionalPos);
}

void Controller::Drag(Vec2 point) {
  // Comes before any matching. It also refuses a drag onto an item that is already connected, so
  // no cell gets into two connections.
  if (CheckIfMousePositionCloseToAnotherTrail(point)) return RefuseDrag(point);

  // Outside the board the trail slides along the row or the column of its last point.
  BoardCell* cell = ActiveCellAt(point);
  if (!cell && _currentTrailRenderer) {
    // With the last point at (2, 3) and the pointer at (9, 3.4), (9, 3) is tried first and then
    // (2, 3.4). If neither lies on an active cell, the trail waits.
    const Vec2 last = LastPointOf(*_currentTrailRenderer), alongRow(point.x, last.y), alongColumn(last.x, point.y);
    point = ActiveCellAt(alongRow) ? alongRow : alongColumn;
    if (!(cell = ActiveCellAt(point))) return;
    // The point has moved, so the check above no longer holds for it.
    if (CheckIfMousePositionCloseToAnotherTrail(point)) return RefuseDrag(point);
  }
  // The reach test is false for a cell without a piece, so the comparison below can rely on one.
  if (!cell || _connectionBoardCell == cell || !IsWithinReach(*cell, point)) return UpdateTrailRenderer(point);
  if (cell->Piece()->ItemId() == ConnectionPiece()->ItemId())
    Connect(*cell);
  else
    RefuseDrag(point);
}

void Controller::RefuseDrag(Vec2 point) {
  DisplayCrossMark(point);
  PlayHaptic();
  FreeConnection();
}

void Controller::Connect(BoardCell& matchedCell) {
  PlayHaptic();
  matchedCell.Piece()->PlayMissionElementAnim(false, 0);
  ConnectionPiece()->PlayMissionElementAnim(false, 0);
  ReportItem<ItemExploded>(matchedCell);
  ReportItem<ItemExploded>(*_connectionBoardCell);
  if (_currentTrailRenderer)
    AddTrailPoint(*_currentTrailRenderer, Flat(matchedCell.Piece()->GetTransform().Position()));
  // The exchange leaves the drag without a trail; otherwise EndDrag would return the trail of this
  // connection to the pool.
  ConnectItemsInformationContainers.push_back(
      {_connectionBoardCell, matchedCell, std::exchange(_currentTrailRenderer, nullptr)});
  EndDrag();
  DecreaseMoveCount();
  if (!PlayedLevel().IsAllMissionsCompleted()) return;
  ConnectItemsGameModeSaveData::AddCurrentLevelToPlayedConnectItemsGameModeLevels();
  BoardManager::Instance()->SwitchToSuccess();
}

void Controller::EndDrag() {
  if (Piece* piece = ConnectionPiece()) {
    piece->ChangeSelectedState(false, true, false);
    piece->StopAddedToLinkAnim(false, PieceState::Stationary, SelectionPulseInterval);
  }
  _connectionBoardCell = nullptr;
  ReturnTrail(std::exchange(_currentTrailRenderer, nullptr));
}

void Controller::FreeConnection() {
  // Read first, because EndDrag clears the cell.
  const bool hadItem = ConnectionPiece() != nullptr;
  EndDrag();
  if (hadItem) DecreaseMoveCount();
}

void Controller::RemoveConnectItemContainer(const Connection& container, std::optional<Vec2> crossMarkPosition) {
  const Connection removed = container;  // the argument may be an element of the list
  // A cell belongs to one connection at most, so the first cell is enough to find it.
  std::erase_if(ConnectItemsInformationContainers, [&removed](const Connection& connection) {
    return connection.firstBoardCell == removed.firstBoardCell;
  });
  ReportItem<ConnectItemsGameModeItemExplosionRecovered>(*removed.firstBoardCell);
  ReportItem<ConnectItemsGameModeItemExplosionRecovered>(*removed.secondBoardCell);
  const Ref<TrailRenderer> trail = removed.trailRenderer;
  // Without a position the middle point is used, index 4 of 9 points; without a trail as well
  // there is no mark.
  if (crossMarkPosition || trail)
    DisplayCrossMark(crossMarkPosition ? *crossMarkPosition : Flat(trail->Point(trail->PointCount() / 2)));
  Game::Common::Utils::DelayedCall(CrossMarkDuration,
                                   Action<>(BoardManager::Instance().Get(), [trail] { ReturnTrail(trail); }),
                                   LevelManager::LevelUniqueId);
  DecreaseMoveCount();
}

void Controller::DecreaseMoveCount() {
  BoardManager& board = *BoardManager::Instance();
  board.End.DecreaseMoveCountByOne(true, DiffReason::level_end, DiffReasonAction::made_link);
  // At zero moves the level is out of moves only while missions are open, so a last move that
  // completes them leaves Connect free to switch to success.
  if (PlayedLevel().RemainingMoveCount() > 0 || PlayedLevel().IsAllMissionsCompleted()) return;
  board.SwitchToOutOfMove();
  Signals::Get<SetOutOfMovePanelDelay>().Dispatch(0.5f);
}

void Controller::OnConnectItemGameModeSkipClicked() {
  TallymetricEventHelper::CreateKnotwellData(LevelJoinType::NewGame, PlayedLevel());
  TallymetricEventHelper::SendKnotwellData(PlayedLevel(), ResultStatus::Skip);
  if (PlayedLevel().IsAllMissionsCompleted()) return;
  ResetItems();
  // A skipped level is recorded as played, like a won one.
  ConnectItemsGameModeSaveData::AddCurrentLevelToPlayedConnectItemsGameModeLevels();
  Signals::Get<UI::Popups::QuitConfirmSignal>().Dispatch();
}

Piece* Controller::ConnectionPiece() { return _connectionBoardCell ? _connectionBoardCell->Piece() : nullptr; }

// First looks for a cell whose object is within half a cell width, then falls back to the grid
// location. The fallback serves the corners: in a square cell of width 1 they are 0.71 from the
// centre, beyond the radius of 0.5. Callers must expect null.
BoardCell* Controller::FindBoardCellItemAtMousePosition(Vec2 position) {
  constexpr float radius = Game::Common::Constants::BoardCellSize.x / 2;
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (cell->Cell && Distance(Flat(cell->Cell->GetTransform().Position()), position) <= radius) return cell.Get();
  return BoardUtils::TryGetBoardCellFromLocation(BoardUtils::WorldPositionToBoardCellLocation(position));
}

// Tests the items and trail points of each connection by distance, then whether the step from the
// current trail's last point crosses a stored segment. The second pass is needed because a fast
// pointer can jump over a trail between two frames. Only finished connections are tested, so a
// trail may cross itself.
std::optional<Controller::Connection> Controller::CheckIfMousePositionCloseToAnotherTrail(Vec2 mouseWorldPosition) {
  const auto pointCountOf = [](const Connection& connection) {
    return connection.trailRenderer ? connection.trailRenderer->PointCount() : 0;
  };
  for (const Connection& connection : ConnectItemsInformationContainers) {
    if (IsWithinReach(*connection.firstBoardCell, mouseWorldPosition) ||
        IsWithinReach(*connection.secondBoardCell, mouseWorldPosition))
      return connection;
    for (int i = 0; i < pointCountOf(connection); ++i)
      if (Distance(Flat(connection.trailRenderer->Point(i)), mouseWorldPosition) <=
          Game::Common::Constants::ConnectModeConnectDistance)
        return connection;
  }
  if (!_currentTrailRenderer) return std::nullopt;
  const Vec2 last = LastPointOf(*_currentTrailRenderer);
  for (const Connection& connection : ConnectItemsInformationContainers)
    for (int i = 1; i < pointCountOf(connection); ++i)
      if (LineSegmentIntersection(last, mouseWorldPosition, Flat(connection.trailRenderer->Point(i - 1)),
                                  Flat(connection.trailRenderer->Point(i))))
        return connection;
  return std::nullopt;
}

std::optional<Controller::Connection> Controller::IsCellInConnectedCells(const BoardCell& boardCell) {
  for (const Connection& connection : ConnectItemsInformationContainers)
    if (connection.firstBoardCell == &boardCell || connection.secondBoardCell == &boardCell) return connection;
  return std::nullopt;
}

// Solves p1 + t * first = p3 + u * second. The two cross products are t and u multiplied by the
// determinant, so both must lie between 0 and the determinant, whichever sign it has. (0, 0)-(2,
// 2) and (0, 2)-(2, 0) give -8 with -4 and -4, so they cross halfway. A shared end point counts as
// crossing; parallel lines never do, even if they overlap.
bool Controller::LineSegmentIntersection(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4) {
  const auto cross = [](Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; };
  const Vec2 first = p2 - p1, second = p4 - p3, between = p3 - p1;
  const float determinant = cross(first, second);
  const auto isOnSegment = [determinant](float scaled) {
    return scaled >= std::min(determinant, 0.0f) && scaled <= std::max(determinant, 0.0f);
  };
  return determinant != 0 && isOnSegment(cross(between, second)) && isOnSegment(cross(between, first));
}

void Controller::UpdateTrailRenderer(Vec2 pos) {
  if (!_currentTrailRenderer) {
    const PoolManager::Particle pooled = PoolManager::GetConnectTrailRenderer();
    if (!pooled) return;
    _currentTrailRenderer = pooled->Get<TrailRenderer>();
    _currentTrailRenderer->Clear();
    if (const Piece* piece = ConnectionPiece())
      _currentTrailRenderer->color = _currentTrailRenderer->endColor =
          TrailColorOf(piece->GetPieceType(), _currentTrailRenderer->color);
  }
  TrailRenderer& trail = *_currentTrailRenderer;
  const float smallestStep = ConstantsManager::ConnectItemsGameModeConstants().minPosDiffRequirementToAddTrail;
  // The distance is measured from the last stored point, so small movements add up: with a
  // smallest step of 0.1, moves of 0.04 store a point at 0.12.
  if (trail.PointCount() == 0 || Distance(LastPointOf(trail), pos) >= smallestStep) AddTrailPoint(trail, pos);
}

void Controller::DisplayCrossMark(Vec2 crossMarkPosition) {
  Signals::Get<ConnectItemGameModeCrossMarkRequested>().Dispatch(Vec3(crossMarkPosition.x, crossMarkPosition.y, -1),
                                                                 CrossMarkDuration);
}

void Controller::PlayHaptic() { HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick); }

}  // namespace Game::ConnectItemsGameMode
