#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

// Draws a trail behind a moving object. Its points keep their world positions and expire after `time`; with a time of 0
// they stay until they are cleared.
class TrailRenderer : public Renderer {
 public:
  float time = 0.5f;  // lifetime of a point, in seconds
  float width = 0.2f;
  float endWidth = 0;          // width at the oldest end, if points expire
  float smallestStep = 0.05f;  // minimum distance between two points
  bool emitting = true;        // if false, points are only added by AddPoint
  Color color;
  Color endColor{1, 1, 1, 0};
  Sprite sprite;

  void AddPoint(Vec3 world);
  int PointCount() const { return static_cast<int>(_points.size()); }
  Vec3 Point(int index) const { return _points.at(static_cast<std::size_t>(index)).Place; }  // the oldest first
  void Clear() { _points.clear(); }

  void Draw(DrawList& list) override;
  Rect Bounds() const override;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  struct TrailPoint {
    Vec3 Place;
    double Born;
  };
  void Follow();

  std::vector<TrailPoint> _points;
  Subscription _step;
  Mesh _mesh;
  BOOST_DESCRIBE_CLASS(TrailRenderer, (Renderer),
                       (time, width, endWidth, smallestStep, emitting, color, endColor, sprite), (), ())
};

}  // namespace Engine
