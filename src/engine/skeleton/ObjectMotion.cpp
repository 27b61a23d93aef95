/*
 * Animates objects by combining a clip's values with the state that Take recorded for each object.
 * Apply samples the clip into the targets' Values, lets Place write transforms and tints, and then
 * sets sprites; Release does the same with neutral values and the recorded sprites. Clips address
 * targets by index, so the paths given to Take must be in the order that those indices assume.
 */
#include "engine/skeleton/ObjectMotion.h"

#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/draw/SpriteRenderer.h"

namespace Engine {

namespace {
// The tint and sprite fields of an object's renderer or graphic.
struct Visual {
  Color* Tint = nullptr;
  Engine::Sprite* Sprite = nullptr;
};

Visual VisualOf(const Object& object) {
  if (auto* renderer = object.Get<SpriteRenderer>()) return {&renderer->color, &renderer->sprite};
  if (auto* image = object.Get<Image>()) return {&image->color, &image->sprite};
  if (auto* graphic = object.Get<Graphic>()) return {&graphic->color, nullptr};
  return {};
}

// Relies on the enum listing the colour channels last, starting with Red.
bool IsColorChannel(Channel channel) { return channel >= Channel::Red; }
}  // namespace

void ObjectMotion::Take(Object& root, const std::vector<std::string>& paths) {
  if (!_targets.empty()) return;
  for (const std::string& path : paths) {
    // The entry is added before the lookup, so a missing object leaves an empty slot and the later
    // indices still match.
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
    const Visual visual = VisualOf(*object);
    if (visual.Tint) target.Tint = *visual.Tint;
    if (visual.Sprite) target.Sprite = *visual.Sprite;
  }
}

void ObjectMotion::Apply(const AnimationClip& clip, float time) {
  // Values outlive the call: a channel that this clip does not move keeps what an earlier clip
  // left there.
  for (const auto& move : clip.Moves) _targets[move.Target].Values[static_cast<int>(move.What)] = move.Keys.At(time);
  Place(clip);
  for (const auto& picture : clip.Pictures) {
    const Ref<Object>& object = _targets[picture.Target].What;
    const Visual visual = object ? VisualOf(*object) : Visual();
    if (!visual.Sprite) continue;
    const std::string& name = picture.At(time).Picture;
    if (name.empty())
      *visual.Sprite = _targets[picture.Target].Sprite;
    else if (visual.Sprite->Name() != name)
      *visual.Sprite = Sprite::Find(name);
  }
}

void ObjectMotion::Release(const AnimationClip& clip) {
  for (const auto& move : clip.Moves)
    _targets[move.Target].Values[static_cast<int>(move.What)] = NeutralChannels[static_cast<int>(move.What)];
  Place(clip);
  for (const auto& picture : clip.Pictures) {
    const Target& target = _targets[picture.Target];
    const Visual visual = target.What ? VisualOf(*target.What) : Visual();
    if (visual.Sprite) *visual.Sprite = target.Sprite;
  }
}

// Updates each object once, however many of its channels are animated.
void ObjectMotion::Place(const AnimationClip& clip) {
  for (std::size_t i = 0; i < clip.Moves.size(); ++i) {
    const int index = clip.Moves[i].Target;
    const Target& target = _targets[index];
    // Only adjacent moves are compared, so the single update depends on the clip keeping a
    // target's moves together.
    if (!target.What || (i > 0 && clip.Moves[i - 1].Target == index)) continue;
    // A clip that only tints must not write the transform, and one that only moves must not write
    // the tint.
    bool moves = false, tints = false;
    for (const auto& move : clip.Moves)
      if (move.Target == index) (IsColorChannel(move.What) ? tints : moves) = true;
    const auto value = [&](Channel channel) { return target.Values[static_cast<int>(channel)]; };
    using enum Channel;
    if (moves) {
      // Width and height change inversely, which keeps the area: squash 0.25 gives 1.25 wide and
      // 0.8 high, -0.25 gives 0.8 wide and 1.25 high.
      const float squash = value(Squash), wide = squash < 0 ? 1 / (1 - squash) : 1 + squash;
      Transform& place = target.What->GetTransform();
      place.SetLocalPosition(target.Position + Vec3(value(X), value(Y)));
      place.SetLocalAngle(target.Angle + value(Turn));
      place.SetLocalScale(target.Scale * Vec3(value(ScaleX) * wide, value(ScaleY) / wide, 1));
    }
    if (tints)
      if (Color* tint = VisualOf(*target.What).Tint)
        *tint = target.Tint * Color{value(Red), value(Green), value(Blue), value(Alpha)};
  }
}

}  // namespace Engine
