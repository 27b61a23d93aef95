#pragma once
#include <map>
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"

namespace UI::MenuRewards {

enum class MenuParticleType {
  None = 0,
  Star_Burst_Button = 1,
  Star_Burst_Small = 2,
  Star_Burst_Medium = 3,
  Star_Burst_Large = 4,
  Star_Rod_Light = 5,
  Star_Rod_Heavy = 6,
  Star_Rot_Button = 7,
  Star_Rot_Small = 8,
  Star_Rot_Medium = 9,
  Star_Rot_Large = 10,
  Floating_Platform = 11,
  BoardElement_PlayButtonHit = 101,
  DoubleBoost_Emitter = 102,
  DoubleBoost_ProjectileHit = 103,
  DoubleBoost_ProjectileTrail = 104,
  Progressive_ItemShowUp = 105,
  Progressive_DoubleBoosterShowUp = 106,
  Progressive_DoublingMoment = 107
};
BOOST_DESCRIBE_ENUM(MenuParticleType, None, Star_Burst_Button, Star_Burst_Small, Star_Burst_Medium, Star_Burst_Large,
                    Star_Rod_Light, Star_Rod_Heavy, Star_Rot_Button, Star_Rot_Small, Star_Rot_Medium, Star_Rot_Large,
                    Floating_Platform, BoardElement_PlayButtonHit, DoubleBoost_Emitter, DoubleBoost_ProjectileHit,
                    DoubleBoost_ProjectileTrail, Progressive_ItemShowUp, Progressive_DoubleBoosterShowUp,
                    Progressive_DoublingMoment)

// A particle template and the number of copies that the pool starts with.
struct UIParticleWithAmount {
  Ref<Engine::ParticleGraphic> UIParticle;
  int Amount = 0;

  BOOST_DESCRIBE_CLASS(UIParticleWithAmount, (), (UIParticle, Amount), (), ())
};

using UIParticlePoolDictionary = SerializedDictionary<MenuParticleType, UIParticleWithAmount>;

// Pools the particle effects of the menu. Without an instance nothing is played, and getters give an empty reference.
class MenuParticleManager : public Singleton<MenuParticleManager> {
 public:
  using Particle = Ref<Engine::ParticleGraphic>;

  UIParticlePoolDictionary uiParticlePoolDictionary;

  // Gives an inactive particle under `parent`. The caller plays it and returns it.
  static Particle GetUIParticleFromPool(MenuParticleType particleType, Object& parent);
  static void ReturnUIParticleToPool(const Particle& particle);

  // The particle returns to the pool after `delay`, or after its lifetime when that is negative. With `onComplete` it
  // is handed to that callback instead, which must return it.
  static void PlayParticleAtPosition(MenuParticleType particleType, Object& parent, float delay = -1,
                                     const Action<Particle>& onComplete = {}, int groupId = -1,
                                     bool fireCallBackWhenGroupIdKill = true);
  static void PlayParticleAtPosition(MenuParticleType particleType, Object& parent, Vec3 position, float delay = -1,
                                     const Action<Particle>& onComplete = {}, int groupId = -1,
                                     bool fireCallBackWhenGroupIdKill = true);

  void OnCreated() override;

 private:
  Particle Create(MenuParticleType particleType);

  std::map<MenuParticleType, std::vector<Particle>> _particlePoolContents;

  BOOST_DESCRIBE_CLASS(MenuParticleManager, (Component), (uiParticlePoolDictionary), (), ())
};

}  // namespace UI::MenuRewards

using UI::MenuRewards::MenuParticleManager;
using UI::MenuRewards::MenuParticleType;
