#pragma once
#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"
#include "sdk/core/save/PlayerSwitch.h"

// Applies save data that was changed on another device, as soon as no level is running. The managers have read the old
// data, so the whole game scene is reloaded.
class SceneReload : public Engine::Service {
 public:
  explicit SceneReload(Engine::Loop& loop);

  void Restore();
  void Begin(const PlayerSwitch::Work& whileUnloaded = nullptr);
  bool IsRunning() const { return _routine.IsRunning(); }

  // True when the game scene is loaded and all its managers are initialized.
  static bool IsGameReady();

 private:
  void RestoreMerged(bool isMerged);
  static Engine::Task<> Reload(PlayerSwitch::Work whileUnloaded);
  static void EndLevel();
  static void WhenHome(const Engine::Action<>& work);

  Engine::Routine _routine;
  bool _isRestoreWaiting = false;
};
