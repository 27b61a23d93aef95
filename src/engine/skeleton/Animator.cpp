/*
 * Runs an animation state machine in the loop's Animation phase. A step first lets a waiting
 * trigger change the state, then advances the clip's time, applies the pose and calls the clip's
 * events. Time left over when a clip ends is carried into the next state within the same step.
 * Event handlers can change the state, replace the data or disable the component, so the code
 * checks for this after each call and stops the step.
 */
#include "engine/skeleton/Animator.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Log.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"

namespace Engine {

ENGINE_COMPONENT(Animator);

namespace {
constexpr double ClipTolerance = 1e-5;

// Accepts null data and returns -1, as it does for an unknown name.
int IndexOf(const AnimatorData* data, std::string_view name) {
  for (std::size_t i = 0; data && i < data->Floats.size(); ++i)
    if (data->Floats[i].Name == name) return static_cast<int>(i);
  return -1;
}
}  // namespace

void CallOperation(Object& object, const std::string& name) {
  Component* owner = nullptr;
  const RecordOperation* found = nullptr;
  for (const auto& component : object.Components()) {
    const RecordDescription* fields = component->Type().Fields;
    const RecordOperation* operation = fields ? fields->FindOperation(name) : nullptr;
    // The cast below is valid only for operations without arguments or result, so others of the
    // same name are passed over.
    if (!operation || *operation->Signature != typeid(void())) continue;
    owner = component.get();
    found = operation;
    // The search ends before the call, so the operation may add or remove components without
    // disturbing this loop.
    break;
  }
  if (found)
    Guarded([&] { reinterpret_cast<void (*)(Component&)>(found->Call)(*owner); });
  else
    Log::Error("{} has no operation {}", object.Path(), name);
}

void Animator::OnSwitched(bool enabled) {
  Event<>& phase = Loop::Current().In(Phase::Animation);
  if (!enabled) {
    phase.Remove(_running);
    return;
  }
  Begin();
  _running = phase.Add(this, &Animator::Step);
}

void Animator::Begin() {
  _triggers.clear();
  // Floats are reset only when the data changes, so they survive disabling and enabling. The state
  // becomes -1 because the old index has no meaning in the new data.
  if (_activeData != data) {
    _activeData = data;
    _motion = {};
    _floats.clear();
    _state = -1;
    if (_activeData)
      for (const auto& number : _activeData->Floats) _floats.push_back(number.Value);
  }
  if (!_activeData || _activeData->States.empty()) return;
  _motion.Take(GetObject(), _activeData->Paths);
  Enter(0);
}

// Entering the current state again also restarts its clip. The counter lets Call notice this,
// which comparing state indices would not.
void Animator::Enter(int state) {
  if (_state >= 0 && _activeData->States[_state].Clip >= 0)
    _motion.Release(_activeData->Clips[_activeData->States[_state].Clip]);
  _state = state;
  _time = -1;
  ++_stateChanges;
}

void Animator::SetFloat(std::string_view name, float value) {
  // Loads the floats of newly assigned data, so a value can be set before the component is
  // enabled. Enabling it with the same data keeps that value.
  if (_activeData != data) Begin();
  const int index = IndexOf(_activeData.get(), name);
  if (index < 0)
    Log::Error("Animator {} has no float {}", _activeData ? _activeData->Name : "without a file", name);
  else
    _floats[index] = value;
}

float Animator::GetFloat(std::string_view name) const {
  const int index = IndexOf(_activeData.get(), name);
  return index < 0 ? 0 : _floats[index];
}

void Animator::SetTrigger(std::string_view name) { _triggers.emplace_back(name); }

std::string_view Animator::State() const { return _state < 0 ? std::string_view() : _activeData->States[_state].Name; }

// Takes at most one transition. The order of the state's transitions decides, not the order in
// which triggers were set, and triggers without a match stay set.
void Animator::ConsumeTriggers() {
  for (const auto& transition : _activeData->States[_state].On) {
    const auto trigger = std::find(_triggers.begin(), _triggers.end(), transition.Trigger);
    if (trigger == _triggers.end()) continue;
    _triggers.erase(trigger);
    Enter(transition.State);
    return;
  }
}

// Fires the events after `from`, up to and including `to`. Returns false if one changed the state or disabled this.
bool Animator::Call(double from, double to) {
  // Keeps the event list alive if a handler makes the animator switch to other data.
  const auto kept = _activeData;
  const Ref<Component> self = this;
  const std::uint32_t stateChanges = _stateChanges;
  for (const AnimationEvent& event : kept->Clips[kept->States[_state].Clip].Events) {
    // Both limits are shifted by the same tolerance, so adjoining intervals neither skip nor
    // repeat an event. One at 0.5 fires in the step from 0.4 to 0.5 and not in the step that
    // starts at 0.5.
    if (event.Time <= from + ClipTolerance || event.Time > to + ClipTolerance) continue;
    CallOperation(GetObject(), event.Name);
    // The reference is tested first, because members may be read only if the component still
    // exists.
    if (!self || !IsEnabled() || _stateChanges != stateChanges) return false;
  }
  return true;
}

void Animator::Step() {
  if (_state < 0) return;
  ConsumeTriggers();
  double seconds = double{Time::Delta()} * speed;
  // The number of transitions per step is limited, so that states of zero length cannot loop for ever.
  for (std::size_t i = 0; i <= _activeData->States.size(); ++i) {
    const AnimatorData::State& state = _activeData->States[_state];
    if (state.Clip < 0) return;
    const AnimationClip& clip = _activeData->Clips[state.Clip];
    const double rate = state.Speed * (state.Times.empty() ? 1 : GetFloat(state.Times));
    // The start of -1 lets events at time 0 fire, but must not count as elapsed time, hence the
    // maximum.
    double from = _time, to = std::max(_time, 0.0) + seconds * rate;
    // Fires the events of each completed pass. With a duration of 1, going from 0.9 by 0.3 fires
    // up to 1, then from the start up to 0.2. A clip of zero length is excluded, as it would never
    // leave the loop.
    while (to >= clip.Duration - ClipTolerance && clip.Loops && state.Then < 0 && clip.Duration > ClipTolerance) {
      if (!Call(from, clip.Duration)) return;
      from = -1;
      to = std::max(0.0, to - clip.Duration);
    }
    const bool isEnd = to >= clip.Duration - ClipTolerance;
    _time = isEnd ? clip.Duration : to;
    // The pose is set before the events are called, so handlers see the objects where the clip has
    // put them.
    _motion.Apply(clip, static_cast<float>(_time));
    if (!Call(from, _time) || !isEnd || state.Then < 0) return;
    // Converts the excess clip time back to seconds, since the next state has its own rate. At
    // rate 2, an excess of 0.4 leaves 0.2 seconds.
    seconds = rate > 0 ? std::max(0.0, to - clip.Duration) / rate : 0;
    Enter(state.Then);
  }
}

}  // namespace Engine
