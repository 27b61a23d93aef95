#include "engine/skeleton/ObjectMotion.h"

#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/draw/SpriteRenderer.h"

namespace Engine {

namespace {
// What shows a sprite, in the world or on a canvas.
struct Shown {
  Color* Tint = nullptr;
  Engine::Sprite* Sprite = nullptr;
};

Shown ShownOf(const Object& object) {
  if (auto* renderer = object.Get<SpriteRenderer>()) return {&renderer->color, &renderer->sprite};
  if (auto* image = object.Get<Image>()) return {&image->color, &image->sprite};
  if (auto* graphic = object.Get<Graphic>()) return {&graphic->color, nullptr};
  return {};
}

bool IsLook(Channel channel) { return channel >= Channel::Red; }
}  // namespace

void ObjectMotion::Take(Object& root, const std::vector<std::string>& paths) {
  if (!_targets.empty()) return;
  for (const std::string& path : paths) {
    Target& target = _targets.emplace_back();
    Object* object = root.Find(path);
    if (!object) {
      Log::Error("{} has no {} to animate", root.Path(), path);
      continue;
    }
    target.What = object;
    target.Position = object->GetTransform().LocalPosition();
    target.Scale = object->GetTransform().LocalScale();
    target.Angle = object->GetTransform().LocalEuler().z;
    const Shown look = ShownOf(*object);
    if (look.Tint) target.Tint = *look.Tint;
    if (look.Sprite) target.Sprite = *look.Sprite;
  }
}

void ObjectMotion::Apply(const AnimationClip& clip, float time) {
  for (const auto& move : clip.Moves) _targets[move.Target].Values[static_cast<int>(move.What)] = move.Keys.At(time);
  Place(clip);
  for (const auto& picture : clip.Pictures) {
    const Ref<Object>& object = _targets[picture.Target].What;
    const Shown look = object ? ShownOf(*object) : Shown();
    if (!look.Sprite) continue;
    const std::string& name = picture.At(time).Picture;
    if (name.empty())
      *look.Sprite = _targets[picture.Target].Sprite;
    else if (look.Sprite->Name() != name)
      *look.Sprite = Sprite::Find(name);
  }
}

void ObjectMotion::Release(const AnimationClip& clip) {
  for (const auto& move : clip.Moves)
    _targets[move.Target].Values[static_cast<int>(move.What)] = NeutralChannels[static_cast<int>(move.What)];
  Place(clip);
  for (const auto& picture : clip.Pictures) {
    const Target& target = _targets[picture.Target];
    const Shown look = target.What ? ShownOf(*target.What) : Shown();
    if (look.Sprite) *look.Sprite = target.Sprite;
  }
}

// Each object once, whatever many of its values move.
void ObjectMotion::Place(const AnimationClip& clip) {
  for (std::size_t i = 0; i < clip.Moves.size(); ++i) {
    const int index = clip.Moves[i].Target;
    const Target& target = _targets[index];
    if (!target.What || (i > 0 && clip.Moves[i - 1].Target == index)) continue;
    bool moves = false, tints = false;
    for (const auto& move : clip.Moves)
      if (move.Target == index) (IsLook(move.What) ? tints : moves) = true;
    const auto value = [&](Channel channel) { return target.Values[static_cast<int>(channel)]; };
    using enum Channel;
    if (moves) {
      const float squash = value(Squash), wide = squash < 0 ? 1 / (1 - squash) : 1 + squash;
      Transform& place = target.What->GetTransform();
      place.SetLocalPosition(target.Position + Vec3(value(X), value(Y)));
      place.SetLocalAngle(target.Angle + value(Turn));
      place.SetLocalScale(target.Scale * Vec3(value(ScaleX) * wide, value(ScaleY) / wide, 1));
    }
    if (tints)
      if (Color* tint = ShownOf(*target.What).Tint)
        *tint = target.Tint * Color{value(Red), value(Green), value(Blue), value(Alpha)};
  }
}

}  // namespace Engine
