/*
 * Runs the blast of merged colour blasters: one animated figure replaces them, shields and cells
 * elsewhere glow for a while, and then rings of cells are hit outwards from the centre. One shared
 * state object travels through the delayed calls and hit callbacks, and its count of outstanding
 * hits tells when a pass is over. A second pass reuses that object with new damage and blaster ids
 * under the same turn. The reservations on the centre cell span both passes, so they are given
 * back only when the last one finishes.
 */
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/effects/skeletons/SpineTypes.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/items/Shield.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/specials/BoardCellExplosionMeta.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/SpecialsUtils.h"
#include "engine/base/Random.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

using namespace SpecialsUtils;
using Game::Audio::AudioEnum;

struct ColorBlasterWithColorBlasterController::DoubleBlast : Combo {
  std::vector<PieceType> MergedPieces;  // the blaster kinds
  Ref<ColorBlasterSpineController> Visual;
  int ColorBlasterId = 0;
  bool IsSecondPass = false;
  int StartSoundId = -1, HumSoundId = -1;
  std::size_t PendingHits = 0;
  BoardCells Destroyed;

  // Outside the event the first pass is already the last, so the clean-up that asks this runs
  // after a single blast.
  bool IsLastPass() const { return IsSecondPass || !IsDoubleColorBlasterLevel(); }
};

// A diagonal step counts as one: from (3,4) the cell (5,3) is max(2,1) = 2 away. The centre gives
// 0, which fails the condition and leaves it out.
BoardCellExplosionMetas ColorBlasterWithColorBlasterController::GetBoardCellExplosionMetas(Vec2Int location) {
  BoardCellExplosionMetas metas;
  for (const auto& column : Board().columnManagers)
    for (int y = 0; y < column->BoardCellCount(); ++y)
      if (const int distance = std::max(std::abs(column->ColumnIndex() - location.x), std::abs(y - location.y)))
        metas.push_back({column->GetBoardCell(y), distance});
  return metas;
}

BoardCells ColorBlasterWithColorBlasterController::GetAllActiveBoardCells(Vec2Int location) {
  // Works on a copy, since the shared list must keep the cell at the location.
  BoardCells cells = BoardUtils::AllBoardCells;
  std::erase_if(cells, [location](const Ref<BoardCell>& cell) { return cell->Location() == location; });
  return cells;
}

void ColorBlasterWithColorBlasterController::OnActivate(const ComboPtr& combo) {
  IsColorBlasterWithColorBlasterActive = true;
  const auto blast = std::make_shared<DoubleBlast>();
  static_cast<Combo&>(*blast) = *combo;
  blast->ColorBlasterId = ++Level::ColorBlasterID;
  // An extra reservation, given back only when the last pass finishes.
  blast->ExplodingBoardCell->OccupyBoardCell(blast->TurnId);

  // The kinds are noted before the merge, because the start callback hides the pieces. The last
  // hit of a pass picks one of them at random for its signal.
  const auto addKind = [&blast](const BoardCell& cell) {
    if (const PieceType type = cell.Piece()->GetPieceType(); BoardUtils::IsAnyColorBlasterPieceType(type))
      blast->MergedPieces.push_back(type);
  };
  addKind(*blast->ExplodingBoardCell);
  for (const auto& cell : blast->OtherPiecesBoardCells) addKind(*cell);

  const auto start = [blast] {
    // The figure takes the place of the merged pieces.
    HideMergedFiringPiece(*blast);
    for (const auto& cell : blast->OtherPiecesBoardCells) HideItem(*cell);
    blast->Visual = PoolManager::ColorBlasterSpineController(SpineAnimationType::ColorBlaster);
    StartColorBlasterSpineAnimation(*blast->Visual, blast->ExplodingBoardCell->Location());
    OperateColorBlasterWithColorBlaster(blast);
  };
  Merge(*blast, {DamageType::SpecialPieceDoubleColorBlaster}, {blast->Owner(), start});
}

