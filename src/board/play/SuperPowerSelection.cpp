/*
 * Takes a super power from its selection to its use. Selecting stores the type on the board and
 * enters the SuperPowerSelected state; finishing a link in that state yields a location, which is
 * checked, fired at and paid for. Dragging a held target off the board cancels the link and
 * deselects instead. The board's state and its SelectedSuperPower tie these steps together, so a
 * selection has to come before a use.
 */
#include "board/play/SuperPowerSelection.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/super_powers/SuperPowerColumnBreakerAnimationController.h"
#include "board/specials/super_powers/SuperPowerRowBreakerAnimationController.h"
#include "board/specials/super_powers/SuperPowerTileBreakerAnimationController.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

bool IsPointerOnBoard(Vec2 screenPosition) {
  return BoardUtils::IsMousePositionOnBoardWithOffset(UIFrameHelper::GetUIToWorldPosition(screenPosition), true);
}

// An empty list of cells gives false, so a row or column without affected cells is not a valid
// target.
bool CanDamageAny(const BoardCells& cells, DamageType damageType) {
  return std::any_of(cells.begin(), cells.end(),
                     [damageType](const Ref<BoardCell>& cell) { return cell->CanTakeDamage(damageType, -1, false); });
}

// The row breaker looks at location.y and the column breaker at location.x; the tile breaker needs
// a location that has a cell.
bool IsValidSuperPowerTarget(SuperPowerType type, Vec2Int location) {
  switch (type) {
    case SuperPowerType::TileBreaker:
      return BoardUtils::TryGetBoardCellFromLocation(location)->CanTakeDamage(DamageType::SuperPowerTileBreaker, -1,
                                                                              false);
    case SuperPowerType::RowBreaker: return SuperPowerSelection::CanDamageSelectedRow(location);
    case SuperPowerType::ColumnBreaker: return SuperPowerSelection::CanDamageSelectedColumn(location.x);
  }
  // A type without a case above is never a valid target, so nothing is fired or spent for it.
  return false;
}

void FireSuperPower(SuperPowerType type, Vec2Int location) {
  if (type == SuperPowerType::RowBreaker)
    return PoolManager::Get<SuperPowerRowBreakerAnimationController>().Fire(location.y);
  if (type == SuperPowerType::ColumnBreaker)
    return PoolManager::Get<SuperPowerColumnBreakerAnimationController>().Fire(location.x);
  auto& hammer = PoolManager::Get<SuperPowerTileBreakerAnimationController>();
  // The hammer goes back to its pool through the callback given to Fire, so it must not be
  // returned here as well.
  hammer.Fire(location.x, location.y, {&hammer, [&hammer] { PoolManager::ReturnToPool(hammer); }});
}

}  // namespace

bool SuperPowerSelection::SuperPowerSelected(SuperPowerType superPowerType) {
  // A selection is also accepted during an in-game purchase, even if the board cannot switch its
  // state then.
  if (!_board.CanSwitchBoardState() && _board.BoardState != BoardState::InGamePurchase) return false;
  // With TileBreaker forced, choosing RowBreaker returns false and the force stays; choosing
  // TileBreaker passes and lifts the force below.
  if (IsSelectionForced() && _forcedSelectionSuperPowerType != superPowerType) return false;
  // Recorded after both refusals, so the report does not contain selections that the board turned
  // down.
  ErrorReport::AddSuperPowerFrame(_board.Replay.LevelTime(), ErrorReport::SuperPowerMethod::Selected, superPowerType);
  _forcedSelectionSuperPowerType.reset();
  _board.SelectedSuperPower = superPowerType;
  // The leading :: names the signal type, because the plain name means this method here. The type
  // is stored first, so listeners can already read it from the board.
  Signals::Get<::SuperPowerSelected>().Dispatch(superPowerType);
  _board.ChangeBoardState(BoardState::SuperPowerSelected);
  return true;
}

void SuperPowerSelection::SuperPowerDeSelected() {
  // Makes a repeated call harmless: neither the state nor the report changes a second time.
  if (_board.BoardState != BoardState::SuperPowerSelected) return;
  _board.ChangeBoardState(BoardState::UserControl);
  ErrorReport::AddSuperPowerFrame(_board.Replay.LevelTime(), ErrorReport::SuperPowerMethod::Deselected);
}

bool SuperPowerSelection::CanExitSuperPowerSelection() { return !TutorialManager::IsRunning(); }

