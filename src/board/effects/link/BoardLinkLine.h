#pragma once
#include "board/pool/APoolable.h"
#include "engine/draw/LineRenderer.h"
#include "engine/particles/ParticleSystem.h"

// One segment of the link line: from a piece to the next one, or towards the finger.
class BoardLinkLine : public APoolable {
 public:
  // Set by its template.
  Ref<Engine::ParticleSystem> parentParticleSystem;     // the glow around it
  Ref<Engine::ParticleSystem> childLinkParticleSystem;  // the line itself
  Ref<Engine::LineRenderer> lineRenderer;               // used by the draw types without particles
  Ref<Object> lengthwise;                               // scaled to the segment's length along its x axis

  // The z axis runs along the segment. Its particles restart when it rotates.
  void UpdateLinkDirectionAndScale(Vec3 localScale, Vec3 localEulerAngles);
  // The sprites end where the segment ends, at any scale.
  void SetLength(float length);
  void UpdateLinkLineSizeY(float multiplier);
  void UpdateLinkLineParticlesSizeAndSpeed(float sizeMultiplier, float speedMultiplier);
  void UpdateSortingOrder();

  Engine::Renderer& GetChildParticleSystemRenderer() const { return *childLinkParticleSystem; }

  void SetInitialValues();
  static void ResetStaticVariables();

  void InitializeForPool() override;
  void OnDestroyed() override { ResetStaticVariables(); }

 private:
  // The template's values, read from the first segment that is used.
  static inline bool _isInitValuesSet = false;
  static inline float _parentInitialStartSizeMultiplier = 0, _childInitialStartSizeMultiplier = 0;

  float _lastXAngle = std::numeric_limits<float>::max();

  BOOST_DESCRIBE_CLASS(BoardLinkLine, (APoolable),
                       (parentParticleSystem, childLinkParticleSystem, lineRenderer, lengthwise), (), ())
};