void ColorBlasterWithColorBlasterController::StartColorBlasterSpineAnimation(
    ColorBlasterSpineController& colorBlasterSpineController, Vec2Int location) {
  colorBlasterSpineController.GetTransform().SetPosition(BoardUtils::GetWorldPositionFromLocation(location));
  colorBlasterSpineController.SetTimeScale(BoardSettings::ColorBlasterAnimationSpeedMultiplier);
  colorBlasterSpineController.ResetScaleToOne();
  colorBlasterSpineController.PlayAnimation(nullptr, SpinePlayAnimationType::ColorBlasterColorBlasterExplosionStart);
}

void ColorBlasterWithColorBlasterController::OperateColorBlasterWithColorBlaster(const BlastPtr& blast) {
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.42f, 1, 0);
  ShakeBoard(ScreenShaker::ScreenShakeMedium);
  blast->StartSoundId = StartSound(AudioEnum::ColorBlasterStart);
  blast->HumSoundId = StartSound(AudioEnum::ColorBlasterBg);

  // The same list is switched on here and off later. Collecting again at the end would miss items
  // that have left their cells in between, and they would keep glowing.
  std::vector<Ref<Item>> glowing;
  for (const auto& cell : GetAllActiveBoardCells(blast->ExplodingBoardCell->Location())) {
    glowing.insert(glowing.end(), cell->Shields.begin(), cell->Shields.end());
    if (cell->Cell) glowing.emplace_back(cell->Cell);
  }
  for (const auto& item : glowing) item->EnableColorBlasterSpriteMaterial();

  const float duration =
      blast->IsSecondPass ? Timings().doubleCbDurationForDoubleColorBlaster : Timings().doubleCbDuration;
  // Also when the level ends first: the items are pooled and would glow in the next one.
  CallLaterOrAtLevelEnd(duration, &Board(), [glowing] {
    for (const auto& item : glowing)
      if (item) item->DisableColorBlasterSpriteMaterial();
  });
  CallLater(duration, blast->Owner(), [blast] { Explode(blast); });
}

void ColorBlasterWithColorBlasterController::Explode(const BlastPtr& blast) {
  PreExplosionTween(*blast, true);
  StopSound(blast->StartSoundId);
  StopSound(blast->HumSoundId);
  AudioManager::Play(AudioEnum::Bomb);
  ShakeBoard(ScreenShaker::ScreenShakeHigh);
  HapticManager::PlayEmphasisHaptic(0.64f, 0.42f, 2, 1);
  blast->Visual->PlayFinalExplosion(blast->IsLastPass(), false);
  // With a second pass to come the figure stays out of the pool, because that pass plays its
  // explosion on it again.
  if (blast->IsLastPass()) ColorBlasterUtils::ReturnVisual(*blast->Visual, Timings().doubleCbExtendedDuration);

  blast->Destroyed.clear();
  // Covers the cells of all rings before the first one is hit, so the count cannot reach zero
  // between two rings.
  blast->PendingHits = blast->Metas.size();
  // Without cells no hit would report back, so the pass has to end here.
  if (blast->Metas.empty()) return OnPassCompleted(blast);
  std::map<float, BoardCellExplosionMetas> rings;  // by distance
  for (const BoardCellExplosionMeta& meta : blast->Metas) {
    // A cell two columns and one row away waits about 2.24 delays (the root of 5) in circular mode
    // and 2 delays otherwise. Cells with an equal key share a ring.
    const float straightDistance =
        Engine::Length(Vec2(meta.BoardCell->Location() - blast->ExplodingBoardCell->Location()));
    rings[Timings().doubleCbIsExplosionCircular ? straightDistance : static_cast<float>(meta.ExplosionIndex)].push_back(
        meta);
  }
  for (const auto& ring : rings)
    CallLater(Timings().doubleCbExplosionDelay * ring.first, blast->Owner(),
              [blast, cells = ring.second] { HitRing(blast, cells); });
}

