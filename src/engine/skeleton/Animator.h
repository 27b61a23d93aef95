#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/skeleton/AnimatorData.h"
#include "engine/skeleton/ObjectMotion.h"

namespace Engine {

// A state machine that moves the objects below its own. The events of its clips call operations of that name on the
// components beside it. Switched on again it begins anew.
class Animator : public Component {
 public:
  std::shared_ptr<const AnimatorData> data;
  float speed = 1;

  void SetFloat(std::string_view name, float value);
  float GetFloat(std::string_view name) const;
  // Waits until a state takes it.
  void SetTrigger(std::string_view name);
  std::string_view State() const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  void Begin();
  void Enter(int state);
  void Step();
  void TakeTriggers();
  bool Call(double from, double to);

  std::shared_ptr<const AnimatorData> _used;
  ObjectMotion _motion;
  std::vector<float> _floats;
  std::vector<std::string> _triggers;
  Subscription _running;
  int _state = -1;
  std::uint32_t _entered = 0;  // counts the states
  double _time = -1;           // before its first step

  BOOST_DESCRIBE_CLASS(Animator, (Component), (data, speed), (), ())
};

// Calls the operation on the components of an object that have it; one that none has is logged.
void CallOperation(Object& object, const std::string& name);

}  // namespace Engine
