#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Drives the delayed calls, from the frame after its first one on.
class MicroDelayedCallManager : public Component {
 public:
  void OnStarted() override;

 private:
  void Run();

  std::int64_t _startFrame = 0;

  BOOST_DESCRIBE_CLASS(MicroDelayedCallManager, (Engine::Component), (), (), ())
};
