#pragma once
#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

// Takes over what the player has changed on another device. Everyone in the game has read the old record, so the whole
// scene is made anew.
class SceneReload : public Engine::Service {
 public:
  explicit SceneReload(Engine::Loop& loop);

  void Restore();
  void Begin();
  bool IsRunning() const { return _routine.IsRunning(); }

  // The scene stands, and all its managers are done with their start.
  static bool IsGameReady();

 private:
  static Engine::Task<> Reload();
  static void EndLevel();

  Engine::Routine _routine;
};
