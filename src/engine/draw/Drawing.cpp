/*
 * Keeps the renderers and cameras in drawing order and turns them into a DrawList for the device.
 * In the Draw phase, Step lets Collect sort everything and submit each renderer to each camera,
 * then draws the list if its pictures are ready. Shoot takes the same path on demand. After
 * drawing, the blur sources that were due are marked as taken, which starts their next interval.
 */
#include "engine/draw/Drawing.h"

#include <algorithm>
#include <bit>

#include "engine/base/Guard.h"
#include "engine/draw/BlurSource.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Device.h"
#include "engine/draw/SpriteMask.h"
#include "engine/frame/Time.h"
#include "engine/objects/Object.h"

namespace Engine {

namespace {

// Packs sorting layer, order and depth into one sort key. Greater depth sorts first.
std::uint64_t KeyOf(const Renderer& renderer) {
  const auto layer = static_cast<std::uint64_t>(renderer.sortingLayer);
  // The order is limited to 24 bits and moved to start at zero, so -1 becomes 8388607 and 0
  // becomes 8388608.
  const auto order = static_cast<std::uint64_t>(std::clamp(renderer.order, -(1 << 23), (1 << 23) - 1) + (1 << 23));
  // Adding zero turns -0 into +0, so that both give the same key.
  const auto bits = std::bit_cast<std::uint32_t>(renderer.GetTransform().Position().z + 0.0f);
  // This makes the bits of a float sort like its value: negative numbers have all bits flipped,
  // others get the top bit set. For z = -1 it gives 0x407FFFFF and for z = 1 0xBF800000. The key
  // uses the complement, so z = 1 sorts first.
  const std::uint32_t rising = bits >> 31 ? ~bits : bits | 1u << 31;
  return layer << 56 | order << 32 | ~rising;
}

int Depth(const Object& object) {
  int depth = 0;
  for (const Object* at = object.Parent(); at; at = at->Parent()) ++depth;
  return depth;
}

// Hierarchy order: parents before children, siblings by index, and components of one object by index.
bool ComesFirst(const Renderer& a, const Renderer& b) {
  const Object *x = &a.GetObject(), *y = &b.GetObject();
  if (x == y) {
    // Whichever component is found first wins. A renderer compared with itself gives false, as
    // sorting requires.
    for (const auto& component : x->Components())
      if (component.get() == &a || component.get() == &b) return component.get() == &a && &a != &b;
    return false;
  }
  // The deeper object climbs to the other's depth. If they then meet, one is an ancestor of the
  // other and comes first; otherwise both climb until they are siblings or roots.
  const int deepX = Depth(*x), deepY = Depth(*y);
  for (int i = deepX; i > deepY; --i) x = x->Parent();
  for (int i = deepY; i > deepX; --i) y = y->Parent();
  if (x == y) return deepX < deepY;
  while (x->Parent() != y->Parent()) x = x->Parent(), y = y->Parent();
  return x->SiblingIndex() < y->SiblingIndex();
}

}  // namespace

bool Drawing::IsBehind(const Renderer& a, const Renderer& b) {
  const std::uint64_t keyA = KeyOf(a), keyB = KeyOf(b);
  return keyA != keyB ? keyA < keyB : ComesFirst(a, b);
}

Drawing::Drawing(Loop& loop) : Service(loop) { loop.In(Phase::Draw).Add(this, &Drawing::Step); }

void Drawing::Attach(Renderer& renderer) {
  renderer._drawIndex = static_cast<int>(_entries.size());
  _entries.push_back({0, &renderer});
}

void Drawing::Detach(Renderer& renderer) {
  if (renderer._drawIndex < 0) return;
  // The entry is only emptied, so the other indices stay valid and a renderer can be disabled
  // while Collect walks the list. The next Sort removes it.
  _entries[static_cast<std::size_t>(renderer._drawIndex)].What = nullptr;
  renderer._drawIndex = -1;
}

void Drawing::Attach(Camera& camera) { _cameras.push_back(&camera); }
void Drawing::Detach(Camera& camera) { std::erase(_cameras, &camera); }

void Drawing::Sort() {
  std::erase_if(_entries, [](const Entry& entry) { return !entry.What; });
  for (Entry& entry : _entries) entry.Key = KeyOf(*entry.What);
  const auto before = [](const Entry& a, const Entry& b) {
    return a.Key != b.Key ? a.Key < b.Key : ComesFirst(*a.What, *b.What);
  };
  // An insertion sort, because the order rarely changes between frames.
  for (auto at = _entries.begin(); at != _entries.end(); ++at)
    if (at != _entries.begin() && before(*at, at[-1]))
      std::rotate(std::upper_bound(_entries.begin(), at, *at, before), at, at + 1);
  // Removing and rotating entries has moved them, and Detach relies on the index.
  for (std::size_t i = 0; i < _entries.size(); ++i) _entries[i].What->_drawIndex = static_cast<int>(i);
  // Cameras with a render target draw first, because others may show their texture.
  const auto drawnBefore = [](const Camera* a, const Camera* b) {
    // False sorts before true, so cameras with a target come first, then drawOrder decides.
    return std::pair(!a->target, a->drawOrder) < std::pair(!b->target, b->drawOrder);
  };
  if (!std::is_sorted(_cameras.begin(), _cameras.end(), drawnBefore))
    std::stable_sort(_cameras.begin(), _cameras.end(), drawnBefore);
}

void Drawing::Submit(Renderer& renderer, const Camera& camera, const Rect& view) {
  if (!renderer.IsSeenBy(camera) || !Overlap(renderer.Bounds(), view)) return;
  std::uint32_t masks = 0;
  if (renderer.maskMode != MaskMode::Ignore) {
    // Bit i stands for _masks[i], and EndCamera reads the bits against the same list. A renderer
    // visible only inside masks is skipped if none covers it.
    for (std::size_t i = 0; i < _masks.size() && i < 32; ++i)
      if (_masks[i]->Covers(renderer.sortingLayer, renderer.order)) masks |= 1u << i;
    if (masks == 0 && renderer.maskMode == MaskMode::VisibleInside) return;
  }
  _list.BeginRenderer(renderer.maskMode, masks);
  renderer.Draw(_list);
}

const DrawList& Drawing::Collect() {
  Sort();
  _list.Clear();
  for (const Camera* camera : _cameras) {
    _list.BeginCamera(*camera);
    const Rect view = camera->Bounds();
    // Counting by index stays valid if drawing attaches a renderer and the vector reallocates.
    for (std::size_t i = 0; i < _entries.size(); ++i)
      if (Renderer* renderer = _entries[i].What) Guarded([&] { Submit(*renderer, *camera, view); });
    _list.EndCamera(_masks);
    BlurSource* blur = camera->GetObject().Get<BlurSource>();
    if (blur && blur->IsDue()) _list.AddBlur(blur->strength);
  }
  _list.Finish();
  return _list;
}

void Drawing::Step() {
  Device* device = Device::Get();
  if (!device) return;
  if (drawsOnlyWhenNeeded && std::none_of(_cameras.begin(), _cameras.end(), [](const Camera* camera) {
        const BlurSource* blur = camera->GetObject().Get<BlurSource>();
        return blur && blur->IsDue();
      }))
    return;
  // If pictures are still missing, nothing is marked as taken, so a due blur stays due.
  if (device->HasPictures(Collect())) Draw(*device);
}

void Drawing::Draw(Device& device) {
  device.Draw(_list);
  for (const Camera* camera : _cameras)
    if (BlurSource* blur = camera->GetObject().Get<BlurSource>(); blur && blur->IsDue()) blur->MarkTaken();
}

Picture Drawing::Shoot() {
  Device* device = Device::Get();
  if (!device) return {};
  // Unlike Step, this doesn't ask HasPictures first, so Device::Draw reads missing pictures right
  // away.
  Collect();
  Draw(*device);
  return device->Read();
}

bool BlurSource::IsDue() const {
  // A rate of zero or less turns updates off and is ruled out before the division. The small
  // tolerance keeps rounding from delaying an update by a frame.
  return IsEnabled() && maxUpdateRate > 0 && Time::UnscaledNow() - _taken >= 1 / maxUpdateRate - 1e-6;
}
// Without a device no copy can be taken, so this returns true there.
bool BlurSource::HasCopy() const { return _taken >= 0 || !Device::Get(); }
void BlurSource::MarkTaken() { _taken = Time::UnscaledNow(); }
// A time far in the past makes the next copy due at once, and HasCopy treats it as none taken.
void BlurSource::OnSwitched(bool) { _taken = -1e9; }

}  // namespace Engine
