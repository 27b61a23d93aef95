#pragma once
#include "board/pool/APoolable.h"
#include "engine/draw/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"

// One stretch of the link line: from a piece to the next one, or towards the finger.
class BoardLinkLine : public APoolable {
 public:
  // Set by its template.
  Ref<Engine::ParticleSystem> parentParticleSystem;     // the glow around it
  Ref<Engine::ParticleSystem> childLinkParticleSystem;  // the line itself
  Ref<Engine::LineRenderer> lineRenderer;               // the line of the plain looks
  Ref<Object> lengthwise;                               // what is as long as the stretch; its x axis runs along it

  // The z axis runs along the stretch. Particles begin anew when it turns.
  void UpdateLinkDirectionAndScale(Vec3 localScale, Vec3 localEulerAngles);
  // The pictures end where the stretch ends, however it is scaled.
  void SetLength(float length);
  void UpdateLinkLineSizeY(float multiplier);
  void UpdateLinkLineParticlesSizeAndSpeed(float sizeMultiplier, float speedMultiplier);
  void UpdateSortingOrder();

  Engine::Renderer& GetChildParticleSystemRenderer() const { return *childLinkParticleSystem; }
  Engine::Renderer& GetParentParticleSystemRenderer() const { return *parentParticleSystem; }

  void SetInitialValues();
  static void ResetStaticVariables();

  void InitializeForPool() override;
  void OnDestroyed() override { ResetStaticVariables(); }

 private:
  // What the template says, read from the first one in use.
  static inline bool _isInitValuesSet = false;
  static inline float _parentInitialStartSizeMultiplier = 0, _childInitialStartSizeMultiplier = 0;

  float _lastXAngle = std::numeric_limits<float>::max();

  BOOST_DESCRIBE_CLASS(BoardLinkLine, (APoolable),
                       (parentParticleSystem, childLinkParticleSystem, lineRenderer, lengthwise), (), ())
};
