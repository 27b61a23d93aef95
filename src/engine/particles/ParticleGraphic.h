#pragma once
#include <vector>

#include "engine/canvas/Graphic.h"

namespace Engine {

class ParticleSystem;

// Draws all particle systems on and below its object as one graphic on a canvas.
class ParticleGraphic : public Graphic {
 public:
  ParticleGraphic() { isTouchTarget = false; }

  float scale = 100;  // canvas units per unit of its systems

  void Play();
  void Pause();
  void Stop();
  void StopAndClear();
  void Clear();
  void Emit(int count);  // from each system
  bool IsPlaying() const;

  // The systems in hierarchy order, including those of inactive objects. The list is valid until the next call.
  const std::vector<ParticleSystem*>& Systems() const;
  float LongestLifetime() const;  // the highest start lifetime of any system
  float LongestDuration() const;

 protected:
  void BuildMesh(Mesh&) override {}
  void Draw(DrawList& list, Color tint) override;

 private:
  void CollectSystems(const Object& object) const;

  mutable std::vector<ParticleSystem*> _systems;
  BOOST_DESCRIBE_CLASS(ParticleGraphic, (Graphic), (scale), (), ())
};

}  // namespace Engine
