#pragma once
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Counts a stored number of seconds up to a target, once a second, as long as its host runs routines.
class CoroutineTimer {
 public:
  CoroutineTimer(Component& hostComponent, Ref<float> saveTimeRef, float targetValue);
  ~CoroutineTimer();
  CoroutineTimer(const CoroutineTimer&) = delete;
  CoroutineTimer& operator=(const CoroutineTimer&) = delete;

  CoroutineTimer& OnUpdate(const Action<>& action);  // in place of the listeners so far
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
