#pragma once
#include "engine/base/Describe.h"
#include "engine/tween/Ease.h"
#include "foundation/records/ViewRecords.h"

// One effect of the board, which plays at many places at a time. Nothing is seen of it yet.
class MultipleParticleSystemParent : public Component {
 public:
  // Gives the id of this emission.
  int Play(const Transform* /*target*/, Vec3 /*offset*/, const ChangeableVariables* /*changeableVariables*/ = nullptr,
           bool /*isReadOnceVariables*/ = false) {
    return ++_emitterId;
  }
  void Stop(int /*emitterId*/, bool /*clearParticles*/) {}
  void ChangeSize(int /*emitterId*/, float /*size*/, bool /*isRelative*/, float /*tweenDuration*/,
                  const Engine::Ease& /*tweenEase*/) {}

 private:
  static inline int _emitterId = 0;

  BOOST_DESCRIBE_CLASS(MultipleParticleSystemParent, (Component), (), (), ())
};
