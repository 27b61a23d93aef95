// Checks that any template builds a tree that can be copied, run and destroyed.
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/TemplateBuilder.h"
#include "engine/assets/Templates.h"
#include "engine/base/Log.h"

using namespace Engine;

namespace {

// A component with plain fields, references alone and in containers, and an event, so that a
// template can fill each of these. Take and Forget are described as well, which gives the event
// methods to call.
class FuzzPart : public Component {
 public:
  int number = 1;
  std::string text;
  Color color;
  Ref<Object> object;
  std::vector<Ref<FuzzPart>> parts;
  std::map<std::string, Ref<Component>> named;
  BoundEvent<int> onNumber;
  void Take(int value) { number = value; }
  void Forget() { number = 0; }
  void OnFrame() override {
    onNumber.Raise(number);
    if (object) text = object->Name();
    // Parts may refer to each other or to themselves, so the count wraps: 999 becomes 0.
    for (const Ref<FuzzPart>& part : parts)
      if (part) ++part->number %= 1000;
  }
  BOOST_DESCRIBE_CLASS(FuzzPart, (Component), (number, text, color, object, parts, named, onNumber, Take, Forget), (),
                       ())
};
ENGINE_COMPONENT(FuzzPart);

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static Loop loop;
  Log::SetConsole(false);
  Time::UseSteppedClock({});
  JsonValue json;
  std::string error;
  if (!ParseJson({reinterpret_cast<const char*>(data), size}, json, error)) return -1;
  TemplateBuilder builder(Templates::Current(), "fuzz");
  const std::unique_ptr<Object> prototype = builder.Build(json);
  // The fields are filled once the whole tree exists, as a reference may point to a part that is
  // built later.
  builder.FillFields();
  Object& copy = prototype->Copy();
  loop.Step(0.1f);
  // One copy is destroyed at once and the other by a request, with a step after it to carry that
  // out.
  copy.Copy().DestroyNow();
  copy.Destroy();
  loop.Step(0.1f);
  return 0;
}
