#pragma once
#include <vector>

#include "engine/canvas/Graphic.h"

namespace Engine {

class ParticleSystem;

// Shows all particle systems on and below its object at its place on the canvas.
class ParticleGraphic : public Graphic {
 public:
  ParticleGraphic() { isTouchTarget = false; }

  float scale = 100;  // canvas units to one unit of its systems

  void Play();
  void Pause();
  void Stop();
  void StopAndClear();
  void Clear();
  void Emit(int count);  // from each system
  bool IsPlaying() const;

  // In the order of the hierarchy, those of inactive objects too. The list is good until it is asked for again.
  const std::vector<ParticleSystem*>& Systems() const;
  float LongestLifetime() const;  // that a particle can be born with
  float LongestDuration() const;

 protected:
  void BuildMesh(Mesh&) override {}
  void Draw(DrawList& list, Color tint) override;

 private:
  void List(const Object& object) const;

  mutable std::vector<ParticleSystem*> _systems;
  BOOST_DESCRIBE_CLASS(ParticleGraphic, (Graphic), (scale), (), ())
};

}  // namespace Engine
