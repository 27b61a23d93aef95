/*
 * Plays the column breaker in two phases on one skeleton. Fire reserves the column, places the
 * figure at its button and starts the dive; when that animation completes, Drill moves the figure
 * below the column, sweeps it upwards and schedules the hits. SetDiving switches layer, order,
 * scale and speed between the phases, using the values that OnCreated recorded.
 */
#include "board/specials/super_powers/SuperPowerColumnBreakerAnimationController.h"

#include "board/effects/camera/ScreenShaker.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/ColumnManager.h"
#include "board/items/DamageType.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/SuperPowerPanelAnchors.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/Renderer.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(SuperPowerColumnBreakerAnimationController);

using namespace SpecialsUtils;

namespace {

constexpr int BoardRenderLayer = 0, UIRenderLayer = 5;
constexpr float DiveTimeScale = 2, SpinTimeScale = 3;
constexpr float DiveTrailDelay = 0.1f;
constexpr float ColumnRunUp = 2;  // world units below the first cell
constexpr int ColumnRunOutCells = 5;
constexpr float ColumnOvershoot = 1.25f;
constexpr float ColumnLeadCells = 1.55f;

}  // namespace

// Recorded once: a use that the end of a level cuts short leaves the values of the dive behind.
void SuperPowerColumnBreakerAnimationController::OnCreated() {
  _originalScale = columnBreakerSkeletonAnimation->GetTransform().LocalScale();
  _originalSortingOrderId = columnBreakerSkeletonAnimation->order;
}

BoardCells SuperPowerColumnBreakerAnimationController::GetAffectedBoardCells(int iIndex) {
  BoardCells cells = BoardUtils::AllBoardCells;
  std::erase_if(cells, [iIndex](const Ref<BoardCell>& cell) { return cell->Location().x != iIndex; });
  return cells;
}

// Clears the tracks and the pose of the phase before, so Play has to come after this call.
void SuperPowerColumnBreakerAnimationController::SetDiving(bool isDiving) {
  fxUILayer->SetActive(isDiving);
  fxAnimLayer->SetActive(!isDiving);
  Engine::SkeletonRenderer& figure = *columnBreakerSkeletonAnimation;
  figure.GetObject().SetLayer(isDiving ? UIRenderLayer : BoardRenderLayer);
  figure.sortingLayer = isDiving ? Engine::SortingLayer::UI : Engine::SortingLayer::Animations;
  figure.order = isDiving ? ConstantsManager::SortingOrders().columnBreakerSpineOnButton : _originalSortingOrderId;
  figure.GetTransform().SetLocalScale(isDiving ? Vec3(1, 1, 1) : _originalScale);
  figure.timeScale = isDiving ? DiveTimeScale : SpinTimeScale;
  figure.ClearTracks();
  figure.SetupPose();
}

void SuperPowerColumnBreakerAnimationController::Fire(int iIndex) {
  BeginUse(SuperPowerType::ColumnBreaker, GetAffectedBoardCells(iIndex));
  GetTransform().SetPosition(SuperPowerPanelAnchors::PositionOf(SuperPowerPanelAnchors::ColumnBreakerButtonTransform) +
                             Vec3(0, initialDiveYPadding));
  SetDiving(true);
  rocketFxParticleSystem->order = ConstantsManager::SortingOrders().columnBreakerParticleOnButton;
  columnBreakerSkeletonAnimation->Play(columnBreakerAnimationReferenceAsset_Dive).OnComplete(this, [this, iIndex] {
    Drill(iIndex);
  });
  columnBreakerSkeletonAnimation->Advance(0);
  CallLater(DiveTrailDelay, this, [this] { PlayParticles(); });
  CallLater(initialDiveSortingOrderChangeDelay, this, [this] {
    // Skipped once the drill phase has begun, since SetDiving has then restored the original order
    // and this late call would overwrite it.
    if (fxUILayer->IsSetActive()) columnBreakerSkeletonAnimation->order = rocketFxParticleSystem->order = 0;
  });
}

void SuperPowerColumnBreakerAnimationController::Drill(int iIndex) {
  const float delayPerCell = Timings().columnBreakerDamageDelayPerCell;
  // Starts 2 world units below row 0, so the figure enters the column from outside.
  const Vec3 start = BoardUtils::GetWorldPositionFromLocation({iIndex, 0}) - Vec3(0, ColumnRunUp);
  const float length =
      Game::Common::Constants::BoardCellSize.y * static_cast<float>(BoardUtils::GetRowCount() + ColumnRunOutCells);
  // The factor applies to the end coordinate, not to the length: a start at -6 and a length of 14
  // end at 1.25 * 8 = 10. The delay per cell serves as seconds per world unit, which ties the
  // speed of the figure to the rhythm of the hits.
  Sweep(start, {start.x, ColumnOvershoot * (start.y + length)}, delayPerCell);

  rocketFxParticleSystem->Stop();
  SetDiving(false);
  columnBreakerSkeletonAnimation->Play(columnBreakerAnimationReferenceAsset_Spin, true);
  ShakeBoard(ScreenShaker::ColumnBreakerScreenShake);
  AudioManager::Play(Game::Audio::AudioEnum::ColumnBreaker);

  const ColumnManager& column = *Board().columnManagers[static_cast<std::size_t>(iIndex)];
  BoardCells cells;
  // Filled from row 0 upwards, because HitLine delays each cell by its index.
  for (int row = 0; row < column.BoardCellCount(); ++row) cells.emplace_back(column.GetBoardCell(row));
  // With a delay of 0.1 seconds, the lead of 1.55 puts the first hit at 0.155 seconds and the
  // third at 0.355.
  HitLine(cells, DamageType::SuperPowerColumnBreaker, ColumnLeadCells, delayPerCell);
}
