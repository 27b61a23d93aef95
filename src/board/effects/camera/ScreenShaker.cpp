/*
 * Shakes the board camera with tweens whose state is shared by the whole program. The three
 * strengths go through ShakeBoard, where the strongest wins and finished tweens are kept for
 * replay. The row and column shakes go through ShakeForSuperPower, which neither interrupts the
 * others nor caches anything, but keeps the others from being cached while it runs.
 * ResetAllShakeTweens has to be called when the camera's rest position changes, because a kept
 * tween belongs to the old one.
 */
#include "board/effects/camera/ScreenShaker.h"

#include "board/play/BoardManager.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ScreenShakeConstants.h"
#include "foundation/managers/StaticReset.h"

using Engine::Camera;
using Engine::Tween;

namespace {

struct Settings {
  float Duration;
  Vec3 Strength;
  int Vibrato;
  float Randomness;
};

struct BoardShake {
  Tween Running;
  bool IsCached = false;  // the tween can be replayed unchanged

  bool IsActive() const { return Running.IsPlaying(); }
};

// The order from weak to strong matters: the values are compared with each other and are also
// indexes into the shakes.
enum Strength { Low, Medium, High, StrengthCount };

// Far from where a camera would be placed, so the first call of ResetAllShakeTweens counts as a
// move.
constexpr float Nowhere = 999999;
// Compared with a squared distance, so it stands for a move of 0.00001 units.
constexpr float SamePlace = 1e-10f;

BoardShake shakes[StrengthCount];
Tween rowBreakerShake, columnBreakerShake;
bool isSuperPowerActive = false;
Vec3 previousCameraPosition{Nowhere, Nowhere, Nowhere};

Settings SettingsOf(Strength strength) {
  const ScreenShakeConstants& c = ConstantsManager::ScreenShakeConstants();
  switch (strength) {
    case Low:
      return {c.cameraShakeDurationLow, c.cameraShakeRelativePositionLow, c.cameraShakeVibratoLow,
              c.cameraShakeRandomnessLow};
    case Medium:
      return {c.cameraShakeDurationMedium, c.cameraShakeRelativePositionMedium, c.cameraShakeVibratoMedium,
              c.cameraShakeRandomnessMedium};
    default:
      return {c.cameraShakeDurationHigh, c.cameraShakeRelativePositionHigh, c.cameraShakeVibratoHigh,
              c.cameraShakeRandomnessHigh};
  }
}

Tween Shake(Camera& camera, const Settings& settings, bool fadesOut) {
  return Engine::Tweens::ShakePosition(camera.GetObject(), settings.Strength, settings.Duration, settings.Vibrato,
                                       settings.Randomness, fadesOut);
}

void PutBoardCameraBack() {
  if (BoardManager::Instance()) BoardManager::Instance()->ResetBoardCamPos();
}

void Interrupt(BoardShake& shake) {
  if (!shake.IsActive()) return;
  // The tween is paused, not killed, so that a cached one can be restarted later.
  shake.Running.Pause();
  PutBoardCameraBack();
}

void ShakeBoard(Camera& camera, Strength strength) {
  // A stronger shake that is still playing makes this request disappear; it is not queued.
  for (int stronger = strength + 1; stronger < StrengthCount; ++stronger)
    if (shakes[stronger].IsActive()) return;

  // A shake that interrupted another one did not start from the rest position, so it is not cached.
  bool isFirst = !isSuperPowerActive;
  // The loop includes the requested strength itself, so a repeated shake also starts again from
  // the rest position. The activity has to be read before Interrupt, which ends it.
  for (int other = 0; other <= strength; ++other) {
    isFirst &= !shakes[other].IsActive();
    Interrupt(shakes[other]);
  }
  BoardShake& shake = shakes[strength];
  if (shake.IsCached && shake.Running) {
    shake.Running.Restart();
    return;
  }
  // A shake that was interrupted before it could be cached is still here, paused, and must go
  // before its place is taken.
  shake.Running.Kill();
  shake.IsCached = false;
  // Keep lets the tween outlive its end so that it can be replayed. The callback may hold a
  // reference to the shake because the array lives as long as the program.
  shake.Running = Shake(camera, SettingsOf(strength), true).Keep().OnComplete(&camera, [&shake, isFirst] {
    PutBoardCameraBack();
    // The super power is checked again at the end, since one may have started while this shake was
    // running.
    if (isFirst && !isSuperPowerActive) shake.IsCached = true;
  });
}

void KillSuperPowerShakes() {
  rowBreakerShake.Kill();
  columnBreakerShake.Kill();
}

void ShakeForSuperPower(Camera& camera, Tween& slot, const Settings& settings) {
  // Both are killed, so a row shake and a column shake do not move the camera at the same time.
  if (isSuperPowerActive) KillSuperPowerShakes();
  isSuperPowerActive = true;
  // These shakes keep their full strength to the end, so the callback has to put the camera back.
  slot = Shake(camera, settings, false).OnComplete(&camera, [] {
    PutBoardCameraBack();
    isSuperPowerActive = false;
  });
}

}  // namespace

