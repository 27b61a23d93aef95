/*
 * Turns pieces of one basic colour into special pieces and fires them, as the combo of a colour
 * blaster with another special piece. After the merge it frees the merged cells and counts the
 * targets. With none, only the blaster is converted and a delayed call ends the combo. Otherwise
 * the targeting loop converts the targets through callbacks, the blaster follows, and firing goes
 * at a steady pace or, for bombs under a double blaster, in two groups. The callbacks share one
 * state object for each activation, and the paths meet in Release, which acts only once.
 */
#include "board/specials/combos/ComboColorBlasterController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardLooks.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/specials/ColorBlasterTargetAnimParams.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/SpecialPieceController.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/MicroDelayedCall.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;

// Nothing of an activation is kept in the controller, so that combos can overlap.
struct ComboColorBlasterController::Run : Combo {
  PieceType BlasterType = {}, Color = {};
  int ColorBlasterId = 0;
  float Pace = 0;     // seconds between the hits on the converted pieces
  int FireCount = 0;  // conversions so far
  BoardCells Targets;
  Engine::Tween ExplodeTween;
  // Seconds since the last batch of shots in steady firing.
  float PassedTime = 0;
  // Set by the first Release. Later ones return at once, and the loop of steady shots stops.
  bool IsFinished = false;
};

namespace {

constexpr float BlasterVisualDuration = 1;
constexpr float FireDelayWithoutTargets = 1;
// Applied once for each target after the first: 11 targets shorten the pace to 0.974^10, about
// 0.77 of it, and from 28 targets on the floor of 0.5 takes over.
constexpr float PropellerPaceFactorPerTarget = 0.974f;
// Below this the pace is treated as zero and the targets are fired together, because dividing by
// it would give a huge or undefined number of shots.
constexpr float ShortestPace = 0.0001f;

void ConvertPiece(Piece& piece, PieceType createdType, PieceState state) {
  piece.PieceTypeIsChangedByColorBlaster(createdType);
  // A propeller has its own kind of change and leaves here, so the given state is not applied to
  // it.
  if (createdType == PieceType::Propeller) return piece.ChangeToEngagedRocket();
  piece.ChangeToSpecialPieceTypeWithAnimation(createdType, {.IsFromAnotherSpecial = true});
  piece.UpdatePieceState(state);
}

// The firing piece votes for vertical unless it is a horizontal rocket, and vertical wins a tie.
PieceType VoteRocketDirection(const BoardCell& explodingBoardCell, const BoardCells& otherPiecesBoardCells) {
  const auto typeOf = [](const BoardCell& cell) {
    return cell.Piece() ? cell.Piece()->GetPieceType() : PieceType::None;
  };
  // A vertical firing piece with two horizontal rockets gives -1 + 2 = 1, so horizontal; with one
  // it gives 0, so vertical. Merged pieces of other kinds do not vote.
  int horizontalLead = typeOf(explodingBoardCell) == PieceType::RocketHorizontal ? 1 : -1;
  for (const auto& cell : otherPiecesBoardCells) {
    if (typeOf(*cell) == PieceType::RocketHorizontal) ++horizontalLead;
    if (typeOf(*cell) == PieceType::RocketVertical) --horizontalLead;
  }
  return horizontalLead > 0 ? PieceType::RocketHorizontal : PieceType::RocketVertical;
}

void SortFromTopLeft(BoardCells& cells) {
  if (Timings().isComboCbTopLeftOrdered) return;
  std::sort(cells.begin(), cells.end(), [](const Ref<BoardCell>& a, const Ref<BoardCell>& b) {
    // The negated y puts higher rows first, and x decides within a row: (5,8) comes before (1,7),
    // and that before (3,7).
    return std::pair(-a->Location().y, a->Location().x) < std::pair(-b->Location().y, b->Location().x);
  });
}

// A shield may take the hit in place of the piece. The mark is cleared all the same, so that the combo can end.
void FireConvertedPiece(BoardCell& cell, int turnId, int damageId, const Action<>& onHit) {
  if (cell.Piece() && cell.Piece()->PieceState == PieceState::Merging)
    cell.Piece()->UpdatePieceState(PieceState::Exploding);
  const auto onComplete = [&cell, onHit] {
    // The mark must go before onHit runs, since steady firing looks there for remaining marks to
    // decide whether the combo is over.
    cell.SetIsBoardCellInComboFireAction(false);
    onHit();
  };
  cell.Hit(DamageType::SpecialPieceColorBlaster, turnId, damageId, {&cell, onComplete});
}

void FireGroup(const BoardCells& cells, int turnId, int damageId, const Action<>& onAllHit) {
  // Shared by the hit callbacks, which may outlive this call. The list must hold at least one
  // cell, as onAllHit runs only from a completed hit.
  const auto pending = std::make_shared<std::size_t>(cells.size());
  const auto onHit = [pending, onAllHit] {
    if (--*pending == 0) onAllHit();
  };
  for (const auto& cell : cells) FireConvertedPiece(*cell, turnId, damageId, {cell.Get(), onHit});
}

}  // namespace

