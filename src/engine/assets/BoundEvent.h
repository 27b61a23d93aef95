#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/objects/Component.h"

namespace Engine {

struct RecordOperation;

// An event that a template can bind to methods of components in its tree. A copy of the event calls the copied
// components; listeners that were added in code are not copied.
template <class... Args>
class BoundEvent : public Event<Args...> {
 public:
  // A bound method takes either the event's arguments or none.
  using Call = void (*)(Component& component, const std::remove_cvref_t<Args>&... args);
  using PlainCall = void (*)(Component& component);

  BoundEvent() = default;
  BoundEvent(const BoundEvent& other) : Event<Args...>(), _bindings(other._bindings) { Listen(); }
  BoundEvent& operator=(const BoundEvent& other) {
    _bindings = other._bindings;
    Listen();
    return *this;
  }

  void Bind(Component& component, Call call, PlainCall plain = nullptr) {
    _bindings.push_back({&component, call, plain});
    Listen();
  }
  void Unbind() {
    _bindings.clear();
    this->Clear();
  }
  template <class Map>
  void PointInto(const Map& map) {
    for (Binding& binding : _bindings) binding.Target = map.Of(binding.Target.Get());
    Listen();
  }

 private:
  struct Binding {
    Ref<Component> Target;
    Call Full;
    PlainCall Plain;
  };

  void Listen() {
    this->Clear();
    for (const Binding& binding : _bindings) {
      Component* target = binding.Target.Get();
      if (target && binding.Full)
        this->Add(target, [target, call = binding.Full](Passed<Args>... args) { call(*target, args...); });
      else if (target)
        this->Add(target, [target, call = binding.Plain](Passed<Args>...) { call(*target); });
    }
  }

  std::vector<Binding> _bindings;
};

}  // namespace Engine
