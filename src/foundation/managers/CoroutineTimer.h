#pragma once
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Counts a saved number of seconds up to a target, once per second, in a routine on its host component.
class CoroutineTimer {
 public:
  CoroutineTimer(Component& hostComponent, Ref<float> saveTimeRef, float targetValue);
  ~CoroutineTimer();
  CoroutineTimer(const CoroutineTimer&) = delete;
  CoroutineTimer& operator=(const CoroutineTimer&) = delete;

  CoroutineTimer& OnUpdate(const Action<>& action);  // replaces the previous listeners
  CoroutineTimer& OnComplete(const Action<>& action);

  void Start();
  void Stop();

  Event<> Updated, Completed;

 private:
  Engine::Task<> Count();

  Ref<Component> _hostComponent;
  Ref<float> _saveTimeRef;
  float _targetValue;
  Engine::Routine _updateRoutine;
  bool _isStopped = false;
};
