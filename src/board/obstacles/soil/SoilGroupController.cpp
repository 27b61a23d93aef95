#include "board/obstacles/soil/SoilGroupController.h"

#include <deque>

#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/obstacles/soil/SoilObstacle.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/ScreenShakeConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"

namespace {

constexpr float SpreadStepDelay = 0.125f, FreeCellDelay = 0.2f;

const StaticReset soilGroupReset([] { SoilGroupController::SoilGroups.clear(); });
const LevelStartHook groupSoil("soil", LevelStartHook::BoardStands, &SoilGroupController::Initialize);

// The tiles that one tile passes the destruction on to.
struct SoilExplosionMeta {
  std::vector<Ref<SoilObstacle>> soilObstacles;
  int explosionStep = 0;
};

void ShakeGroup(SoilGroupContainer& group, Vec3 strength, float duration, int vibrato) {
  group.TakeDamageAnimSequence.Kill();
  Object* object = group.SoilGroupGo.Get();
  group.TakeDamageAnimSequence =
      Engine::Tweens::PunchPosition(*object, strength, duration, vibrato, 1).OnKill(object, [object] {
        object->GetTransform().SetLocalPosition({});
      });
}

void ShakeCameraFor(float duration) {
  BoardManager& board = *BoardManager::Instance();
  if (!board.boardCamera || duration == 0) return;
  const ScreenShakeConstants& constants = ConstantsManager::ScreenShakeConstants();
  Engine::Tweens::ShakePosition(board.boardCamera->GetObject(), constants.cameraShakeRelativePositionMedium, duration,
                                constants.cameraShakeVibratoMedium, constants.cameraShakeRandomnessMedium)
      .SetId(LevelManager::LevelUniqueId)
      .OnComplete(&board, &BoardManager::ResetBoardCamPos);
}

void DestroyTileLater(SoilObstacle& tile, const ItemDamageParams& itemDamageParams, float delay, int index, bool isMid,
                      bool isFinal) {
  const auto later = [cell = tile.CurrentBoardCell.Get()](float seconds, auto step) {
    Game::Common::Utils::DelayedCall(seconds, Action<>(cell, step), LevelManager::LevelUniqueId, false);
  };
  const auto freeCell = [cell = tile.CurrentBoardCell.Get(), isFinal] {
    cell->FreeBoardCell();
    if (!isFinal) return;
    BoardManager::Instance()->Shift();
    BoardManager::Instance()->Settling.EndEffect();
  };
  later(delay, [=, soil = Ref<SoilObstacle>(tile)] {
    soil->FullDamage(itemDamageParams, index);
    if (isMid) AudioManager::Play(Game::Audio::AudioEnum::SoilDestroy);
    later(FreeCellDelay, freeCell);
  });
}

}  // namespace

void SoilGroupController::Initialize() {
  DeInitialize();
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (auto* tile = dynamic_cast<SoilObstacle*>(cell->Obstacle())) AddTile(*tile);
  UpdateSoilGroupsCorners();
}

void SoilGroupController::DeInitialize() {
  Signals::Get<SoilExploded>().RemoveListener(&OnSoilExploded);
  for (const auto& [id, group] : SoilGroups) {
    if (!group.SoilGroupGo) continue;
    Object& object = *group.SoilGroupGo;
    while (object.ChildCount() > 0) object.Child(0).SetParent(object.Parent(), false);
    object.Destroy();
  }
  SoilGroups.clear();
}

void SoilGroupController::AddTile(SoilObstacle& tile) {
  if (SoilGroups.empty()) Signals::Get<SoilExploded>().AddListener(&OnSoilExploded);
  const int id = tile.GetSoilGroupId();
  SoilGroupContainer& group = SoilGroups[id];
  if (!group.SoilGroupGo)
    group.SoilGroupGo =
        Object::New(Format("SoilGroup{0}", id), BoardManager::Instance()->GetBoardElementContainerTransform());
  group.SoilObstacles.emplace_back(tile);
  tile.GetObject().SetParent(group.SoilGroupGo.Get(), false);
}

void SoilGroupController::RemoveTile(SoilObstacle& tile) {
  for (auto& [id, group] : SoilGroups) std::erase(group.SoilObstacles, &tile);
}

void SoilGroupController::UpdateSoilGroupsCorners() {
  for (const auto& [id, group] : SoilGroups)
    for (const auto& tile : group.SoilObstacles) {
      tile->UpdateCornerType();
      tile->UpdateBrickPart();
    }
}

void SoilGroupController::PlayNotLinkableAnimationForGroup(int groupId) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  ShakeGroup(SoilGroups.at(groupId), constants.notLinkableSoilObstacleShakeVector,
             constants.notLinkableSoilObstacleShakeAndPunchDuration, 0);
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
}

void SoilGroupController::PlayOnTakeDamageAnim(int groupId, int damageId) {
  SoilGroupContainer& group = SoilGroups.at(groupId);
  if (Game::Common::Contains(group.GroupDamageIds, damageId)) return;
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  ShakeGroup(group, constants.takeDamageSoilObstacleShakeVector, constants.takeDamageSoilObstacleShakeAndPunchDuration,
             constants.takeDamageSoilObstacleShakeVibrato);
  if (damageId != -1) group.GroupDamageIds.push_back(damageId);
}

void SoilGroupController::OnSoilExploded(const Ref<SoilObstacle>& start, const ItemDamageParams& itemDamageParams) {
  // Soil stays Stationary while it is destroyed, so nothing else keeps the board from settling.
  BoardManager::Instance()->Settling.BeginEffect();
  start->SwitchToWillExploding();
  std::deque<SoilExplosionMeta> queue{{{start}, 0}};
  while (!queue.empty()) {
    const SoilExplosionMeta step = std::move(queue.front());
    queue.pop_front();
    const int count = static_cast<int>(step.soilObstacles.size());
    const float delay = static_cast<float>(step.explosionStep) * SpreadStepDelay;
    for (int i = 0; i < count; ++i) {
      SoilObstacle& tile = *step.soilObstacles[i];
      SoilExplosionMeta next{{}, step.explosionStep + 1};
      for (const Direction direction : BoardUtils::Directions4D)
        if (SoilObstacle* neighbour = tile.GetNeighbourOfSameGroup(direction); neighbour && !neighbour->WillExplode()) {
          neighbour->SwitchToWillExploding();
          next.soilObstacles.emplace_back(neighbour);
        }
      if (!next.soilObstacles.empty()) queue.push_back(std::move(next));

      const bool isFinal = queue.empty() && i == count - 1;
      DestroyTileLater(tile, itemDamageParams, delay, i, i == (count - 1) / 2, isFinal);
      if (isFinal) ShakeCameraFor(delay);
    }
  }
}
