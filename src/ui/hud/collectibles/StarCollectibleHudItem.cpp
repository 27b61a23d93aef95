/*
 * Gives the base flight a star's picture and makes it wait for the star's own particle systems
 * after the arrival.
 */
#include <algorithm>
#include <vector>

#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"
#include "ui/hud/collectibles/CollectibleHudItemBase.h"

namespace {

// A flying star that carries its own particle systems.
class StarCollectibleHudItem : public CollectibleHudItemBase {
 public:
  std::vector<Ref<Engine::ParticleSystem>> particleSystems;

 protected:
  void ShowPicture(bool isShown) override { image->SetOn(isShown); }

  // The slowest system decides: durations of 0.5, 1.2 and 0.8 give 1.2. Without any systems the
  // wait is 0.
  float WaitAfterArrival() const override {
    float longest = 0;
    for (const Ref<Engine::ParticleSystem>& system : particleSystems) longest = std::max(longest, system->duration);
    return longest;
  }

 private:
  BOOST_DESCRIBE_CLASS(StarCollectibleHudItem, (CollectibleHudItemBase), (particleSystems), (), ())
};
ENGINE_COMPONENT(StarCollectibleHudItem);

}  // namespace
