#include "engine/assets/RegisterComponent.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

namespace {

// Turns its object clockwise for as long as it is shown.
class Spin : public Component {
 public:
  float seconds = 10;  // for a full turn

  void OnFrame() override {
    _angle = std::fmod(_angle - 360 * Time::Delta() / seconds, 360.0f);
    GetTransform().SetLocalAngle(_angle);
  }

 private:
  float _angle = 0;
  BOOST_DESCRIBE_CLASS(Spin, (Component), (seconds), (), ())
};
ENGINE_COMPONENT(Spin);

}  // namespace