void ComboColorBlasterController::PreExplosionTweenForComboColorBlaster(const Combo& combo,
                                                                        bool hideExplodingBoardCell) {
  for (const auto& cell : combo.OtherPiecesBoardCells) {
    cell->FreeBoardCellForTurn(combo.TurnId);
    HideItem(*cell);
  }
  if (hideExplodingBoardCell) HideMergedFiringPiece(combo);
  for (const auto& cell : combo.OtherPiecesBoardCells) cell->FreeBoardCellForTurn(combo.TurnId);
  // Gravity runs once for the whole group, after each merged cell has been freed twice and its
  // item hidden.
  Board().Shift();
}

void ComboColorBlasterController::OnActivate(const ComboPtr& combo) {
  const auto run = std::make_shared<Run>();
  static_cast<Combo&>(*run) = *combo;
  run->BlasterType = blasterColorPieceType;
  run->Color = GetCorrespondingBasicPieceType(run->DamageId);
  run->ColorBlasterId = ++Level::ColorBlasterID;
  run->Pace = Timings().comboCbFireDelayPerPiece;
  if (RemoteConfigs::SingleHitBlasterBombCombo && FinalPieceType() == PieceType::Bomb) run->Pace /= 2;
  Merge(*run, {DamageType::SpecialPieceColorBlaster}, {run->Owner(), [this, run] { StartTargeting(run); }});
}

void ComboColorBlasterController::StartTargeting(const RunPtr& run) const {
  const int turnId = run->TurnId;
  const bool isPropellerKind = FinalPieceType() == PieceType::Propeller;
  // The vote needs the merged rockets, which the pre-explosion removes.
  const PieceType typeWithoutTargets = BoardUtils::IsAnyRocketPieceType(FinalPieceType())
                                           ? VoteRocketDirection(*run->ExplodingBoardCell, run->OtherPiecesBoardCells)
                                           : FinalPieceType();
  // The id is added before the merged cells are freed and removed after either branch has set up
  // its next step, so the turn stays registered while the board shifts.
  Board().AddTurnId(turnId);
  PreExplosionTweenForComboColorBlaster(*run, true);
  run->ExplodingBoardCell->SetIsComboCbExplodingBoardCell(true);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard(isPropellerKind ? ScreenShaker::ScreenShakeHigh : ScreenShaker::ScreenShakeMedium);

  const int count = ColorBlasterUtils::GetAffectedBoardCellCount(run->Color, run->DamageId, true);
  if (count == 0) {
    EndWithoutTargets(run, typeWithoutTargets);
  } else {
    if (isPropellerKind && (RemoteConfigs::WeakPropellerIsActive || RemoteConfigs::TripleWeakPropellerIsActive ||
                            RemoteConfigs::PropellerBlasterComboType != 0))
      run->Pace *= std::max(std::pow(PropellerPaceFactorPerTarget, static_cast<float>(count - 1)), 0.5f);
    TargetPiecesAndPlayAnimation(run);
  }
  Board().RemoveTurnId(turnId);
}

// The blaster alone is converted, as its own first hit. Targets stays empty, so Release later
// hands on just the centre and the merged cells.
void ComboColorBlasterController::EndWithoutTargets(const RunPtr& run, PieceType createdType) {
  ColorBlasterUtils::ShowExplosionWithoutTargets(run->Position(), BlasterVisualDuration);
  ConvertBlaster(*run, createdType, true);
  const auto fire = [run] {
    Signals::Get<ColorBlasterActionFinished>().Dispatch(run->ColorBlasterId);
    Release(*run);
  };
  MicroDelayedCall::DelayedCall(FireDelayWithoutTargets, {run->Owner(), fire}, true, LevelManager::LevelUniqueId);
}

