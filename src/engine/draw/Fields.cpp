// JSON support for sprites, materials and layer sets, and the registration of renderers for use in templates.
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/BlurSource.h"
#include "engine/draw/Camera.h"
#include "engine/draw/DrawTweens.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/TrailRenderer.h"
#include "engine/tween/TweenKind.h"

namespace Engine {

// Stores sprites and materials in JSON by name and layer sets as lists of layer numbers. A null
// stands for no sprite or material in both directions, and an unknown name or a value of the wrong
// kind is refused through the reader. The rest registers the components and adds two kinds of
// tween, which look up an object's SpriteRenderer and pass it to the functions in DrawTweens.h.
void JsonOf<Sprite>::Read(const JsonValue& from, Sprite& into, JsonReader& reader) {
  into = {};
  if (from.IsNull()) return;
  // The next line dereferences the text, so this relies on Refuse not returning.
  if (!from.IsText()) reader.Refuse(from, "the name of a sprite");
  if (from.AsText()->empty()) return;
  if (!Sprite::Exists(*from.AsText())) reader.Refuse(from, "the name of a sprite");
  into = Sprite::Find(*from.AsText());
}
JsonValue JsonOf<Sprite>::Write(const Sprite& value, JsonWriter&) { return value ? JsonValue(value.Name()) : nullptr; }

void JsonOf<std::shared_ptr<Material>>::Read(const JsonValue& from, std::shared_ptr<Material>& into,
                                             JsonReader& reader) {
  into = nullptr;
  if (from.IsNull()) return;
  // The kind is tested first, so the name is looked up only for text. Empty text has no special
  // meaning here, unlike for a sprite.
  if (!from.IsText() || !Material::Exists(*from.AsText())) reader.Refuse(from, "the name of a material");
  into = Material::Find(*from.AsText());
}
JsonValue JsonOf<std::shared_ptr<Material>>::Write(const std::shared_ptr<Material>& value, JsonWriter&) {
  return value ? JsonValue(value->Name()) : nullptr;
}

void JsonOf<LayerSet>::Read(const JsonValue& from, LayerSet& into, JsonReader& reader) {
  std::vector<int> layers;
  JsonOf<std::vector<int>>::Read(from, layers, reader);
  // The set is replaced only after the whole list has been read.
  into = {};
  for (const int layer : layers) into.Set(layer, true);
}
JsonValue JsonOf<LayerSet>::Write(LayerSet value, JsonWriter&) {
  JsonValue layers = JsonValue::EmptyList();
  // Layers are written in rising order and once each, so a list read as 3, 1, 3 is written as 1,
  // 3.
  for (int layer = 0; layer < 32; ++layer)
    if (value.Has(layer)) layers.Append(layer);
  return layers;
}

ENGINE_COMPONENT(Camera);
ENGINE_COMPONENT(BlurSource);
ENGINE_COMPONENT(SpriteRenderer);
ENGINE_COMPONENT(SpriteMask);
ENGINE_COMPONENT(MeshRenderer);
ENGINE_COMPONENT(LineRenderer);
ENGINE_COMPONENT(TrailRenderer);

namespace {

// This runs when a tween is created, so the object must have its SpriteRenderer by then.
SpriteRenderer& SpriteOf(const Object& object) { return *Ref<SpriteRenderer>(object.Get<SpriteRenderer>()); }

// Each entry decides how its target value is read: a number for the alpha, a Color for the tint.
const TweenKind::Add kinds[] = {
    {"FadeSprite", [](Object& object, const TweenValue& to,
                      float seconds) { return Tweens::Fade(SpriteOf(object), to.As<float>(), seconds); }},
    {"TintSprite", [](Object& object, const TweenValue& to,
                      float seconds) { return Tweens::Tint(SpriteOf(object), to.As<Color>(), seconds); }},
};

}  // namespace

}  // namespace Engine
