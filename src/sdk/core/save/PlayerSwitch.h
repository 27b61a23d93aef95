#pragma once
#include <functional>

#include "engine/base/Action.h"
#include "engine/objects/Routine.h"

// Replaces the whole save data by another player's, or runs other work that needs the game scene to be unloaded.
struct PlayerSwitch {
  using Work = std::function<Engine::Task<>()>;

  // Unloads the game scene, runs the work and loads the scene again. The game sets it.
  static inline Engine::Action<Work> WithoutGame;

  static void Run(const Work& work) {
    if (WithoutGame.IsAlive())
      WithoutGame(work);
    else
      Engine::RunTask(work);
  }
};