void ComboColorBlasterController::TargetPiecesAndPlayAnimation(const RunPtr& run) const {
  const auto loop = std::make_shared<ColorBlasterTargetAnimParams>();
  // The callbacks below capture this reference and not the shared pointer. An object owning
  // callbacks that own it in turn would never be freed.
  ColorBlasterTargetAnimParams& params = *loop;  // owns the callbacks that refer to it
  params.colorBlasterPos = run->Position();
  params.colorBlasterPieceType = run->BlasterType;
  params.basicPieceType = run->Color;
  params.switchDoubleColorBlasterConvertedPiecesToMergingState = FinalPieceType() == PieceType::Bomb;
  params.colorBlasterID = run->ColorBlasterId;
  params.turnId = run->TurnId;
  params.damageId = run->DamageId;
  params.isSpecialPieceComboColorBlaster = true;
  params.comboCbFireDelayPerPiece = run->Pace;
  ColorBlasterUtils::PrepareRun(params, BoardUtils::GetColorBlasterSpinePlayAnimationType(run->BlasterType));

  const auto convertTarget = [this, run](const Ref<BoardCell>& cell, PieceType, bool switchToMerging) {
    ConvertTarget(*run, *cell, switchToMerging);
  };
  const auto convertBlaster = [this, run, &params] {
    params.colorBlasterSpineController->PlayFinalExplosion(true, false);
    // The blaster takes its turn in the same alternation as the targets, so its kind depends on
    // how many were converted before it.
    ConvertBlaster(*run, UpdateFinalPieceType(*run), false);
  };
  params.callBackWhenParticleReached = {run->Owner(), convertTarget};
  params.callBackBeforeOnComplete = {run->Owner(), convertBlaster};
  params.onComplete = {run->Owner(), [run, &params] { StartFiring(run, params); }};
  ColorBlasterUtils::TargetPiecesAndPlayAnimation(loop);
}

PieceType ComboColorBlasterController::UpdateFinalPieceType(Run& run) const {
  // The first conversion passes true, the second false, and so on. After four converted targets
  // the blaster is the fifth and passes true again.
  return AdjustFinalPieceType(run.FireCount++ % 2 == 0);
}

void ComboColorBlasterController::ConvertTarget(Run& run, BoardCell& boardCell, bool switchToMerging) const {
  Piece* piece = boardCell.Piece();
  // A piece that is gone or has no health left is skipped before the count moves, so the
  // alternation has no gap.
  if (!piece || piece->CurrentHealth <= 0) return;
  // The puff waits for the scale-down and then looks at the cell's content again, which may have
  // gone in the meantime.
  CallLater(Timings().pieceConversionScaleDownDurationForCb, &boardCell, [&boardCell] {
    const auto puff = ParticleManager::GetColorBlasterComboConverterParticle();
    if (puff && boardCell.Cell) puff->Play(nullptr, boardCell.Cell->GetTransform().Position());
  });
  boardCell.ResetAngleToExplodingBoardCell();
  ConvertPiece(*piece, UpdateFinalPieceType(run), switchToMerging ? PieceState::Merging : PieceState::Exploding);
}

void ComboColorBlasterController::ConvertBlaster(const Run& run, PieceType createdType, bool isFirstHit) {
  Piece* piece = run.ExplodingBoardCell->Piece();
  if (!piece) return;
  // The blaster counts as one more hit. It is the first one only when there were no targets.
  Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(run.ColorBlasterId, 1, isFirstHit, run.Position());
  piece->HideVisual();
  // A propeller stays Merging, and so safe from other effects, until its conversion is complete.
  ConvertPiece(*piece, createdType, PieceState::Exploding);
}

void ComboColorBlasterController::StartFiring(const RunPtr& run, const ColorBlasterTargetAnimParams& params) {
  run->Targets = params.boardCellsToExplode;
  for (const auto& cell : run->Targets) {
    // A piece may still be in its change animation, which has to be ended before the piece is
    // fired.
    if (Piece* piece = cell->Piece()) piece->FinishPieceTypeChangeTween(PieceChangeAnimInterruptType::Explode);
    cell->SetIsTargetedFromColorBlaster(false);
  }
  if (params.isDoubleColorBlasterTriggered && params.switchDoubleColorBlasterConvertedPiecesToMergingState) {
    // The split comes before the sorting, which would mix the two colours.
    const auto split =
        std::find(run->Targets.begin(), run->Targets.end(), params.firstConvertedBoardCellForDoubleColorBlaster);
    // With targets a, b, c, d and c as the first one of the second blaster, c and d move to the
    // second group while a and b stay.
    BoardCells secondGroup(split, run->Targets.end());
    run->Targets.erase(split, run->Targets.end());
    SortFromTopLeft(run->Targets);
    SortFromTopLeft(secondGroup);
    FireInTwoGroups(run, secondGroup, params.damageIdForDoubleColorBlaster);
  } else {
    SortFromTopLeft(run->Targets);
    FireAtSteadyPace(run);
  }
  StopSound(params.startSoundId);
  StopSound(params.humSoundId);
  Signals::Get<ColorBlasterActionFinished>().Dispatch(run->ColorBlasterId);
  ColorBlasterUtils::ReturnVisual(*params.colorBlasterSpineController, BlasterVisualDuration);
}

