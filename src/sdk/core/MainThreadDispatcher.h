#pragma once
#include "engine/base/Action.h"
#include "engine/objects/Component.h"

// Runs the SDK's routines and main-thread work. It belongs to no scene, so its routines survive a scene reload.
class MainThreadDispatcher : public Engine::Component {
 public:
  static MainThreadDispatcher& Instance();

  // Thread-safe. The work runs at the start of the next frame.
  static void Enqueue(std::function<void()> work) { Engine::PostToMain(std::move(work)); }
};
