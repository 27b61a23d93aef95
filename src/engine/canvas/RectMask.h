#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/RectTransform.h"

namespace Engine {

// Clips the drawing and the touches of its descendants to its rectangle. It may be resized at any time.
class RectMask : public Component {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }

 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(RectMask, (Component), (), (), ())
};

}  // namespace Engine
