#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

namespace Engine {

// Add this to a camera's object to capture a blurred copy of the screen after that camera has drawn. Materials with the
// look "Translucent" show it. The last capture is kept when the component is disabled.
class BlurSource : public Component {
 public:
  float maxUpdateRate = 0;  // captures per second; 0 means never
  float strength = 1;       // lower values blur less; 0 does not blur

  // Whether a copy was taken since it was switched on. Without a window there is nothing to wait for.
  bool HasCopy() const;
  // Returns whether a new capture is due, in which case the frame must be drawn.
  bool IsDue() const;
  void MarkTaken();

 protected:
  void OnSwitched(bool enabled) override;

 private:
  double _taken = -1e9;
  BOOST_DESCRIBE_CLASS(BlurSource, (Component), (maxUpdateRate, strength), (), ())
};

}  // namespace Engine
