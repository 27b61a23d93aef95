/*
 * Collects sprites, meshes and quads as triangles in shared buffers and groups them into draw
 * calls. An item opened by BeginItem stays open while its vertices are filled in, and EndItem
 * later culls it, clips it and hands it to a call; whatever changes clips, renderers or segments
 * closes the open item first. Segments separate cameras, layers and blurs, and no call is shared
 * across them. A frame runs Clear, then for each camera BeginCamera, BeginRenderer before each
 * renderer's geometry, and EndCamera, and at the end Finish, which puts the indices in the order
 * of the calls.
 */
#include "engine/draw/DrawList.h"

#include "engine/base/BoundingBox.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Look.h"
#include "engine/draw/SpriteMask.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {

// These bound the work that CallFor does for one item. Reaching a limit costs at most an extra
// draw call and never changes the drawing order.
constexpr int MaxCallsSearched = 32;
constexpr int MaxItemsSearched = 256;

bool Contains(const Rect& outer, const Rect& inner) {
  return inner.x >= outer.x && inner.y >= outer.y && inner.x + inner.width <= outer.x + outer.width &&
         inner.y + inner.height <= outer.y + outer.height;
}
// Rectangles that don't meet give a size of zero, not a negative one: for x ranges 0 to 2 and 5 to
// 6, x is 5 and the width is max(0, 2 - 5) = 0.
Rect Intersection(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(0.0f, std::min(a.x + a.width, b.x + b.width) - x),
          std::max(0.0f, std::min(a.y + a.height, b.y + b.height) - y)};
}
Rect BoundingUnion(const Rect& a, const Rect& b) {
  const float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.x + a.width, b.x + b.width) - x, std::max(a.y + a.height, b.y + b.height) - y};
}

// A vertex with all its attributes, for clipping triangles.
struct Corner {
  Vertex Front;
  MoreUv More;
};

Corner Between(const Corner& a, const Corner& b, float part) {
  Corner c;
  c.Front.position = Lerp(a.Front.position, b.Front.position, part);
  c.Front.uv = Lerp(a.Front.uv, b.Front.uv, part);
  // The colors are unpacked for the interpolation and packed again afterwards.
  c.Front.color = PackedColor(Lerp(Color(a.Front.color), Color(b.Front.color), part));
  c.More = {Lerp(a.More.uv0zw, b.More.uv0zw, part), Lerp(a.More.uv1, b.More.uv1, part),
            Lerp(a.More.uv2, b.More.uv2, part), Lerp(a.More.uv3, b.More.uv3, part)};
  return c;
}

// Returns the signed distance of a point from one side of a rectangle, positive inside.
float Inside(const Rect& area, int side, Vec2 p) {
  switch (side) {
    case 0: return p.x - area.x;
    case 1: return area.x + area.width - p.x;
    case 2: return p.y - area.y;
    default: return area.y + area.height - p.y;
  }
}

const Material& MaskMaterial() {
  static const Material material(*Look::Find("Mask"), "Mask");
  return material;
}

}  // namespace

bool DrawList::RenderState::Matches(const RenderState& other) const {
  // Pictures are compared by address, but materials by LooksLike, so two separate material objects
  // can still share a call.
  return Picture == other.Picture && Mask == other.Mask && MaskSet == other.MaskSet && IsWide == other.IsWide &&
         UsedMaterial->LooksLike(*other.UsedMaterial);
}

bool DrawList::Shows(int layer) const { return _camera->Shows(layer); }

