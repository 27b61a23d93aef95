#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

namespace {

// Scales a full-screen picture up until it covers the height of its parent, for very tall windows.
class CoverParentHeight : public Component {
 public:
  void OnLate() override {
    const float scale = std::max(1.0f, GetObject().Parent()->GetRect().Height() / GetObject().GetRect().Height());
    if (scale != GetTransform().LocalScale().x) GetTransform().SetLocalScale(scale);
  }

  BOOST_DESCRIBE_CLASS(CoverParentHeight, (Component), (), (), ())
};
ENGINE_COMPONENT(CoverParentHeight);

}  // namespace
