#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/RectTransform.h"

namespace Engine {

// Cuts off what its children show or offer to touches outside its rectangle. It may be resized while it is shown.
class RectMask : public Component {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }

 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(RectMask, (Component), (), (), ())
};

}  // namespace Engine