// A ring is reserved as a whole, because a shift for each of its cells would cost a gravity pass each.
void ColorBlasterWithColorBlasterController::HitRing(const BlastPtr& blast, const BoardCellExplosionMetas& ring) {
  const int turnId = blast->TurnId, damageId = blast->DamageId;
  ControlPruneAndOccupyExplosionMetas(ring, turnId, damageId);
  Board().Shift();
  for (const BoardCellExplosionMeta& meta : ring) {
    // Surviving cells are counted too; only the list of destroyed cells depends on the result. The
    // hit that brings the count to zero, in whichever ring, reports and ends the pass.
    const auto onHit = [blast, cell = meta.BoardCell](bool isDestroyed) {
      if (isDestroyed) blast->Destroyed.push_back(cell);
      if (--blast->PendingHits > 0) return;
      const int kind = Engine::Random().Range(0, static_cast<int>(blast->MergedPieces.size()));
      Signals::Get<ColorBlasterHitCountIncreased>().Dispatch(
          blast->ColorBlasterId, static_cast<int>(blast->Destroyed.size()), true, blast->Position());
      Signals::Get<ColorBlasterActionFinished>().Dispatch(blast->ColorBlasterId);
      Signals::Get<SpecialPieceDestroyedCell>().Dispatch(
          static_cast<int>(blast->MergedPieces[static_cast<std::size_t>(kind)]), blast->Position(), blast->Destroyed);
      OnPassCompleted(blast);
    };
    meta.BoardCell->Hit(DamageType::SpecialPieceDoubleColorBlaster, turnId, damageId, {blast->Owner(), onHit});
  }
}

void ColorBlasterWithColorBlasterController::OnPassCompleted(const BlastPtr& blast) {
  // Between two passes just the cells of the rings are released; the centre and the merged cells
  // keep their reservations.
  FinishAllExplosionTweenForColorBlasterWithColorBlaster(*blast, blast->IsLastPass());
  if (blast->IsLastPass()) return ResetColorBlasterWithColorBlasterStaticProperties();

  blast->IsSecondPass = true;
  // The second pass deals damage under its own id and reports as a separate blaster, while the
  // turn id stays the same.
  blast->DamageId = ++Level::DamageID;
  blast->ColorBlasterId = ++Level::ColorBlasterID;
  blast->ExplodingBoardCell->OccupyBoardCell(blast->TurnId);
  for (const auto& cell : blast->OtherPiecesBoardCells) cell->OccupyBoardCell(blast->TurnId);
  // The release above made these cells linkable, so they are closed to links again. They are not
  // reserved here, as HitRing does that ring by ring.
  for (const BoardCellExplosionMeta& meta : blast->Metas) meta.BoardCell->SetBoardCellLinkable(false);
  OperateColorBlasterWithColorBlaster(blast);
}

void ColorBlasterWithColorBlasterController::FinishAllExplosionTweenForColorBlasterWithColorBlaster(
    const Combo& combo, bool shouldFreeExplodingAndMergingBoardCell) {
  const auto release = [&combo](BoardCell& cell) {
    cell.SetBoardCellLinkable(true);
    cell.FreeBoardCellForTurn(combo.TurnId);
  };
  if (shouldFreeExplodingAndMergingBoardCell)
    for (const auto& cell : combo.OtherPiecesBoardCells) release(*cell);
  for (const BoardCellExplosionMeta& meta : combo.Metas) release(*meta.BoardCell);
  if (shouldFreeExplodingAndMergingBoardCell) {
    // One reservation kept the turn open between the passes, and the other is the merged piece's own.
    combo.ExplodingBoardCell->FreeBoardCellForTurn(combo.TurnId);
    combo.ExplodingBoardCell->FreeBoardCellForTurn(combo.TurnId);
  }
  Board().Shift();
}
