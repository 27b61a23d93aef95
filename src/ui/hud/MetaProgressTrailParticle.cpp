#include "ui/hud/MetaProgressTrailParticle.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/home/MainMenuPanel.h"

using UI::FX::MetaProgressTrailParticle;

ENGINE_COMPONENT(MetaProgressTrailParticle);

namespace {
constexpr float SlideAlongBar = 1.25f;  // world units
}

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
  Object& object = particle.GetObject();
  const bool wasActive = object.IsSetActive();
  object.SetActive(false);
  object.GetTransform().SetPosition(from);
  object.SetActive(true);
  particle.Clear();
  particle.Play();

  const Vec3 to = MainMenuPanel::MetaProgressBarFxTransform()->GetTransform().Position();
  const Vec3 approach = to - Vec3(xDistFromBar, yDistFromBar, 0);
  std::vector path{from - Vec3(0, yDownFromInit, 0), approach + Vec3(0, yMiddleFromCenter, 0), approach, to};
  const float distance = Distance(from, to), whole = distance + SlideAlongBar;
  const float seconds = speed > 0 ? std::min(durationCap, whole / speed) : durationCap;
  const auto arrive = [this] {
    _hasArrived = true;
    Signals::Get<MetaProgressTrailParticleCompleted>().Dispatch();
  };
  const auto putAway = [&particle, wasActive] {
    particle.Stop();
    particle.GetObject().SetActive(wasActive);
  };
  _sequence = Engine::Tweens::NewSequence()
                  .Append(Engine::Tweens::Path(object, std::move(path), seconds * distance / whole,
                                               Engine::PathShape::Smooth, 5))
                  .AppendCall(this, arrive)
                  .Append(Engine::Tweens::Move(object, to + Vec3(SlideAlongBar, 0, 0), seconds * SlideAlongBar / whole)
                              .SetEase(Engine::Ease::Linear))
                  .AppendInterval(particle.Systems().front()->duration)
                  .OnKill(&particle, putAway);
}