// Chains two salvos with a damage id each. The second is scheduled once every hit of the first has
// reported, and its own last hit releases the combo.
void ComboColorBlasterController::FireInTwoGroups(const RunPtr& run, const BoardCells& secondGroup,
                                                  int secondDamageId) {
  const auto fireSecond = [run, secondDamageId] {
    FireGroup(run->Targets, run->TurnId, secondDamageId, {run->Owner(), [run] { Release(*run); }});
  };
  const auto onFirstFired = [run, secondGroup, fireSecond] {
    // Frees the first group and puts the second in its place. Release therefore gets only the
    // second group, and the first is not handed over again.
    for (const auto& cell : std::exchange(run->Targets, secondGroup)) cell->FreeBoardCellForTurn(run->TurnId);
    Board().Shift();
    CallLater(Timings().delayBetweenGroupExplosions, run->Owner(), fireSecond);
  };
  CallLater(run->Pace + Timings().delayBeforeInitialGroupExplosion, run->Owner(), [run, onFirstFired] {
    FireGroup(run->Targets, run->TurnId, run->DamageId, {run->Owner(), onFirstFired});
  });
}

// Uses a tween as a clock: its updates fire as many shots as the passed time allows, and Release
// stops it early when no marked target is left.
void ComboColorBlasterController::FireAtSteadyPace(const RunPtr& run) {
  const int count = static_cast<int>(run->Targets.size());
  const auto fire = [run](int times) {
    for (int i = 0; i < times && !run->IsFinished; ++i) FireNext(run);
  };
  const auto onUpdate = [run, fire, count] {
    run->PassedTime += Time::Delta();
    if (run->PassedTime < run->Pace) return;
    // With a pace of 0.1 and 0.25 seconds passed, two shots are fired and the remaining 0.05 is
    // dropped. The tween's end makes up for such losses.
    const float passed = std::exchange(run->PassedTime, 0.0f);
    fire(run->Pace < ShortestPace ? count : static_cast<int>(passed / run->Pace));
  };
  // Every step may be up to a frame late, so the end of the tween fires whatever is left.
  const auto onComplete = [fire, count] { fire(count + 1); };
  // Lasts one step more than there are targets. With 3 targets the end makes up to four calls: at
  // most three shots, and one that finds no mark and releases.
  run->ExplodeTween = Engine::Tweens::Call(run->Pace * static_cast<float>(count + 1), run->Owner(), onComplete)
                          .OnUpdate(run->Owner(), onUpdate)
                          .SetId(LevelManager::LevelUniqueId);
}

void ComboColorBlasterController::FireNext(const RunPtr& run) {
  const int index = GetCurrentIndexForFire(run->Targets);
  // Reached when no mark is left before a shot, for example because other effects have cleared the
  // last ones. Otherwise the callback of the final hit releases.
  if (index == -1) return Release(*run);
  const auto onHit = [run] {
    if (GetCurrentIndexForFire(run->Targets) == -1) Release(*run);
  };
  FireConvertedPiece(*run->Targets[static_cast<std::size_t>(index)], run->TurnId, run->DamageId, {run->Owner(), onHit});
}

// Targets that another effect has fired in the meantime have lost their mark and are skipped.
int ComboColorBlasterController::GetCurrentIndexForFire(const BoardCells& boardCellsToExplode) {
  // Taking the first marked cell keeps the order in which the targets were sorted.
  const auto found = std::find_if(boardCellsToExplode.begin(), boardCellsToExplode.end(),
                                  [](const Ref<BoardCell>& cell) { return cell->IsInComboFireAction; });
  return found == boardCellsToExplode.end() ? -1 : static_cast<int>(found - boardCellsToExplode.begin());
}

void ComboColorBlasterController::Release(Run& run) {
  // The flag is set before the work starts, so a call made from within the release, or by a late
  // hit, does not free the cells again.
  if (std::exchange(run.IsFinished, true)) return;
  FinishAllExplosionTweenForColorBlaster(*run.ExplodingBoardCell, run.OtherPiecesBoardCells, run.Targets, run.TurnId,
                                         run.DamageId, false);
  // Ends the clock of steady firing. The other paths never start it.
  run.ExplodeTween.Kill();
}
