/*
 * Turns setup values, clips and a skin into textured meshes. Show, SetSkin, Apply, Release and the
 * Rest methods write only inputs to the bones and mark the results stale through Change. BonePlace
 * and Parts compute on request: transforms and tints pass down the tree first, then visible bones
 * become quads in draw order. Show comes first, because it creates the bones that clips index and
 * drops the former skin.
 */
#include "engine/skeleton/SkeletonPose.h"

#include <algorithm>

namespace Engine {

namespace {
float Of(const ChannelValues& values, Channel channel) { return values[static_cast<int>(channel)]; }

// Returns a bone's transform relative to its parent. A squash keeps the area: a wider bone gets lower.
SkeletonPose::Place PlaceOf(const ChannelValues& values, Vec2 pivot) {
  using enum Channel;
  const float squash = Of(values, Squash);
  // A squash of 1 gives width 2 and height 1/2, and -1 gives the reverse. Dividing for negative
  // values keeps the factor above 0, so the division by it below is defined.
  const float wide = squash < 0 ? 1 / (1 - squash) : 1 + squash;
  const float turn = Of(values, Turn) * DegreesToRadians, lean = turn - Of(values, Shear) * DegreesToRadians;
  const float width = Of(values, ScaleX) * wide, height = Of(values, ScaleY) / wide;
  return {Vec2(std::cos(turn), std::sin(turn)) * width, Vec2(-std::sin(lean), std::cos(lean)) * height,
          pivot + Vec2(Of(values, X), Of(values, Y))};
}

// The result applies b first and then a, so a parent stands on the left. The axes of b are
// directions and ignore a's origin, while b's origin is mapped as a point.
SkeletonPose::Place operator*(const SkeletonPose::Place& a, const SkeletonPose::Place& b) {
  return {a.X * b.X.x + a.Y * b.X.y, a.X * b.Y.x + a.Y * b.Y.y, a.Point(b.Origin)};
}
}  // namespace

void SkeletonPose::Show(std::shared_ptr<const SkeletonData> data) {
  _data = std::move(data);
  _skin = nullptr;
  _bones.assign(_data ? _data->Bones.size() : 0, {});
  RestBones();
  RestPictures();
}

void SkeletonPose::SetSkin(const SkeletonData::Skin& skin) {
  _skin = &skin;
  // The same picture name may lead to another sprite in the new skin, so the remembered lookups
  // are dropped.
  for (Bone& bone : _bones) bone.Found = nullptr;
  Change();
}

void SkeletonPose::RestBones() {
  for (std::size_t i = 0; i < _bones.size(); ++i) {
    const ChannelValues& rest = _data->Bones[i].Rest;
    // Copies only the channels before Red. The colors from Red onwards are reset by RestPictures,
    // so movement and looks can be reset separately.
    std::copy_n(rest.begin(), static_cast<int>(Channel::Red), _bones[i].Values.begin());
  }
  Change();
}

void SkeletonPose::RestPictures() {
  for (std::size_t i = 0; i < _bones.size(); ++i) {
    const SkeletonData::Bone& bone = _data->Bones[i];
    std::copy(bone.Rest.begin() + static_cast<int>(Channel::Red), bone.Rest.end(),
              _bones[i].Values.begin() + static_cast<int>(Channel::Red));
    _bones[i].Picture = &bone.Picture;
    _bones[i].Order = bone.Order;
  }
  Change();
}

void SkeletonPose::Apply(const AnimationClip& clip, float time) {
  for (const auto& move : clip.Moves) _bones[move.Target].Values[static_cast<int>(move.What)] = move.Keys.At(time);
  // Keeps the address of the name, not a copy, so the string must outlive its use here. Release
  // points back to the setup picture.
  for (const auto& picture : clip.Pictures) _bones[picture.Target].Picture = &picture.At(time).Picture;
  for (const auto& order : clip.Orders) _bones[order.Target].Order = order.At(time).Order;
  Change();
}

void SkeletonPose::Release(const AnimationClip& clip) {
  const auto& rest = _data->Bones;
  for (const auto& move : clip.Moves) {
    const int channel = static_cast<int>(move.What);
    _bones[move.Target].Values[channel] = rest[move.Target].Rest[channel];
  }
  for (const auto& picture : clip.Pictures) _bones[picture.Target].Picture = &rest[picture.Target].Picture;
  for (const auto& order : clip.Orders) _bones[order.Target].Order = rest[order.Target].Order;
  Change();
}

void SkeletonPose::Change() {
  ++_changes;
  _isPlaced = _isBuilt = false;
}

void SkeletonPose::PlaceBones() {
  if (_isPlaced) return;
  _isPlaced = true;
  if (!_data) return;
  // Tree lists parents first, so a parent's At and Tint are already final when its children
  // multiply them in.
  for (const int i : _data->Tree) {
    const SkeletonData::Bone& rest = _data->Bones[i];
    Bone& bone = _bones[i];
    using enum Channel;
    const auto value = [&](Channel channel) { return Of(bone.Values, channel); };
    bone.At = PlaceOf(bone.Values, rest.Pivot);
    bone.Tint = {value(Red), value(Green), value(Blue), value(Alpha)};
    if (rest.Parent < 0) continue;
    bone.At = _bones[rest.Parent].At * bone.At;
    bone.Tint = _bones[rest.Parent].Tint * bone.Tint;
  }
}

const SkeletonPose::Place& SkeletonPose::BonePlace(int bone) {
  PlaceBones();
  return _bones.at(bone).At;
}

const Sprite& SkeletonPose::SpriteOf(Bone& bone) {
  // Compares addresses, not text: the sprite is looked up again only when the bone points to
  // another string or SetSkin has cleared Found.
  if (bone.Found == bone.Picture) return bone.Sprite;
  bone.Found = bone.Picture;
  const std::string* name = bone.Picture;
  // The chosen skin goes before the default one, and the first entry found ends the search even if
  // its name is empty, which hides the bone. If neither has an entry, the picture itself is the
  // atlas name. Skins must hold at least one skin.
  for (const SkeletonData::Skin* skin : {_skin, static_cast<const SkeletonData::Skin*>(&_data->Skins[0])}) {
    if (!skin) continue;
    const auto found = skin->Pictures.find(*name);
    if (found == skin->Pictures.end()) continue;
    name = &found->second;
    break;
  }
  bone.Sprite = name->empty() ? Sprite() : Sprite::Find(*name);
  return bone.Sprite;
}

void SkeletonPose::Add(Bone& bone, const SkeletonData::Bone& rest) {
  if (bone.Tint.a <= 0) return;
  const Sprite& sprite = SpriteOf(bone);
  if (!sprite) return;
  // Only neighbors in draw order share a part, since merging across another texture would change
  // what covers what. Textures A, A, B, A give three parts.
  if (_partCount == 0 || _parts[_partCount - 1].texture != sprite.GetTexture()) {
    if (_partCount == _parts.size()) _parts.emplace_back();
    _parts[_partCount].texture = sprite.GetTexture();
    _parts[_partCount++].mesh.Clear();
  }
  const Rect& drawn = sprite.Drawn();
  const Rect& uv = sprite.Coordinates();
  // Corners relative to the sprite's pivot: with width 100, pivot 0.5 and a drawn area from 10 to
  // 90, x runs from -40 to 40.
  Vec2 low = drawn.Min() - sprite.Pivot() * sprite.Size(), high = low + drawn.Size();
  // Negating both sides flips the picture around its pivot: -40 and 60 become 40 and -60, while
  // each corner keeps its texture coordinate.
  if (rest.IsMirrored) low.x = -low.x, high.x = -high.x;
  low += rest.Sprite;
  high += rest.Sprite;
  const PackedColor color = bone.Tint;
  const auto corner = [&](float x, float y, float u, float v) { return Vertex{bone.At.Point({x, y}), {u, v}, color}; };
  _parts[_partCount - 1].mesh.AddQuad({corner(low.x, low.y, uv.x, uv.y), corner(low.x, high.y, uv.x, uv.y + uv.height),
                                       corner(high.x, high.y, uv.x + uv.width, uv.y + uv.height),
                                       corner(high.x, low.y, uv.x + uv.width, uv.y)});
}

std::span<const SkeletonPose::Part> SkeletonPose::Parts() {
  if (!_isBuilt) Build();
  // The span points into _parts, so its contents last only until the next build.
  return {_parts.data(), _partCount};
}

void SkeletonPose::Build() {
  _isBuilt = true;
  _partCount = 0;
  PlaceBones();
  _order.resize(_bones.size());
  // Starts from the file's order, and the strict comparison below leaves bones with an equal Order
  // in that sequence.
  for (std::size_t i = 0; i < _order.size(); ++i) _order[i] = static_cast<int>(i);
  // Insertion sort: there are few bones, and they are mostly sorted already.
  for (std::size_t i = 1; i < _order.size(); ++i)
    for (std::size_t j = i; j > 0 && _bones[_order[j]].Order < _bones[_order[j - 1]].Order; --j)
      std::swap(_order[j], _order[j - 1]);
  for (const int i : _order) Add(_bones[i], _data->Bones[i]);
}

}  // namespace Engine