void DrawList::Add(const Sprite& sprite, const Matrix& place, Color color, const Material* material) {
  if (!sprite) return;
  Vertex* v = BeginItem(sprite.GetTexture().get(), material, 4);
  if (!v) return;
  const Rect rect = sprite.WorldRect(), uv = sprite.Coordinates();
  // The sprite's edges are carried through the matrix as vectors, so the quad follows any
  // rotation, scale or skew.
  const Vec2 origin = place.Point({rect.x, rect.y}), x = place.X * rect.width, y = place.Y * rect.height;
  const PackedColor packed = color;
  v[0] = {origin, {uv.x, uv.y}, packed};
  v[1] = {origin + y, {uv.x, uv.y + uv.height}, packed};
  v[2] = {origin + x + y, {uv.x + uv.width, uv.y + uv.height}, packed};
  v[3] = {origin + x, {uv.x + uv.width, uv.y}, packed};
  AddQuadIndices(1);
  // The unit corners are listed in the same order as v[0] to v[3]. They belong to the sprite's own
  // edges, so they turn with it.
  if (_state.UsedMaterial->GetLook().KnowsPlace)
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
      _more.push_back({{}, {corner.x, corner.y, 0, 0}, {}, {}});
}

void DrawList::Add(const Mesh& mesh, const Matrix& place, const Texture* texture, Color tint,
                   const Material* material) {
  if (mesh.IsEmpty()) return;
  Vertex* v = BeginItem(texture, material, static_cast<int>(mesh.vertices.size()));
  if (!v) return;
  const Vec2 x = place.X, y = place.Y, origin = place.Origin;
  const bool isTinted = tint != Color::White;
  for (const Vertex& from : mesh.vertices) {
    v->position = x * from.position.x + y * from.position.y + origin;
    v->uv = from.uv;
    v->color = isTinted ? PackedColor(Color(from.color) * tint) : from.color;
    ++v;
  }
  // A mesh counts its corners from zero. Adding _firstVertex makes them positions in the shared
  // buffer.
  for (const std::uint16_t corner : mesh.triangles)
    _indices.push_back(static_cast<std::uint32_t>(_firstVertex + corner));
  // Extra coordinates that come with the mesh win over computed ones, and they make the item wide
  // even if the look doesn't ask for it.
  if (mesh.more.size() == mesh.vertices.size()) {
    _more.assign(mesh.more.begin(), mesh.more.end());
    _state.IsWide = true;
  } else if (_state.UsedMaterial->GetLook().KnowsPlace) {
    // These bounds are in the mesh's own space, before the matrix, so the coordinates turn with
    // the mesh.
    const Rect bounds = mesh.Bounds();
    for (const Vertex& from : mesh.vertices)
      _more.push_back(
          {{},
           {(from.position.x - bounds.x) / bounds.width, (from.position.y - bounds.y) / bounds.height, 0, 0},
           {},
           {}});
  }
}

std::span<Vertex> DrawList::AddQuads(int count, const Texture* texture, const Material* material) {
  // The item stays open while the caller writes the corners. The span points into _vertices, so it
  // is valid only until the next call that can resize them.
  Vertex* v = count > 0 ? BeginItem(texture, material, count * 4) : nullptr;
  if (!v) return {};
  AddQuadIndices(count);
  return {v, static_cast<std::size_t>(count) * 4};
}

void DrawList::PushClip(const Rect& area) {
  // Clipping happens when an item ends, so the open item must end under the old clip. PopClip ends
  // it first for the same reason.
  EndItem();
  // Each entry already includes the ones below it, so EndItem needs only the last.
  _clips.push_back(_clips.empty() ? area : Intersection(_clips.back(), area));
}

void DrawList::PopClip() {
  EndItem();
  _clips.pop_back();
}

void DrawList::BeginLayer() { BeginSegment({Segment::LayerBegin, _camera}); }
void DrawList::EndLayer(float alpha) { BeginSegment({Segment::LayerEnd, _camera, alpha}); }

// Starts a new item. Returns null and adds nothing if the texture was freed.
Vertex* DrawList::BeginItem(const Texture* texture, const Material* material, int vertices) {
  EndItem();
  if (!material) material = Material::Plain().get();
  // The material's own texture takes precedence over the one passed in, and white is used if there
  // is neither.
  if (material->_texture) texture = material->_texture.get();
  if (!texture) texture = Texture::White().get();
  if (texture->IsFree()) return nullptr;
  _isOpen = true;
  _state = {texture, material, _masking, _maskSet, material->GetLook().KnowsPlace};
  _firstVertex = _vertices.size();
  _firstIndex = _indices.size();
  _more.clear();
  _vertices.resize(_firstVertex + static_cast<std::size_t>(vertices));
  return _vertices.data() + _firstVertex;
}

