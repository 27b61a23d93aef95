/*
 * Dresses the base flight of a collectible as a coin, with a trail that follows it and a shadow
 * that drifts off and comes back. Decorate starts the trail and adds the shadow's moves to the
 * flight, and OnDisabled stops the trail by the id that Play returned. The particle parent is
 * shared, so that id tells this coin's trail from the others.
 */
#include <utility>

#include "board/effects/particles/MultipleParticleSystemParent.h"
#include "board/effects/particles/ParticleManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "ui/hud/collectibles/CollectibleHudItemBase.h"

namespace {

// A flying coin with a shadow and a particle trail.
class GoldCollectibleHudItem : public CollectibleHudItemBase {
 public:
  Ref<Object> shadowImageTransform;
  float particleDuration = 5;  // seconds between the arrival and the end of the flight

  void OnDisabled() override {
    CollectibleHudItemBase::OnDisabled();
    // The exchange forgets the id, so a later disable does not pass on the id of a trail already
    // stopped.
    if (_goldTrailParticle) _goldTrailParticle->Stop(std::exchange(_goldTrailParticleId, -1), true);
  }

 protected:
  void ShowPicture(bool isShown) override { imageContainerGo->SetActive(isShown); }
  float WaitAfterArrival() const override { return particleDuration; }

  void Decorate(const Engine::Sequence& flight, float start, float arcSeconds, float finalSeconds) override {
    namespace Tweens = Engine::Tweens;
    if (!_goldTrailParticle) _goldTrailParticle = ParticleManager::GetGoldTrailParticle();
    if (_goldTrailParticle) _goldTrailParticleId = _goldTrailParticle->Play(&GetTransform(), {});
    // An earlier flight may have left the shadow away from the coin.
    shadowImageTransform->GetTransform().SetLocalPosition({});
    // The shadow moves out during the first 0.33 of the arc, so for 0.33 seconds of a one-second
    // arc, and comes back within finalSeconds.
    flight.Join(Tweens::MoveLocal(shadowImageTransform, {}, finalSeconds).SetEase(Engine::Ease::InCirc))
        .Insert(
            start,
            Tweens::MoveLocal(shadowImageTransform, ShadowOffset, arcSeconds * 0.33f).SetEase(Engine::Ease::Linear));
  }

 private:
  static constexpr Vec3 ShadowOffset{8.7f, -13.4f, 0};

  Ref<MultipleParticleSystemParent> _goldTrailParticle;  // shared by all coins
  int _goldTrailParticleId = -1;

  BOOST_DESCRIBE_CLASS(GoldCollectibleHudItem, (CollectibleHudItemBase), (shadowImageTransform, particleDuration), (),
                       ())
};
ENGINE_COMPONENT(GoldCollectibleHudItem);

}  // namespace
