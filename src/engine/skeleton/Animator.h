#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/skeleton/AnimatorData.h"
#include "engine/skeleton/ObjectMotion.h"

namespace Engine {

// An animation state machine that moves the objects below its own. A clip event calls the method of that name on a
// component of the same object. It restarts when it is enabled again.
class Animator : public Component {
 public:
  std::shared_ptr<const AnimatorData> data;
  float speed = 1;

  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;
  // The trigger stays set until a transition consumes it.
  void SetTrigger(std::string_view name);
  std::string_view State() const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  void Begin();
  void Enter(int state);
  void Step();
  void ConsumeTriggers();
  bool Call(double from, double to);

  std::shared_ptr<const AnimatorData> _activeData;
  ObjectMotion _motion;
  std::vector<float> _floats;
  std::vector<std::string> _triggers;
  Subscription _running;
  int _state = -1;
  std::uint32_t _stateChanges = 0;  // counts state changes
  double _time = -1;                // -1 before the state's first step

  BOOST_DESCRIBE_CLASS(Animator, (Component), (data, speed), (), ())
};

// Calls the named operation on the first component of the object that has it. Logs an error if none has.
void CallOperation(Object& object, const std::string& name);

}  // namespace Engine