void DrawList::AddQuadIndices(int count) {
  // With _firstVertex 8, the first quad gives the triangles 8, 9, 10 and 8, 10, 11, and the next
  // quad starts at 12.
  auto corner = static_cast<std::uint32_t>(_firstVertex);
  for (int i = 0; i < count; ++i, corner += 4)
    _indices.insert(_indices.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
}

void DrawList::EndItem() {
  if (!_isOpen) return;
  _isOpen = false;
  BoundingBox box;
  for (std::size_t i = _firstVertex; i < _vertices.size(); ++i) box.Add(_vertices[i].position);
  Rect bounds = box.ToRect();
  // A clip is not cut to the camera's view, so the test below checks both. The view only culls
  // whole items; it never cuts triangles.
  const Rect& shown = _clips.empty() ? _view : _clips.back();
  if (!Overlap(bounds, shown) || !Overlap(bounds, _view)) {
    _vertices.resize(_firstVertex);
    _indices.resize(_firstIndex);
    return;
  }
  // Quads from AddQuads have no positions until the caller fills them, so their place coordinates
  // are made here. This must come before clipping, so that they span the whole item and not just
  // its visible part.
  if (_state.IsWide && _more.empty()) AddPlaceCoordinates(bounds);
  if (!_clips.empty() && !Contains(shown, bounds)) {
    ClipItem(shown);
    bounds = Intersection(bounds, shown);
  }
  if (_state.IsWide) {
    // Wide vertices live in their own buffer, so the indices move to it. The shift may wrap
    // around, and the unsigned addition wraps back: with 10 wide vertices and _firstVertex 40 it
    // stands for -30, and index 42 becomes 12.
    const auto shift = static_cast<std::uint32_t>(_wide.size() - _firstVertex);
    for (std::size_t i = _firstVertex; i < _vertices.size(); ++i)
      _wide.push_back({_vertices[i], _more[i - _firstVertex]});
    for (std::size_t i = _firstIndex; i < _indices.size(); ++i) _indices[i] += shift;
    _vertices.resize(_firstVertex);
  }
  // Clipping can remove every triangle even though the bounding box overlaps the clip.
  if (_indices.size() == _firstIndex) return;

  const int item = static_cast<int>(_items.size());
  _items.push_back(
      {bounds, static_cast<std::uint32_t>(_firstIndex), static_cast<std::uint32_t>(_indices.size() - _firstIndex), -1});
  Call& call = CallFor(_state, bounds);
  // A count of zero means that CallFor has just made this call. Otherwise the item is appended to
  // the call's linked list, which keeps the order of submission.
  if (call.ItemCount++ == 0) {
    call.FirstItem = item;
    call.Bounds = bounds;
  } else {
    _items[static_cast<std::size_t>(call.LastItem)].Next = item;
    call.Bounds = BoundingUnion(call.Bounds, bounds);
  }
  call.LastItem = item;
}

void DrawList::AddPlaceCoordinates(const Rect& bounds) {
  for (std::size_t i = _firstVertex; i < _vertices.size(); ++i) {
    const Vec2 p = _vertices[i].position;
    // For bounds from x = 2 to x = 6, a vertex at x = 3 gets (3 - 2) / 4 = 0.25.
    _more.push_back({{}, {(p.x - bounds.x) / bounds.width, (p.y - bounds.y) / bounds.height, 0, 0}, {}, {}});
  }
}

void DrawList::ClipItem(const Rect& area) {
  // The indices are rebuilt in place, so the old ones are copied out first.
  _unclipped.assign(_indices.begin() + static_cast<std::ptrdiff_t>(_firstIndex), _indices.end());
  _indices.resize(_firstIndex);
  // Cutting a convex polygon along one side adds at most one corner, so a triangle has at most 3 +
  // 4 = 7 after four sides.
  Corner corners[2][8];
  for (std::size_t t = 0; t + 2 < _unclipped.size(); t += 3) {
    int count = 3;
    bool isWhole = true;
    Corner* from = corners[0];
    Corner* to = corners[1];
    for (int i = 0; i < 3; ++i) {
      const std::size_t at = _unclipped[t + static_cast<std::size_t>(i)];
      from[i].Front = _vertices[at];
      if (_state.IsWide) from[i].More = _more[at - _firstVertex];
      for (int side = 0; side < 4; ++side) isWhole &= Inside(area, side, from[i].Front.position) >= 0;
    }
    // A triangle that lies fully inside keeps its shared vertices. Only cut triangles get new
    // ones.
    if (isWhole) {
      for (std::size_t i = 0; i < 3; ++i) _indices.push_back(_unclipped[t + i]);
      continue;
    }
    // Each pass cuts the polygon along one side of the area, and the two buffers then swap roles.
    for (int side = 0; side < 4 && count > 0; ++side) {
      int kept = 0;
      for (int i = 0; i < count; ++i) {
        const Corner &a = from[i], &b = from[(i + 1) % count];
        const float insideA = Inside(area, side, a.Front.position), insideB = Inside(area, side, b.Front.position);
        if (insideA >= 0) to[kept++] = a;
        // The edge crosses the side where the distance is zero: distances of 3 and -1 give 3 / 4 =
        // 0.75 of the way from a to b. The signs differ here, so the divisor can't be zero.
        if ((insideA >= 0) != (insideB >= 0)) to[kept++] = Between(a, b, insideA / (insideA - insideB));
      }
      std::swap(from, to);
      count = kept;
    }
    const auto first = static_cast<std::uint32_t>(_vertices.size());
    for (int i = 0; i < count; ++i) {
      _vertices.push_back(from[i].Front);
      if (_state.IsWide) _more.push_back(from[i].More);
    }
    // The polygon is convex, so a fan from its first corner fills it: five corners give 0 1 2, 0 2
    // 3 and 0 3 4. With fewer than three corners, nothing is added.
    for (int i = 2; i < count; ++i) {
      const auto corner = first + static_cast<std::uint32_t>(i);
      _indices.insert(_indices.end(), {first, corner - 1, corner});
    }
  }
}

DrawList::Call& DrawList::CallFor(const RenderState& state, const Rect& bounds) {
  const int last = static_cast<int>(_calls.size()) - 1;
  // The search stays within the current segment, so geometry never moves into or out of a layer,
  // or to another camera.
  const int first = std::max(_segments.back().FirstCall, last - MaxCallsSearched);
  int looked = 0;
  for (int i = last; i >= first; --i) {
    Call& call = _calls[static_cast<std::size_t>(i)];
    // Joining an earlier call draws the item before all later calls, which is allowed because the
    // loop got past them without finding an overlap. Overlaps within the matching call do no harm,
    // since its items keep their order.
    if (call.What.Matches(state)) return call;
    if (!Overlap(call.Bounds, bounds)) continue;
    int item = call.FirstItem;
    // The call's bounds may span gaps between its items, so the items are tested one by one. If
    // the budget runs out, item stays valid and the search ends as if there were an overlap.
    while (item >= 0 && ++looked < MaxItemsSearched && !Overlap(_items[static_cast<std::size_t>(item)].Bounds, bounds))
      item = _items[static_cast<std::size_t>(item)].Next;
    if (item >= 0) break;  // the new item overlaps this draw call, so it must be drawn after it
  }
  return _calls.emplace_back(Call{state, bounds, -1, -1, 0, 0, 0});
}

void DrawList::Clear() {
  // Clearing keeps the capacity of the vectors, so later frames can reuse the memory.
  _vertices.clear();
  _wide.clear();
  _indices.clear();
  _sorted.clear();
  _items.clear();
  _calls.clear();
  _segments.clear();
  _clips.clear();
  _isOpen = false;
}

void DrawList::BeginSegment(Segment segment) {
  // This comes before counting the calls, so that the last item still belongs to the previous
  // segment.
  EndItem();
  const int calls = static_cast<int>(_calls.size());
  if (!_segments.empty()) _segments.back().EndCall = calls;
  segment.FirstCall = segment.EndCall = calls;
  _segments.push_back(segment);
}

void DrawList::BeginCamera(const Camera& camera) {
  _camera = &camera;
  // The previous camera's last item must be closed by now, which EndCamera does. Otherwise it
  // would be culled against the new view.
  _view = camera.Bounds();
  _maskSets.clear();
  _masking = Masking::None;
  // EndCamera needs this index because layers may add more segments before the camera ends.
  _cameraSegment = static_cast<int>(_segments.size());
  BeginSegment({Segment::Camera, &camera});
}

void DrawList::BeginRenderer(MaskMode mode, std::uint32_t masks) {
  EndItem();
  _clips.clear();  // an exception in the previous renderer may have left clips pushed
  _masking = Masking::None;
  _maskSet = 0;
  if (mode == MaskMode::Ignore || masks == 0) return;
  // Renderers under the same combination of masks get the same number and can share calls: masks
  // 5, 2 and 5 get the sets 0, 1 and 0. A new combination gets the index that push_back is about
  // to fill.
  const auto found = std::find(_maskSets.begin(), _maskSets.end(), masks);
  _maskSet = static_cast<std::uint8_t>(found - _maskSets.begin());
  if (found == _maskSets.end()) _maskSets.push_back(masks);
  _masking = mode == MaskMode::VisibleInside ? Masking::Inside : Masking::Outside;
}

void DrawList::EndCamera(std::span<SpriteMask* const> masks) {
  // This also drops leftover clips, which would otherwise cut the masks.
  BeginRenderer(MaskMode::Ignore, 0);
  for (std::size_t set = 0; set < _maskSets.size(); ++set) {
    _masking = Masking::Draws;
    _maskSet = static_cast<std::uint8_t>(set);
    for (std::size_t i = 0; i < masks.size(); ++i)
      if (_maskSets[set] >> i & 1)
        Add(masks[i]->sprite, masks[i]->GetTransform().ToWorld(), Color::White, &MaskMaterial());
    // The last mask has to become part of a call before the calls are counted below.
    EndItem();
  }
  _masking = Masking::None;
  _segments[static_cast<std::size_t>(_cameraSegment)].CameraEndCall = static_cast<int>(_calls.size());
}

void DrawList::AddBlur(float strength) { BeginSegment({Segment::Blur, _camera, strength}); }

void DrawList::Finish() {
  EndItem();
  if (!_segments.empty()) _segments.back().EndCall = static_cast<int>(_calls.size());
  // Items of one call may lie apart in _indices. If items 0 and 2 share a call and item 1 has its
  // own, with six indices each, _sorted holds items 0, 2, 1, and the calls start at 0 and 12.
  _sorted.reserve(_indices.size());
  for (Call& call : _calls) {
    call.FirstIndex = static_cast<std::uint32_t>(_sorted.size());
    for (int i = call.FirstItem; i >= 0; i = _items[static_cast<std::size_t>(i)].Next) {
      const Item& item = _items[static_cast<std::size_t>(i)];
      const auto from = _indices.begin() + item.FirstIndex;
      _sorted.insert(_sorted.end(), from, from + item.IndexCount);
    }
    call.IndexCount = static_cast<std::uint32_t>(_sorted.size()) - call.FirstIndex;
  }
}

int DrawList::CallCount() const { return static_cast<int>(_calls.size()); }

}  // namespace Engine
