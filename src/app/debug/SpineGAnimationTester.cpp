#include "engine/assets/RegisterComponent.h"
#include "engine/input/Touches.h"
#include "engine/skeleton/SkeletonGraphic.h"
#include "foundation/Names.h"

// A developer's tool for a UI skeleton: the key G plays its first animation, and H stops it.
class SpineGAnimationTester : public Component {
 public:
  Ref<Engine::SkeletonGraphic> skeletonGraphic;
  std::string animToPlay;

  void OnStarted() override {
    if (!skeletonGraphic->data) return;
    for (const Engine::AnimationClip& clip : skeletonGraphic->data->Clips) Log::Info("{}", clip.Name);
    if (!skeletonGraphic->data->Clips.empty()) animToPlay = skeletonGraphic->data->Clips.front().Name;
    skeletonGraphic->Ended.Add(this, [this] {
      if (!skeletonGraphic->Current()) Hide();  // not when G has only restarted it
    });
  }

  void OnFrame() override {
    const Engine::Touches& keys = Engine::Touches::Current();
    if (keys.WasPressed(Engine::Key::G)) {
      skeletonGraphic->GetObject().SetActive(true);
      skeletonGraphic->Play(animToPlay, true);
    } else if (keys.WasPressed(Engine::Key::H)) {
      skeletonGraphic->Play(animToPlay, false);
      Hide();
    }
  }

 private:
  void Hide() {
    skeletonGraphic->ClearTracks();
    skeletonGraphic->GetObject().SetActive(false);
  }

  BOOST_DESCRIBE_CLASS(SpineGAnimationTester, (Component), (skeletonGraphic, animToPlay), (), ())
};
ENGINE_COMPONENT(SpineGAnimationTester);