bool SuperPowerSelection::CanCloseSuperPowerPanel() const {
  return _board.BoardState == BoardState::SuperPowerSelected && CanExitSuperPowerSelection() &&
         !_board.Link.HoldsAnything() &&
         !IsPointerOnBoard(Brivanta::Utility::GenericUtilities::InputHandler::GetMousePosition());
}

// Despite the name, a pointer that is still on the board changes nothing; the selection is left
// once the pointer is off it while a target is held.
void SuperPowerSelection::CheckAndDisableSuperPowerUsageOnMouseDown(Vec2 mousePosition) {
  if (_board.BoardState == BoardState::SuperPowerSelected && CanExitSuperPowerSelection())
    ResetSuperPowerSelection(IsPointerOnBoard(mousePosition), false);
}

void SuperPowerSelection::ResetSuperPowerSelection(bool isMouseOnBoard, bool isCalledFromUnfocus) {
  // Without a held piece or cell there is no drag to abandon, so a pointer that is merely outside
  // the board does not end the selection.
  if (isMouseOnBoard || !_board.Link.HoldsAnything()) return;
  _board.CancelLink(false);
  Signals::Get<RequestSuperPowerPanelClose>().Dispatch();
  // Losing focus is not a tap by the player, so it gives no click sound or haptic.
  if (!isCalledFromUnfocus) {
    AudioManager::Play(Game::Audio::AudioEnum::ButtonUnClick);
    HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonUnClick);
  }
  SuperPowerDeSelected();
}

void SuperPowerSelection::FinishLinkForSuperPower(const std::vector<Ref<Piece>>& linkStack,
                                                  const Ref<BoardCell>& selectedCell, bool isInTutorialBeforeLink) {
  // A link of exactly one piece supplies the target. An empty link or one of three pieces falls
  // back to the selected cell, and without such a cell the call does nothing.
  Piece* piece = linkStack.size() == 1 ? linkStack.front().Get() : nullptr;
  if (!piece && !selectedCell) return;
  Signals::Get<LinkFinished>().Dispatch();
  if (piece) {
    piece->ChangeSelectedState(false, true, true);
    piece->UpdatePieceState(PieceState::Stationary);
  }
  UseSuperPowerWithSelectedSuperPower(piece ? piece->Location : selectedCell->Location(), isInTutorialBeforeLink);
}

void SuperPowerSelection::UseSuperPowerWithSelectedSuperPower(Vec2Int location, bool isInTutorialBeforeLink) {
  // Copied before the state changes below, so the rest of the method does not depend on what they
  // do to the board's selection.
  const SuperPowerType type = _board.SelectedSuperPower;
  Signals::Get<ToggleHighlighterSignal>().Dispatch(false, nullptr);
  const bool isValid = IsValidSuperPowerTarget(type, location);
  // A postponed shift waits until the power has reserved its cells, or their pieces would be falling already.
  const bool needsShift = isValid && std::exchange(_board.Gravity.IsShiftPostponed, false);
  // Also reached for an invalid target, which ends the selection without firing or spending
  // anything. A postponed shift then stays postponed, because the exchange above is skipped when
  // the target is invalid.
  _board.ChangeBoardState(BoardState::UserControl);
  if (!isValid) return;

  _board.IsSuperPowerUsed = true;
  _board.ChangeBoardState(BoardState::Shifting);
  FireSuperPower(type, location);
  // Has to follow the firing: the postponed flag is already cleared, and this call makes up for
  // it.
  if (needsShift) _board.Shift();
  const DiffInfo diff{DiffReason::gameplay, DiffReasonAction::use_super_power,
                      LevelManager::Instance()->CurrentLevel()->id, GlobalSaveData::_level};
  // The amount passed is 0 in the tutorial case and 1 otherwise; the use is reported to analytics
  // either way.
  SuperPowerSaveData::DecreaseSuperPowerCount(type, isInTutorialBeforeLink ? 0 : 1, diff, true);
  TallymetricEventHelper::UseSuperPower(type);
}

bool SuperPowerSelection::CanDamageSelectedRow(Vec2Int location) {
  return CanDamageAny(SuperPowerRowBreakerAnimationController::GetAffectedBoardCells(location.y),
                      DamageType::SuperPowerRowBreaker);
}

bool SuperPowerSelection::CanDamageSelectedColumn(int columnIndex) {
  return CanDamageAny(SuperPowerColumnBreakerAnimationController::GetAffectedBoardCells(columnIndex),
                      DamageType::SuperPowerColumnBreaker);
}
