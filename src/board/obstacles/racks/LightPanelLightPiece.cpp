/*
 * Runs one bulb of a panel, from its health to its sprite, sounds and particles. GetHit decides
 * whether a hit counts and reports this to the panel, which keeps the total. Every change of
 * health goes through UpdateVisual, which also restarts the idle effect and cancels a start that
 * was still pending.
 */
#include "board/obstacles/racks/LightPanelLightPiece.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"

ENGINE_COMPONENT(LightPanelLightPiece);

void LightPanelLightPiece::Initialize(Vec2Int location, int health, float iconZ) {
  Location = location;
  CurrentHealth = health;
  // A pooled bulb may still hold the id of a hit from its previous use and would refuse a new hit
  // with the same id.
  _lastDamageId = NoDamageId;
  _lightPanelObstacleMeta =
      std::static_pointer_cast<const LightPanelObstacleMeta>(MetaManager::TryGetObstacleMeta(ObstacleType::LightPanel));
  icon->GetTransform().SetLocalPosition({0, 0, iconZ});
  UpdateVisual();
}

bool LightPanelLightPiece::GetHit(int damageId) {
  // Two hits with id 7 in a row cost one point, but two hits with id -1 cost two, because -1 is
  // exempt from the check for repeats.
  if ((damageId != -1 && damageId == _lastDamageId) || CurrentHealth <= 0) return false;
  // Read before the health drops, since the particle and the sound belong to the state that is
  // being broken.
  const bool isIntact = CurrentHealth == 2;
  PlayParticleAt(isIntact ? ParticleManager::GetLightPanelLightPiece2HpParticle()
                          : ParticleManager::GetLightPanelLightPiece1HpParticle(),
                 GetTransform().Position());
  AudioManager::Play(isIntact ? _lightPanelObstacleMeta->health2AudioData : _lightPanelObstacleMeta->health1AudioData);
  _lastDamageId = damageId;
  --CurrentHealth;
  UpdateVisual();
  return true;
}

void LightPanelLightPiece::UpdateVisual() {
  icon->GetObject().SetActive(CurrentHealth > 0);
  // Health 2 shows sprite 1 and health 1 shows sprite 0.
  if (CurrentHealth > 0) icon->sprite = _lightPanelObstacleMeta->lightPieceSprites.at(CurrentHealth - 1);
  PlayIdleParticles();
}

void LightPanelLightPiece::PlayIdleParticles() {
  StopIdleParticles();
  const auto play = [this] {
    // A delayed call cannot be killed in the frame in which it is due.
    if (IsEnabled())
      _idleParticle.Play(ParticleManager::GetLightPanelLightPieceIdleParticle(CurrentHealth), GetTransform());
  };
  if (CurrentHealth != 2) return play();
  // Intact bulbs start at random times, so that they do not pulse together.
  _idleParticleDelayId = Game::Common::Utils::DelayedCall(Engine::VisualRandom().Range(0.0f, 0.5f), {this, play},
                                                          LevelManager::LevelUniqueId, false);
}

void LightPanelLightPiece::StopIdleParticles() {
  // An id of 0 stands for no pending start, so the stored id is cleared as it is used.
  MicroDelayedCall::Kill(std::exchange(_idleParticleDelayId, 0));
  _idleParticle.Stop(true);
}
