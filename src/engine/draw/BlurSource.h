#pragma once
#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

namespace Engine {

// Beside a camera: keeps a blurred picture of what has been drawn once that camera is done. Materials with the look
// "Translucent" show it. The last picture stays when the source is switched off.
class BlurSource : public Component {
 public:
  float maxUpdateRate = 0;  // most pictures a second; 0: none
  float strength = 1;       // less leaves more to be seen; 0: all

  // Whether the next frame has to be drawn for its sake.
  bool IsDue() const;
  void MarkTaken();

 protected:
  void OnSwitched(bool enabled) override;

 private:
  double _taken = -1e9;
  BOOST_DESCRIBE_CLASS(BlurSource, (Component), (maxUpdateRate, strength), (), ())
};

}  // namespace Engine