void ScreenShaker::ScreenShakeLow(Camera& boardCamera) { ShakeBoard(boardCamera, Low); }
void ScreenShaker::ScreenShakeMedium(Camera& boardCamera) { ShakeBoard(boardCamera, Medium); }
void ScreenShaker::ScreenShakeHigh(Camera& boardCamera) { ShakeBoard(boardCamera, High); }

void ScreenShaker::RowBreakerScreenShake(Camera& boardCamera) {
  const ScreenShakeConstants& c = ConstantsManager::ScreenShakeConstants();
  ShakeForSuperPower(boardCamera, rowBreakerShake,
                     {c.cameraShakeDurationRowBreaker, c.cameraShakeRelativePositionRowBreaker,
                      c.cameraShakeVibratoRowBreaker, c.cameraShakeRandomnessRowBreaker});
}

void ScreenShaker::ColumnBreakerScreenShake(Camera& boardCamera) {
  const ScreenShakeConstants& c = ConstantsManager::ScreenShakeConstants();
  ShakeForSuperPower(boardCamera, columnBreakerShake,
                     {c.cameraShakeDurationColumnBreaker, c.cameraShakeRelativePositionColumnBreaker,
                      c.cameraShakeVibratoColumnBreaker, c.cameraShakeRandomnessColumnBreaker});
}

void ScreenShaker::StopSuperPowerScreenShake() {
  // Clears the flag and leaves at once if no super power shake was running, so repeated calls do
  // nothing.
  if (!std::exchange(isSuperPowerActive, false)) return;
  KillSuperPowerShakes();
  // A board shake that is still playing would be disturbed by this; it puts the camera back itself
  // when it completes.
  if (std::ranges::none_of(shakes, &BoardShake::IsActive)) PutBoardCameraBack();
}

void ScreenShaker::ResetAllShakeTweens(Vec3 cameraPosition, bool isHardReset) {
  const Vec3 way = cameraPosition - previousCameraPosition;
  // An unchanged rest position keeps the cached tweens, unless the reset is a hard one.
  if (!isHardReset && Engine::Dot(way, way) < SamePlace) return;
  previousCameraPosition = cameraPosition;
  for (BoardShake& shake : shakes) {
    shake.Running.Kill();
    // This also clears IsCached, so the next shake is built from the new position.
    shake = {};
  }
  KillSuperPowerShakes();
  isSuperPowerActive = false;
}

// The hard reset is needed because the stored position may already be Nowhere, which would
// otherwise count as unchanged.
void ScreenShaker::ResetStaticVariables() { ResetAllShakeTweens({Nowhere, Nowhere, Nowhere}, true); }

static const StaticReset screenShakerReset(&ScreenShaker::ResetStaticVariables);
