/*
 * Ties the effects of special pieces to the level they belong to: particles, sounds and callbacks
 * go through delayed calls keyed by the current level's unique id. Two kinds of call decide what
 * becomes of pending work when the level ends, one dropping it and the other running it early. The
 * sound functions also count starts and stops, so that a late clean-up leaves newer playback
 * alone.
 */
#include "board/specials/SpecialsUtils.h"

#include <map>

#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pool/PoolManager.h"
#include "events/boosts/DoubleColorBlasterEventManager.h"
#include "events/boosts/TriplePlaneEventManager.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/audio/AudioManager.h"

namespace SpecialsUtils {

const ParticleConstants& Timings() { return ConstantsManager::ParticleConstants(); }

Vec3 PositionOf(const BoardCell& boardCell) { return BoardUtils::GetWorldPositionFromLocation(boardCell.Location()); }

// The counter is raised before it is read, so two calls with -1 get different ids.
int EnsureDamageId(int damageId) { return damageId == -1 ? ++Level::DamageID : damageId; }

int CallLater(float delay, const Action<>& callback) {
  return Game::Common::Utils::DelayedCall(delay, callback, LevelManager::LevelUniqueId, false);
}

void CallLaterOrAtLevelEnd(float delay, const Action<>& callback) {
  Game::Common::Utils::DelayedCall(delay, callback, LevelManager::LevelUniqueId, true);
}

void CheckStabilizationNextFrame() {
  // The board may already be gone when an effect returns late, and Board() would then dereference
  // null.
  if (BoardManager::Instance()) CallLater(0, &Board(), &BoardManager::CheckForAllColumnsStabilization);
}

// How often each source was started or stopped. Its next sound must not end with the level of an earlier one.
static std::map<int, int> startedSounds;

void PlayPooledParticle(const Ref<Object>& particle, Vec3 position, float duration) {
  if (!particle) return;
  particle->GetTransform().SetPosition(position);
  CallLaterOrAtLevelEnd(duration, particle.Get(), [particle] { PoolManager::ReturnParticleToPool(particle); });
}

void ShakeBoard(void (*shake)(Engine::Camera&)) {
  if (Board().boardCamera) shake(*Board().boardCamera);
}

int StartSound(Game::Audio::AudioEnum sound) {
  const auto& audio = AudioManager::Instance();
  const int id = audio && audio->SoundController ? audio->SoundController->PlaySound(sound, true) : -1;
  if (id == -1) return id;
  // A source that is started, stopped and started again counts 1, 2, 3. The first start's delayed
  // call holds 1, finds 3 and leaves the new sound playing.
  const int start = ++startedSounds[id];
  const auto length = static_cast<float>(audio->SoundController->AdditionalSource(id).clip.Length());
  CallLaterOrAtLevelEnd(length, audio.Get(), [id, start] {
    if (startedSounds[id] == start) StopSound(id);
  });
  return id;
}

void StopSound(int soundId) {
  if (soundId == -1 || !AudioManager::Instance()) return;
  // Counting the stop as well makes the pending call of the stopped sound do nothing.
  ++startedSounds[soundId];
  AudioManager::Instance()->SoundController->Stop(soundId);
}

bool IsTriplePlaneLevel() {
  const auto& event = TriplePlaneEventManager::Instance();
  return event && event->HasLevelStartedWithActiveEvent;
}

bool IsDoubleColorBlasterLevel() {
  const auto& event = DoubleColorBlasterEventManager::Instance();
  return event && event->HasLevelStartedWithActiveEvent;
}

}  // namespace SpecialsUtils
