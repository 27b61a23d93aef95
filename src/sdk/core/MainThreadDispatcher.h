#pragma once
#include "engine/base/Action.h"
#include "engine/objects/Component.h"

// The services' own component. It belongs to no scene, so its routines outlive a reload.
class MainThreadDispatcher : public Engine::Component {
 public:
  static MainThreadDispatcher& Instance();

  // From any thread; the work is done at the start of the next frame.
  static void Enqueue(std::function<void()> work) { Engine::PostToMain(std::move(work)); }
};
