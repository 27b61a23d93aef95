/*
 * Leads the player through firing a special piece to meet the propeller, and through selecting and
 * using a super power. Both tutorials keep their place in _tutorialStep, advance it when a signal
 * arrives and then call ChangeTutorialStep; GetWindowProperties passes the step on to the popup.
 * CanShowTutorial must have accepted the meta first, because the later reference casts throw
 * std::bad_cast for another type. OnStopped sets the step back to 1, so the same object can run
 * again.
 */
#include "guidance/tutorials/kinds/PowerTutorials.h"

#include "board/grid/BoardGeometry.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/SuperPowerSaveData.h"

namespace {

Vec2Int PropellerTutorialCell(const TutorialBase::Meta* meta) {
  const auto& propeller = dynamic_cast<const PropellerTM&>(*meta);
  // A dynamic position is read from the manager at each call, so it follows LastLinkLocation
  // instead of being fixed when the tutorial starts.
  return propeller.useDynamicCellPosition ? TutorialManager::Instance()->LastLinkLocation : propeller.cellPosition;
}

int UnlockCountOf(SuperPowerType type) {
  switch (type) {
    case SuperPowerType::TileBreaker: return RemoteConfigs::TileBreakerUnlockCount;
    case SuperPowerType::RowBreaker: return RemoteConfigs::RowBreakerUnlockCount;
    case SuperPowerType::ColumnBreaker: return RemoteConfigs::ColumnBreakerUnlockCount;
  }
  // Reached for a type that has no case above.
  return 4;
}

}  // namespace

bool PropellerTutorial::CanShowTutorial(const Meta* meta) { return dynamic_cast<const PropellerTM*>(meta); }

bool PropellerTutorial::IsPlayable(const Meta* meta) const {
  return TutorialBoardUtils::CanBeFired(TutorialBoardUtils::PieceAt(PropellerTutorialCell(meta)));
}

void PropellerTutorial::StartTutorial(const Meta* meta) {
  Listen<ForcedTutorialFinishedSignal>([this] {
    // Counts the signal in step 1 only. A later one would otherwise throw the tutorial back from
    // step 3 to step 2.
    if (_tutorialStep != 1) return;
    TutorialBoardUtils::HideHighlighter();
    // Set before ChangeTutorialStep, so that whatever reads the step during that call already sees
    // 2.
    _tutorialStep = 2;
    ChangeTutorialStep();
  });
  Listen<BoardStateChanged>([this](BoardState, BoardState newState) { OnBoardStateChanged(newState); });
  Listen<PropellerTutorialContinueClickedSignal>([this] {
    // Completion is saved only here, on the continue click. A tutorial that OnBoardStateChanged
    // ends early is not recorded as completed.
    TutorialSaveData::SetPropellerTutorialCompleted();
    FinishTutorial();
  });
  TutorialManager::Instance()->InitTutorialTargets(meta, {PropellerTutorialCell(meta)}, GetTutorialType());
}

void PropellerTutorial::OnBoardStateChanged(BoardState newState) {
  // The generation state leads to step 3 from whatever step is current. In step 2, Shifting is
  // waited out and any other state ends the tutorial. In steps 1 and 3 the other states change
  // nothing, so the information panel stays until the player continues.
  if (newState == BoardState::PropellerGeneration) {
    _tutorialStep = 3;
    ChangeTutorialStep();
  } else if (_tutorialStep == 2 && newState != BoardState::Shifting) {
    FinishTutorial();  // the move ended the level, or the board went on without the generation state
  }
}

void PropellerTutorial::OnStopped() {
  _tutorialStep = 1;
  TutorialBoardUtils::HideHighlighter();
  // The popup hides this container in step 3. Showing it here covers every way the tutorial can
  // stop.
  Signals::Get<RequestPropellerContainerSetActive>().Dispatch(true);
}

std::shared_ptr<WindowProperties> PropellerTutorial::GetWindowProperties(const Meta* meta) const {
  const auto properties = std::make_shared<PropellerTutorialProps>();
  properties->tutorialStep = _tutorialStep;
  properties->firstStepCellLocation = PropellerTutorialCell(meta);
  // The shared popup base places its text box beside Locations when the position is automatic, so
  // the cell has to be given there as well.
  properties->Locations = {properties->firstStepCellLocation};
  properties->propellerTargetCellPosition = dynamic_cast<const PropellerTM&>(*meta).propellerTargetCellPosition;
  properties->Description = "Tap on Special Pieces to collect powers for PROPELLER!";
  properties->TranslationKey = "ForcedMechanicTutorial/Propeller";
  return properties;
}

bool SuperPowerTutorial::CanShowTutorial(const Meta* meta) {
  const auto* power = dynamic_cast<const SuperPowerTM*>(meta);
  // The null test comes first, so a meta of another type is refused without being read.
  return power && !TutorialSaveData::IsSuperPowerTutorialCompleted(power->superPowerType);
}

