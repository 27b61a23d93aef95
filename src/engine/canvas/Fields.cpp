// Registers the canvas components and tween kinds for use in templates.
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/Grid.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/canvas/RectMask.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/SizeToContent.h"
#include "engine/canvas/TextField.h"
#include "engine/canvas/Toggle.h"
#include "engine/tween/TweenKind.h"

namespace Engine {

// Graphic and Layout are not in this list: they have pure virtual methods, so no object could hold
// a component of exactly that type.
ENGINE_COMPONENT(Button);
ENGINE_COMPONENT(Canvas);
ENGINE_COMPONENT(CanvasGroup);
ENGINE_COMPONENT(CutOut);
ENGINE_COMPONENT(CutOutLayer);
ENGINE_COMPONENT(CutOutTouchFilter);
ENGINE_COMPONENT(Grid);
ENGINE_COMPONENT(Image);
ENGINE_COMPONENT(RawImage);
ENGINE_COMPONENT(RectMask);
ENGINE_COMPONENT(ScrollView);
ENGINE_COMPONENT(SizeToContent);
ENGINE_COMPONENT(Stack);
ENGINE_COMPONENT(TextField);
ENGINE_COMPONENT(Toggle);

namespace {

// Throws if the object has no such component.
template <class T>
T& RequiredComponent(const Object& object) {
  // Ref turns a missing component into an exception; dereferencing the null pointer from Get
  // directly would be undefined behaviour.
  return *Ref<T>(object.Get<T>());
}

// Each entry reads the target value as the type its tween needs, such as a float for fades and a
// Vec2 for anchors, so templates must supply a matching value.
const TweenKind::Add kinds[] = {
    {"FadeGroup",
     [](Object& object, const TweenValue& to, float seconds) {
       return Tweens::Fade(RequiredComponent<CanvasGroup>(object), to.As<float>(), seconds);
     }},
    {"FadeGraphic",
     [](Object& object, const TweenValue& to, float seconds) {
       // The search is by base class, so an Image or another graphic on the object will do.
       return Tweens::Fade(RequiredComponent<Graphic>(object), to.As<float>(), seconds);
     }},
    {"TintGraphic",
     [](Object& object, const TweenValue& to, float seconds) {
       return Tweens::Tint(RequiredComponent<Graphic>(object), to.As<Color>(), seconds);
     }},
    {"Anchor", [](Object& object, const TweenValue& to,
                  float seconds) { return Tweens::Anchor(object.GetRect(), to.As<Vec2>(), seconds); }},
};

}  // namespace

}  // namespace Engine
