#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/skeleton/AnimatorData.h"
#include "engine/skeleton/ObjectMotion.h"

namespace Engine {

// Plays the first clip of an animator file once on the objects below it, under the control of code.
class Timeline : public Component {
 public:
  std::shared_ptr<const AnimatorData> data;

  void Play();  // resumes, or restarts if it has ended
  void Stop();
  void SetTime(float seconds);
  float GetTime() const { return static_cast<float>(_time); }
  float Duration() const;
  bool IsPlaying() const { return _running.Id != 0; }
  Event<> Ended;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  const AnimationClip* Clip() const { return data && !data->Clips.empty() ? &data->Clips[0] : nullptr; }
  void Step();

  ObjectMotion _motion;
  Subscription _running;
  double _time = 0;

  BOOST_DESCRIBE_CLASS(Timeline, (Component), (data), (), ())
};

}  // namespace Engine
