/*
 * Registers the image components and computes how their pictures are laid out. An AdvancedImage
 * reports a picture twice its sprite's size along a mirrored axis and joins the spans of one half
 * with their reflection. A SlicedFilledImage instead shortens the rectangle that it is placed in.
 */
#include "engine/assets/RegisterComponent.h"
#include "ui/widgets/images/MirroredSlicedImage.h"
#include "ui/widgets/images/SlicedFilledImage.h"

ENGINE_COMPONENT(AdvancedImage);
ENGINE_COMPONENT(MirroredSlicedImage);
ENGINE_COMPONENT(SlicedFilledImage);

using Engine::Rect;
using Engine::Spans;
using Engine::Vec2;

bool AdvancedImage::HasChanged() {
  const Fields now{mirrorMode, pixelsPerUnitMultiplierX, pixelsPerUnitMultiplierY, scaleSpriteSize};
  // Exchanged before the base is asked, so that the record is updated even when the base reports a
  // change too.
  const bool hasChanged = std::exchange(_built, now) != now;
  return Image::HasChanged() || hasChanged;
}

Vec2 AdvancedImage::PictureSize() const {
  const Vec2 size = sprite.Size();
  return {IsMirrored(0) ? 2 * size.x : size.x, IsMirrored(1) ? 2 * size.y : size.y};
}

float AdvancedImage::MultiplierAlong(int axis) const {
  return pixelsPerUnitMultiplier * (axis == 0 ? pixelsPerUnitMultiplierX : pixelsPerUnitMultiplierY);
}

Spans AdvancedImage::SpansAlong(int axis, float from, float to) const {
  const auto part = [&](float low, float high) {
    const float pixels = axis == 0 ? sprite.Size().x : sprite.Size().y;
    return scaleSpriteSize ? Engine::StretchedSpans(pixels, low, high) : Image::SpansAlong(axis, low, high);
  };
  if (!IsMirrored(axis)) return part(from, to);
  const float middle = (from + to) / 2;
  const Spans given = axis == 0 ? part(from, middle) : part(middle, to);
  Spans mirrored;
  // Walks backwards to keep positions ascending: between 0 and 100, a span from 0 to 10 becomes
  // one from 90 to 100 with its pixels swapped.
  for (auto span = given.rbegin(); span != given.rend(); ++span)
    mirrored.push_back({span->toPixel, span->fromPixel, from + to - span->to, from + to - span->from});
  Spans both = axis == 0 ? given : mirrored;
  const Spans& rest = axis == 0 ? mirrored : given;
  both.insert(both.end(), rest.begin(), rest.end());
  return both;
}

Rect SlicedFilledImage::Place() const {
  Rect place = Image::Place();
  const float amount = Engine::Clamp01(fillAmount);
  // The mask wraps turns in both directions: 270 gives 3, and -90 gives -1 & 3 = 3.
  const int quarter = static_cast<int>(std::lround(fillAngle / 90)) & 3;  // right, up, left, down
  float &start = quarter % 2 == 0 ? place.x : place.y, &length = quarter % 2 == 0 ? place.width : place.height;
  // A length of 200 filled to 0.25 starts 150 further on, so that the far end stays put.
  if (quarter >= 2) start += length * (1 - amount);
  length *= amount;
  return place;
}
