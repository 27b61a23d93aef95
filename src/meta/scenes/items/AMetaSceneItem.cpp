#include "meta/scenes/items/AMetaSceneItem.h"

#include "engine/objects/Object.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/MetaSceneSignals.h"

const MetaSceneItemPlayParams& AMetaSceneItem::BeginPlay(const MetaSceneItemPlayParams& params) {
  _metaSceneItemPlayParams = params;
  if (!GetObject().IsActive()) _metaSceneItemPlayParams.forceLastFrame = true;
  // A triggered step may replace one that somebody waits for; its end then counts for both.
  if (params.OnComplete) _onComplete = params.OnComplete;
  return _metaSceneItemPlayParams;
}

void AMetaSceneItem::CompletePlay() { std::exchange(_onComplete, nullptr)(); }

void AMetaSceneItem::StartProgressTrail(const Action<>& onArrived) {
  if (!IsEnabled()) return onArrived();
  _onMetaParticleComplete = onArrived;
  StartRoutine(SendProgressTrail());
}

Engine::Task<> AMetaSceneItem::SendProgressTrail() {
  co_await Engine::FrameEnd();
  Signals::Get<UI::FX::PlayMetaProgressTrailParticle>().Dispatch(ProgressTrailOrigin());
}

Vec3 AMetaSceneItem::ProgressTrailOrigin() { return GetTransform().Position(); }

void AMetaSceneItem::OnSwitched(bool enabled) {
  auto& arrived = Signals::Get<UI::FX::MetaProgressTrailParticleCompleted>();
  if (enabled) return arrived.AddListener(this, &AMetaSceneItem::OnProgressTrailArrived);
  arrived.RemoveListener(this, &AMetaSceneItem::OnProgressTrailArrived);
  // The callbacks may place or destroy items, which must wait until the hierarchy has been switched.
  for (Action<>* pending : {&_onComplete, &_onMetaParticleComplete})
    if (*pending) Game::Common::Utils::DelayedCall(0, std::exchange(*pending, nullptr));
}
