/*
 * Moves the content by changing its anchored position, in answer to drags, wheel turns and code.
 * Each movement is first tried on the content's measured extent, whose gap tells how far it would
 * leave the viewport uncovered. Drag and wheel events move the content at once, while the late
 * update samples the finger, runs inertia and the spring back, and reports movement. A held or
 * dragged content gets no inertia, and a resting one is skipped until its change counters differ.
 */
#include "engine/canvas/ScrollView.h"

#include <algorithm>

#include "engine/frame/Time.h"
#include "engine/input/Touches.h"

namespace Engine {

namespace {
constexpr double VelocityWindow = 0.1;  // the velocity is averaged over this many seconds of a drag
// Decay alone never brings the speed to zero, so anything slower than this is stopped.
constexpr float RestSpeed = 1;          // units per second

float& Part(Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }
float Part(const Vec2& v, int axis) { return axis == 0 ? v.x : v.y; }
}  // namespace

RectTransform& ScrollView::Viewport() const { return (viewport ? *viewport : GetObject()).GetRect(); }

ScrollView::Extent ScrollView::ExtentOf(int axis) const {
  const RectTransform &window = Viewport(), &inner = Content();
  // For a direct child of the viewport, skipping world space avoids a loss of precision.
  const bool isDirectChild = inner.Parent() == &window;
  const Matrix place = isDirectChild ? Matrix::From(inner.LocalPosition(), inner.LocalRotation(), inner.LocalScale())
                                     : window.ToWorld().Inverse() * inner.ToWorld();
  const Vec2 min = inner.LocalRect().Min(), max = inner.LocalRect().Max();
  float low = 1e9f, high = -1e9f;
  // Takes all four corners because the content may be rotated or mirrored.
  for (const Vec2 corner : {min, max, Vec2(min.x, max.y), Vec2(max.x, min.y)}) {
    const float at = Part(place.Point(corner), axis);
    low = std::min(low, at);
    high = std::max(high, at);
  }
  const Rect seen = window.LocalRect();
  Extent extent{low, high - low, Part(seen.Size(), axis), Part(seen.Min(), axis)};
  // Pads short content on the sides that its pivot leaves free. With 200 units in a viewport of
  // 500, pivot 1 puts all 300 below it and pivot 0.5 puts 150 on either side.
  if (const float missing = -extent.Hidden(); missing > 0) {
    extent.Low -= missing * Part(inner.Pivot(), axis);
    extent.Length = extent.ViewportLength;
  }
  return extent;
}

// Negative when the low end is uncovered, positive when the high end is. In a viewport from 0 to
// 500, content from 30 to 1030 gives -30 and content from -600 to 400 gives 100. Both ends cannot
// be uncovered, as the extent is at least as long as the viewport.
float ScrollView::Extent::Gap() const {
  const float below = ViewportLow - Low, above = ViewportLow + ViewportLength - Low - Length;
  const float gap = below < 0 ? below : std::max(0.0f, above);
  return std::abs(gap) < 0.01f ? 0 : gap;
}

Vec2 ScrollView::NormalizedPosition() const {
  Vec2 position;
  for (const int axis : {0, 1}) {
    const Extent extent = ExtentOf(axis);
    // Content of 1000 in a viewport of 400 hides 600; with 150 of them below, the position is
    // 0.25.
    const float hidden = extent.Hidden(), before = extent.ViewportLow - extent.Low;
    // Content that fits the viewport reports its start position, plus any overscroll.
    Part(position, axis) = hidden > 0.01f
                               ? before / hidden
                               : (axis == 0 ? 0 : 1) + (extent.ViewportLength > 0 ? before / extent.ViewportLength : 0);
  }
  return position;
}

void ScrollView::SetNormalizedPosition(Vec2 position) {
  SetNormalized(0, position.x);
  SetNormalized(1, position.y);
}

void ScrollView::SetNormalized(int axis, float position) {
  const Extent extent = ExtentOf(axis);
  Vec2 offset;
  Part(offset, axis) = extent.ViewportLow - position * extent.Hidden() - extent.Low;
  // Keeps the position from before the first move, or that move would have nothing to be compared
  // with and go unreported.
  if (!_lastPosition) _lastPosition = Content().AnchoredPosition();
  MoveBy(offset);
  if (!IsEnabled()) RaiseScrolledIfMoved();
}

void ScrollView::MoveBy(Vec2 offset) {
  if (offset != Vec2()) Content().SetAnchoredPosition(Content().AnchoredPosition() + offset);
}

void ScrollView::OnDisabled() {
  _isHeld = false;
  _velocity = {};
  // Clearing the flag here makes a later OnEndDrag return early, so DragEnded is raised once per
  // drag.
  if (std::exchange(_isDragging, false)) DragEnded.Raise();
}

void ScrollView::OnBeforeDrag(PointerEvent& event) {
  _velocity = {};
  _isHeld = true;
  _samples.clear();
  AddSample(Viewport().ScreenToLocal(event.position));
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
  const Vec2 way = event.position - event.pressPosition;
  // A drag mainly along an axis that does not scroll is offered to another handler; this view
  // keeps it if PassOn returns false.
  const bool isCrossAxis = std::abs(way.x) > std::abs(way.y) ? !isHorizontal : !isVertical;
  if (!content || (isCrossAxis && event.PassOn())) {
    _isHeld = false;
    return;
  }
  _isHeld = _isDragging = true;
  // Measured from here and not from the press, so the content does not jump by the way already
  // covered.
  _finger = _fingerAtStart = Viewport().ScreenToLocal(event.position);
  _contentAtStart = Content().AnchoredPosition();
  _velocity = {};
  DragBegan.Raise();
}

void ScrollView::OnDrag(PointerEvent& event) {
  if (!_isDragging || !content) return;
  _finger = Viewport().ScreenToLocal(event.position);
  // Worked out from the start of the drag each time, so the rubber band's shortening does not add
  // up over events.
  Vec2 offset = _contentAtStart + _finger - _fingerAtStart - Content().AnchoredPosition();
  for (const int axis : {0, 1}) {
    float& part = Part(offset, axis);
    if (!Scrolls(axis)) {
      part = 0;
      continue;
    }
    Extent moved = ExtentOf(axis);
    moved.Low += part;
    const float gap = moved.Gap();
    // Puts the content exactly at its end, from where an elastic view lets it out again in part:
    // 100 units too far in a viewport of 400 show as about 48.
    part += gap;
    // Rubber band effect: past an end, the content follows the finger less and less.
    if (isElastic && gap != 0 && moved.ViewportLength > 0)
      part -= std::copysign((1 - 1 / (std::abs(gap) * 0.55f / moved.ViewportLength + 1)) * moved.ViewportLength, gap);
  }
  MoveBy(offset);
}

void ScrollView::OnEndDrag(PointerEvent& event) {
  if (!_isDragging) return;
  const Vec2 finger = Viewport().ScreenToLocal(event.position);
  // Catches movement since the last late update, and makes sure that FingerVelocity has a sample
  // to read.
  if (_samples.empty() || finger != _samples.back().Finger) AddSample(finger);
  _velocity = FingerVelocity();
  for (const int axis : {0, 1})
    if (!content || !Scrolls(axis) || ExtentOf(axis).Gap() != 0) Part(_velocity, axis) = 0;
  _isHeld = _isDragging = _isAtRest = false;
  DragEnded.Raise();
}

void ScrollView::OnWheel(PointerEvent&, Vec2 notches) {
  if (!content) return;
  _velocity = {};
  for (const int axis : {0, 1}) {
    if (!Scrolls(axis)) continue;
    Vec2 offset;
    Extent moved = ExtentOf(axis);
    const float way = -wheelStep * Part(notches, axis);
    moved.Low += way;
    // Adding the gap stops the wheel at the end, even in an elastic view: a way of -120 with 50
    // left to scroll becomes -50.
    Part(offset, axis) = way + moved.Gap();
    MoveBy(offset);
  }
}

// Drops the oldest sample only once the one after it has left the window too.
void ScrollView::AddSample(Vec2 finger) {
  const double now = Time::UnscaledNow();
  while (_samples.size() > 2 && _samples[1].Time < now - VelocityWindow) _samples.erase(_samples.begin());
  _samples.push_back({now, finger});
}

// Averages from the oldest sample within the window to the last: 60 units in 0.1 seconds give 600.
// Returns zero if no earlier sample is recent enough.
Vec2 ScrollView::FingerVelocity() const {
  const Sample& last = _samples.back();
  for (const Sample& first : _samples)
    if (first.Time >= last.Time - VelocityWindow - 1e-6 && first.Time < last.Time)
      return (last.Finger - first.Finger) / static_cast<float>(last.Time - first.Time);
  return {};
}

void ScrollView::OnLate() {
  if (!content) return;
  if (!Touches::Current().IsButtonHeld()) _isHeld = false;  // a press without a drag sends no OnEndDrag
  if (_isDragging) {
    // Sampled even when the finger rests, so that its velocity fades before the release.
    AddSample(_finger);
    _velocity = FingerVelocity();
  } else if (!_isHeld && (!_isAtRest || _velocity != Vec2() || HasMoved())) {
    ApplyInertia(Time::UnscaledDelta());
  }
  if (!HasMoved()) return;
  // Stored before the event is raised, so that movement caused by a handler is noticed in the next
  // frame.
  _viewportChanges = Viewport().Changes();
  _contentChanges = Content().Changes();
  RaiseScrolledIfMoved();
}

bool ScrollView::HasMoved() const {
  return Content().Changes() != _contentChanges || Viewport().Changes() != _viewportChanges;
}

// The first call only records the position, and a mere resize of the viewport raises nothing.
void ScrollView::RaiseScrolledIfMoved() {
  const Vec2 position = Content().AnchoredPosition();
  const auto last = std::exchange(_lastPosition, position);
  if (last && *last != position) Scrolled.Raise(NormalizedPosition());
}

void ScrollView::ApplyInertia(float seconds) {
  if (seconds <= 0) return;
  Vec2 offset;
  _isAtRest = true;
  for (const int axis : {0, 1}) {
    float &way = Part(offset, axis), &speed = Part(_velocity, axis);
    if (!Scrolls(axis)) {
      speed = 0;
      continue;
    }
    Extent extent = ExtentOf(axis);
    const float gap = extent.Gap();
    if (gap != 0 && isElastic) {
      // A critically damped spring, solved exactly so that it does not depend on the frame rate.
      const float pull = 2 / std::max(elasticity, 1e-3f), rest = std::exp(-pull * seconds);
      const float change = speed - pull * gap;
      // The distance from the end starts at -gap. For a gap of 100, no speed, elasticity 0.1 and
      // 0.05 seconds it becomes about -74, a way of 26.
      const float after = (-gap + change * seconds) * rest;
      speed = (speed - pull * change * seconds) * rest;
      way = after + gap;
      if (std::abs(after) < 0.1f && std::abs(speed) < RestSpeed) {
        way = gap;
        speed = 0;
      }
    } else if (hasInertia && speed != 0) {
      // The way is the integral of the decaying speed: at a rate of 0.135, a speed of 1000 covers
      // about 432 units in one second. The clamp keeps the logarithm finite and nonzero.
      const float left = std::clamp(decelerationRate, 1e-3f, 0.999f), part = std::pow(left, seconds);
      way = speed * (part - 1) / std::log(left);
      speed *= part;
      if (std::abs(speed) < RestSpeed) speed = 0;
    } else {
      speed = 0;
    }
    if (!isElastic) {
      extent.Low += way;
      // Without elasticity, a step past the end is cut back to it and the speed is lost.
      if (const float beyond = extent.Gap(); beyond != 0) {
        way += beyond;
        speed = 0;
      }
    }
    // One moving axis is enough to keep the updates going.
    _isAtRest &= way == 0;
  }
  MoveBy(offset);
}

}  // namespace Engine