// The hand points at the first cell. A locked button could not be pressed.
bool SuperPowerTutorial::IsPlayable(const Meta* meta) const {
  const auto& power = dynamic_cast<const SuperPowerTM&>(*meta);
  // The empty test has to precede front() below, and it also protects the popup, which reads the
  // first cell without asking.
  if (power.cellPositions.empty() || !SuperPowerSaveData::IsSuperPowerTypeUnlocked(power.superPowerType)) return false;
  const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(power.cellPositions.front());
  // An active cell is enough for the row and column breakers. The tile breaker must also be able
  // to damage the cell, or the requested tap would have no effect on it.
  return cell && cell->IsActive() &&
         (power.superPowerType != SuperPowerType::TileBreaker ||
          cell->CanTakeDamage(DamageType::SuperPowerTileBreaker, -1, false));
}

void SuperPowerTutorial::StartTutorial(const Meta* meta) {
  const auto& power = dynamic_cast<const SuperPowerTM&>(*meta);
  // Kept in a field because TopUpStock, OnStopped and OnLevelFinished get no meta. It has to be
  // set before TopUpStock runs.
  _superPowerType = power.superPowerType;
  TopUpStock();
  Listen<SuperPowerSelected>([this] {
    _tutorialStep = 2;
    ChangeTutorialStep();
    Signals::Get<HideDarkenBgSignal>().Dispatch();
  });
  // A cancelled touch also reports LinkFinished, but only after the board has stopped following the finger.
  Listen<LinkFinished>([this] {
    // The step test ignores links that finish before a super power has been selected.
    if (_tutorialStep == 2 && BoardManager::Instance()->IsTakingBoardInput) FinishTutorial();
  });
  // Removing first keeps a single registration when the tutorial starts again, because
  // OnLevelFinished drops the listener only after a win.
  Signals::Get<LevelFinished>().RemoveListener(this, &SuperPowerTutorial::OnLevelFinished);
  Signals::Get<LevelFinished>().AddListener(this, &SuperPowerTutorial::OnLevelFinished);
  BoardManager::Instance()->SuperPowers.ForceOnlySuperPowerSelection(_superPowerType);
  TutorialManager::Instance()->InitTutorialTargets(meta, power.cellPositions, GetTutorialType());
}

void SuperPowerTutorial::TopUpStock() const {
  // With an unlock count of 3 and 1 in stock, 2 are added. With 5 in stock the difference is -2
  // and nothing is taken away.
  const int missing = UnlockCountOf(_superPowerType) - SuperPowerSaveData::GetSuperPowerCount(_superPowerType);
  if (missing > 0)
    SuperPowerSaveData::IncreaseSuperPowerCount(_superPowerType, missing,
                                                DiffInfo{DiffReason::sign_up, DiffReasonAction::initialize}, true);
}

void SuperPowerTutorial::OnStopped() {
  _tutorialStep = 1;
  // Ends the restriction to one super power that StartTutorial put on the same object.
  BoardManager::Instance()->SuperPowers.Reset();
  // The button drops its tutorial look when it is told its count.
  Signals::Get<SuperPowerCountUpdatedSignal>().Dispatch(_superPowerType,
                                                        SuperPowerSaveData::GetSuperPowerCount(_superPowerType));
}

void SuperPowerTutorial::OnLevelFinished(bool isWon) {
  // A loss leaves the listener in place, so a later win can still record the completion.
  if (!isWon) return;
  Signals::Get<LevelFinished>().RemoveListener(this, &SuperPowerTutorial::OnLevelFinished);
  TutorialSaveData::SetSuperPowerTutorialCompleted(_superPowerType);
}

std::shared_ptr<WindowProperties> SuperPowerTutorial::GetWindowProperties(const Meta* meta) const {
  const auto& power = dynamic_cast<const SuperPowerTM&>(*meta);
  const SuperPowerTutorialInfo* info = FindTutorialInfo(TutorialManager::Instance()->SuperPowerTutorialInfos->infos,
                                                        &SuperPowerTutorialInfo::type, power.superPowerType);
  // A super power without an info entry gets no properties.
  if (!info) return nullptr;
  const auto properties = std::make_shared<SuperPowerSelectProps>();
  properties->superPowerType = power.superPowerType;
  // Both steps' texts and positions travel in one object, and this number tells the popup which
  // half to use. The cells and the second bubble position come from the level's meta, the rest
  // from the info shared by all levels.
  properties->tutorialStep = _tutorialStep;
  properties->descriptionFirst = info->descriptionFirst;
  properties->descriptionFirstHandPosition = info->descriptionFirstHandPosition;
  properties->descriptionFirstBubblePosition = info->descriptionFirstBubblePosition;
  properties->descriptionSecondCellPositions = power.cellPositions;
  properties->descriptionSecond = info->descriptionSecond;
  properties->descriptionSecondBubblePosition = power.descriptionBubblePosition;
  properties->translationKeyFirst = info->translationKeyFirst;
  properties->translationKeySecond = info->translationKeySecond;
  return properties;
}
