#pragma once
#include "board/effects/skeletons/SpineController.h"
#include "engine/skeleton/BoneFollower.h"
#include "engine/text/WorldLabel.h"
#include "foundation/enums/ItemTypes.h"

// The chain of a curtain. Its pendant shows how many pieces the curtain still needs, and hangs lower on a taller
// curtain.
class CurtainChainSpineController : public SpineController {
 public:
  // Set by its template.
  Ref<Engine::WorldLabel> countText;
  Ref<Engine::BoneFollower> boneFollower;  // keeps the text on the pendant
  Ref<Object> chainPositionsParentT;       // a child for each link, from above
  SerializedDictionary<::SpinePlayAnimationType, int> curtainDestroyTypeToChainCountDict;  // how many links burst

  void PrepareForStart(int height);
  void DetermineSpinePlayAnimationTypes(int height);
  void UpdateCountText(int value) { SetText(Engine::ToText(value)); }
  Vec3 GetCountTransformPosition() const { return countText ? countText->GetTransform().Position() : Vec3(); }
  Engine::WorldLabel* GetCountText() const { return countText.Get(); }
  void PlayHitAnimation(bool shouldFireParticle);
  void PlayDestroyAnimation(PieceType missionPieceType);
  void ChangeBoneFollowerState(bool isEnabled);

  void OnDisabled() override { _spinePlayAnimationType = ::SpinePlayAnimationType::None; }

 private:
  void SetText(std::string text);
  void PlayDestroyParticles(PieceType missionPieceType);

  ::SpinePlayAnimationType _takeDamageType = ::SpinePlayAnimationType::TakeDamage;
  ::SpinePlayAnimationType _destroyType = ::SpinePlayAnimationType::Destroy;

  BOOST_DESCRIBE_CLASS(CurtainChainSpineController, (SpineController),
                       (countText, boneFollower, chainPositionsParentT, curtainDestroyTypeToChainCountDict), (), ())
};
