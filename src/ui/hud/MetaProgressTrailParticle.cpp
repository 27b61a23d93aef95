/*
 * Flies one particle from a given position to the progress bar of the home page and signals its
 * arrival. After that the particle slides on a little and lingers while it fades. A new request is
 * refused before the arrival and replaces the flight after it.
 */
#include "ui/hud/MetaProgressTrailParticle.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/home/MainMenuPanel.h"

using UI::FX::MetaProgressTrailParticle;

ENGINE_COMPONENT(MetaProgressTrailParticle);

void MetaProgressTrailParticle::OnCreated() {
  Signals::Get<PlayMetaProgressTrailParticle>().AddListener(this, &MetaProgressTrailParticle::Play);
}

void MetaProgressTrailParticle::OnStarted() { GetObject().SetParent(UIFrameHelper::GetUIFrameGoldAnimContainer()); }

void MetaProgressTrailParticle::Play(Vec3 from) {
  if (_sequence.IsActive() && !_hasArrived) return Log::Warning("Meta Progress Trail Particle is already playing");
  // A flight that has arrived only fades out. The new item waits for an arrival of its own, so that is cut short.
  _sequence.Kill();
  _hasArrived = false;

  Engine::ParticleGraphic& particle = *metaProgressParticle;
  const Vec3 to = MainMenuPanel::MetaProgressBarFxTransform()->GetTransform().Position();
  // The flag is set before the signal goes out, so a listener that asks for the next flight right
  // away is not turned down by Play.
  const auto arrive = [this] {
    _hasArrived = true;
    Signals::Get<MetaProgressTrailParticleCompleted>().Dispatch();
  };
  // The slide lasts its length times the seconds per unit: at 0.1 seconds per unit, a slide of 2
  // units takes 0.2 seconds.
  _sequence = Fly(particle, from, to)
                  .AppendCall(this, arrive)
                  .Append(Engine::Tweens::Move(particle.GetObject(), to + Vec3(Slide, 0, 0),
                                               SecondsPerUnit(Distance(from, to)) * Slide)
                              .SetEase(Engine::Ease::Linear))
                  .AppendInterval(particle.Systems().front()->duration);
}
