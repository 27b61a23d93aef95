#pragma once
#include <memory>

#include "engine/canvas/Graphic.h"
#include "engine/data/RecordDescription.h"

namespace Engine {

// Makes its object and all below it one picture, in which cut-outs are holes.
class CutOutLayer : public Component {
 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(CutOutLayer, (Component), (), (), ())
};

// Turns the graphic beside it into a hole of its shape, in the layer that both stand in.
class CutOut : public Component {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }
  void FitOnto(const RectTransform& target) { GetRect().FitOnto(target); }

  // 0.01 to 1: at 1 faint parts of the shape cut faintly, at less they cut fully.
  float EdgeSmoothing() const { return _edgeSmoothing; }
  void SetEdgeSmoothing(float smoothing);

 protected:
  void OnSwitched(bool enabled) override;

 private:
  float _edgeSmoothing = 1;
  std::shared_ptr<Material> _cuts, _before;

 public:
  static constexpr Note Notes[] = {{"_edgeSmoothing", "edgeSmoothing"}};
  BOOST_DESCRIBE_CLASS(CutOut, (Component), (), (), (_edgeSmoothing))
};

// Lets touches inside a hole through to what lies below. It counts for its object and all below it but the hole itself.
class CutOutTouchFilter : public Component {
 public:
  Ref<CutOut> target;

  // Whether the filters around a graphic let a touch reach it.
  static bool Allow(const Graphic& graphic, Vec2 screen);

 private:
  BOOST_DESCRIBE_CLASS(CutOutTouchFilter, (Component), (target), (), ())
};

}  // namespace Engine
