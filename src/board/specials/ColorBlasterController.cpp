#include "board/specials/ColorBlasterController.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/pool/PoolManager.h"
#include "board/specials/ColorBlasterUtils.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using Game::Audio::AudioEnum;

struct ColorBlasterController::Firing {
  Ref<BoardCell> Cell;
  PieceType Color = {}, BlasterType = {};
  int TurnId = 0, DamageId = 0, ColorBlasterId = 0, StartSoundId = -1;
  Vec3 Position;
  Ref<ColorBlasterSpineController> Visual;
  std::weak_ptr<ColorBlasterTargetAnimParams> Run;            // it holds this one by its callbacks
  BoardCells Targets;                                         // once it is over
  Engine::OrderedMap<PieceType, std::vector<int>> Emissions;  // on the targets, by the kind of blaster
  std::size_t Completed = 0;
};

namespace {

constexpr float VisualFadeDuration = 1;

// The marks of a blaster that its level did not let finish.
const LevelStartHook ClearMarks("colour blaster marks", LevelStartHook::BeforeBoard, [] {
  std::vector<PieceType> colors = BoardUtils::GetBasicPieceTypes();
  colors.push_back(PieceType::CoinPiece);
  for (const PieceType color : colors)
    if (const auto mark =
            ParticleManager::GetPieceColorBlasterParticle(BoardUtils::GetColorBlastOfGivenPieceType(color)))
      mark->StopAll(true);
});

BoardManager& Board() { return *BoardManager::Instance(); }

ColorBlasterSpineController& ShowBlaster(Vec3 position) {
  ColorBlasterSpineController& visual = PoolManager::ColorBlasterSpineController(SpineAnimationType::ColorBlaster);
  visual.GetTransform().SetPosition(position);
  return visual;
}

void ReturnVisual(ColorBlasterSpineController& visual) {
  const Action<> giveBack(&visual, [&visual] {
    if (visual.GetObject().IsActive()) PoolManager::ReturnSpineControllerToPool(visual);
  });
  if (Board().IsSkipActionTaken) return giveBack();
  Game::Common::Utils::DelayedCall(VisualFadeDuration, giveBack, LevelManager::LevelUniqueId);
}

// Whether the hit will also reach the neighbours. Those that it leaves out must not be reserved.
bool ReachesNeighbours(const BoardCell& cell, int damageId) {
  return cell.Piece() && cell.Piece()->CurrentHealth > 0 && !cell.HasAnyHidingShield() &&
         cell.CanTakeDamage(DamageType::SpecialPieceColorBlaster, damageId, false);
}

}  // namespace

void ColorBlasterController::GiveUpColor(PieceType color) {
  if (!RemoteConfigs::RainbowBlasterIsActive) return;
  const auto used = std::find(CurrentlyUsedPieceTypes.begin(), CurrentlyUsedPieceTypes.end(), color);
  if (used != CurrentlyUsedPieceTypes.end()) CurrentlyUsedPieceTypes.erase(used);
}

void ColorBlasterController::DealSideDamage(BoardCell& explodingBoardCell, int damageId) {
  if (!RemoteConfigs::ColorBlasterBasicSideDamage) return;
  const Vec2Int location = explodingBoardCell.Location();
  Board().Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(location, explodingBoardCell.CurrentTurnId, false);
  Signals::Get<PieceDamagedByLink>().Dispatch(location, damageId);
  explodingBoardCell.FreeBoardCell();
}

void ColorBlasterController::OnActivate(BoardCell& explodingBoardCell, const BoardCellExplosionMetas&, int damageId) {
  Board().CancelLink(true);
  const PieceType type = explodingBoardCell.Piece() ? explodingBoardCell.Piece()->GetPieceType() : PieceType::None;
  const PieceType color = ColorBlasterUtils::GetCorrespondingBasicPieceType(type, damageId, CurrentlyUsedPieceTypes);
  HapticManager::PlayEmphasisHaptic(0.2916f, 1, 1, 0);
  const int turnId = explodingBoardCell.CurrentTurnId;
  if (RemoteConfigs::ColorBlasterBasicSideDamage) explodingBoardCell.OccupyBoardCell(turnId);
  if (ColorBlasterUtils::GetAffectedBoardCellCount(color, damageId, false) == 0)
    return EndWithoutTargets(explodingBoardCell, color, damageId);

  const auto firing = std::make_shared<Firing>();
  firing->Cell = explodingBoardCell;
  firing->Color = color;
  firing->BlasterType = BoardUtils::GetColorBlastOfGivenPieceType(color);
  firing->DamageId = damageId == -1 ? ++Level::DamageID : damageId;
  firing->TurnId = turnId;
  Begin(firing);
}

void ColorBlasterController::EndWithoutTargets(BoardCell& explodingBoardCell, PieceType color, int damageId) {
  ColorBlasterSpineController& visual =
      ShowBlaster(BoardUtils::GetWorldPositionFromLocation(explodingBoardCell.Location()));
  visual.PlayFinalExplosion(true, true);
  ReturnVisual(visual);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard();
  Board().Nearby.ChangeLatestLinkNearbyDamageType(color);
  DealSideDamage(explodingBoardCell, damageId);
  explodingBoardCell.FreeBoardCell();
  Board().Shift();
  GiveUpColor(color);
}

