#pragma once
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Drives the delayed calls, from the frame after its first one on.
class MicroDelayedCallManager : public Component {
 public:
  void OnStarted() override;

 private:
  void Run();

  std::int64_t _startFrame = 0;
};
