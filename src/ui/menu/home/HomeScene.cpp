#include "engine/canvas/Image.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/Names.h"

namespace {

// The picture behind the home page. It grows to cover a tall window, and shows the town while no scene is loaded.
class HomeScene : public Component {
 public:
  Ref<Engine::Image> sceneBackground;
  Ref<Object> town;

  void OnLate() override {
    const bool hasScene = static_cast<bool>(sceneBackground->sprite);
    sceneBackground->SetOn(hasScene);
    town->SetActive(!hasScene);
    const float scale = std::max(1.0f, GetObject().Parent()->GetRect().Height() / GetObject().GetRect().Height());
    if (scale != GetTransform().LocalScale().x) GetTransform().SetLocalScale(scale);
  }

  BOOST_DESCRIBE_CLASS(HomeScene, (Component), (sceneBackground, town), (), ())
};
ENGINE_COMPONENT(HomeScene);

}  // namespace