void ColorBlasterController::Begin(const Running& firing) {
  if (AudioManager::Instance() && AudioManager::Instance()->SoundController)
    firing->StartSoundId = AudioManager::Instance()->SoundController->PlaySound(AudioEnum::ColorBlasterStart, true);
  AudioManager::Play(AudioEnum::ColorBlasterBg);

  firing->Position = BoardUtils::GetWorldPositionFromLocation(firing->Cell->Location());
  firing->ColorBlasterId = ++Level::ColorBlasterID;
  ColorBlasterSpineController& visual = ShowBlaster(firing->Position);
  firing->Visual = visual;
  visual.SetTimeScale(BoardSettings::ColorBlasterAnimationSpeedMultiplier);

  const auto run = std::make_shared<ColorBlasterTargetAnimParams>();
  firing->Run = run;
  ColorBlasterTargetAnimParams& params = *run;
  params.colorBlasterSpineController = visual;
  params.colorBlasterPos = firing->Position;
  params.colorBlasterID = firing->ColorBlasterId;
  params.turnId = firing->TurnId;
  params.damageId = firing->DamageId;
  params.basicPieceType = firing->Color;
  params.colorBlasterPieceType = firing->BlasterType;
  visual.PlayAnimation(nullptr, ColorBlasterUtils::StartClipOf(params));
  BoardCell& first = *ColorBlasterUtils::GetAffectedBoardCell(firing->Color, firing->DamageId, false);
  ColorBlasterUtils::Aim(first, params);
  params.boardCellsToExplode.emplace_back(first);
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  params.animationDelayPerPiece = constants.cbMaxFireDelayPerPiece + constants.cbParticleTriggerDelay;

  BoardCell* owner = firing->Cell.Get();
  params.callBackWhenParticleReached = Action<Ref<BoardCell>, PieceType, bool>(
      owner, [firing](const Ref<BoardCell>& cell, PieceType type, bool) { MarkTarget(firing, cell, type); });
  params.onComplete = Action<bool, Ref<BoardCell>>(owner, [firing](bool, const Ref<BoardCell>&) { HitAll(firing); });
  params.onCompleteMust = Action<>(owner, [firing] { Close(firing); });
  ColorBlasterUtils::TargetPiecesAndPlayAnimation(run);
}

void ColorBlasterController::MarkTarget(const Running& firing, const Ref<BoardCell>& boardCell, PieceType blasterType) {
  if (!boardCell->Cell) return;
  HapticManager::PlayEmphasisHaptic(0.16f, 0.5f, 1, 0);
  if (const auto mark = ParticleManager::GetPieceColorBlasterParticle(blasterType))
    firing->Emissions[blasterType].push_back(mark->Play(&boardCell->Cell->GetTransform(), {}));
}

void ColorBlasterController::HitAll(const Running& firing) {
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard();
  Board().Nearby.ChangeLatestLinkNearbyDamageType(firing->Color);
  firing->Targets = firing->Run.lock()->boardCellsToExplode;
  for (const auto& cell : firing->Targets) {
    if (ReachesNeighbours(*cell, firing->DamageId))
      Board().Nearby.FindAndOccupyBoardCellsTakingNearbyDamage(cell->Location(), firing->TurnId, false);
    const auto onHit = [firing, hit = cell.Get()] {
      hit->SetIsTargetedFromColorBlaster(false);
      OneIsHit(firing);
    };
    Hit(*cell, DamageType::SpecialPieceColorBlaster, firing->DamageId, Action<bool>(cell.Get(), onHit));
  }
}

void ColorBlasterController::OneIsHit(const Running& firing) {
  const BoardCells& targets = firing->Targets;
  if (++firing->Completed != targets.size()) return;
  Signals::Get<SpecialPieceDestroyedCell>().Dispatch(static_cast<int>(firing->BlasterType), firing->Position, targets);
  Board().Nearby.ChangeLatestLinkNearbyDamageType(firing->Color);  // another one may have changed it
  FinishAllExplosionTweenForColorBlaster(*firing->Cell, {}, targets, firing->DamageId, false);
  GiveUpColor(firing->Color);
}

void ColorBlasterController::Close(const Running& firing) {
  if (firing->StartSoundId != -1 && AudioManager::Instance())
    AudioManager::Instance()->SoundController->Stop(firing->StartSoundId);
  AudioManager::Play(AudioEnum::Bomb);
  Signals::Get<ColorBlasterActionFinished>().Dispatch(firing->ColorBlasterId);
  for (const auto& [type, emissions] : firing->Emissions)
    for (const int emission : emissions) ParticleManager::GetPieceColorBlasterParticle(type)->Stop(emission, true);

  ColorBlasterSpineController& visual = *firing->Visual;
  visual.PlayFinalExplosion(true, false);
  if (Board().BoardState == BoardState::MissionCompletedPieceConversion)
    Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(
        firing->Cell->Location().x, firing->BlasterType, firing->Position);
  ReturnVisual(visual);
}
