/*
 * Advances a clip's time in the animation phase, poses the objects, then calls the operations of
 * the events just passed. Play subscribes Step and Stop removes it.
 */
#include "engine/skeleton/Timeline.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "engine/skeleton/Animator.h"

namespace Engine {

ENGINE_COMPONENT(Timeline);

float Timeline::Duration() const { return Clip() ? Clip()->Duration : 0; }

void Timeline::Play() {
  if (IsPlaying() || !Clip() || !IsEnabled()) return;
  if (_time >= Duration()) SetTime(0);
  _running = Loop::Current().In(Phase::Animation).Add(this, &Timeline::Step);
}

void Timeline::Stop() {
  if (IsPlaying()) Loop::Current().In(Phase::Animation).Remove(_running);
  _running = {};
}

void Timeline::OnSwitched(bool enabled) {
  if (!enabled) Stop();
}

void Timeline::SetTime(float seconds) {
  _time = std::clamp(seconds, 0.0f, Duration());
  if (!Clip()) return;
  _motion.Take(GetObject(), data->Paths);
  _motion.Apply(*Clip(), GetTime());
}

void Timeline::Step() {
  // Events count when from < time <= to, so starting at -1 lets an event at time 0 fire on the
  // first step.
  const double from = _time > 0 ? _time : -1;
  SetTime(static_cast<float>(_time + Time::Delta()));
  const bool isEnd = _time >= Duration() - 1e-5;
  if (isEnd) Stop();
  // An operation may replace data or destroy this component, so the events are kept alive and self
  // is checked after each one.
  const auto kept = data;
  const Ref<Component> self = this;
  const double to = _time;
  for (const AnimationEvent& event : kept->Clips[0].Events) {
    if (event.Time > from && event.Time <= to) CallOperation(GetObject(), event.Name);
    if (!self) return;
  }
  if (isEnd) Ended.Raise();
}

}  // namespace Engine
