#pragma once
#include <utility>

#include "board/grid/BoardCell.h"
#include "board/play/BoardManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/enums/AudioEnum.h"

// Small helpers that the special pieces, combos, propellers and super powers share.
namespace SpecialsUtils {

inline BoardManager& Board() { return *BoardManager::Instance(); }
const ParticleConstants& Timings();
Vec3 PositionOf(const BoardCell& boardCell);

// The given damage id, or a new one in place of -1.
int EnsureDamageId(int damageId);

// A delayed call that is dropped when the level ends first. Returns its id.
int CallLater(float delay, const Action<>& callback);
template <class Owner, class F>
int CallLater(float delay, Owner* owner, F callback) {
  return CallLater(delay, Action<>(owner, std::move(callback)));
}
// A delayed call that runs early when the level ends first: for clean-up.
void CallLaterOrAtLevelEnd(float delay, const Action<>& callback);
template <class Owner, class F>
void CallLaterOrAtLevelEnd(float delay, Owner* owner, F callback) {
  CallLaterOrAtLevelEnd(delay, Action<>(owner, std::move(callback)));
}

// For an effect that returns to its pool. The check is dropped when the return is part of the end of the level.
void CheckStabilizationNextFrame();

// Places a pooled particle effect, which may be empty, and returns it to its pool after the given time.
void PlayPooledParticle(const Ref<Object>& particle, Vec3 position, float duration);

// Applies one of the ScreenShaker functions to the board camera, if there is one.
void ShakeBoard(void (*shake)(Engine::Camera&));

// Starts a sound that StopSound, or else the end of the level, cuts short. Returns -1 when nothing plays.
int StartSound(Game::Audio::AudioEnum sound);
void StopSound(int soundId);

// Whether the current level was started during the live event.
bool IsTriplePlaneLevel();
bool IsDoubleColorBlasterLevel();

}  // namespace SpecialsUtils
