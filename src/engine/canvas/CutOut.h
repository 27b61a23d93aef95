#pragma once
#include <memory>

#include "engine/canvas/Graphic.h"
#include "engine/data/RecordDescription.h"

namespace Engine {

// Draws its object and all descendants into an offscreen layer, in which CutOut components erase holes.
class CutOutLayer : public Component {
 protected:
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(CutOutLayer, (Component), (), (), ())
};

// Turns the graphic on the same object into a hole of that shape in the enclosing CutOutLayer.
class CutOut : public Component {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }
  void FitOnto(const RectTransform& target) { GetRect().FitOnto(target); }

  // From 0.01 to 1. At 1, translucent parts of the shape erase only partly; at lower values they erase more.
  void SetEdgeSmoothing(float smoothing);

 protected:
  void OnSwitched(bool enabled) override;

 private:
  float _edgeSmoothing = 1;
  std::shared_ptr<Material> _eraseMaterial, _originalMaterial;

 public:
  static constexpr Note Notes[] = {{"_edgeSmoothing", "edgeSmoothing"}};
  BOOST_DESCRIBE_CLASS(CutOut, (Component), (), (), (_edgeSmoothing))
};

// Lets touches inside a CutOut pass through. It applies to its object and all descendants except the cut-out itself.
class CutOutTouchFilter : public Component {
 public:
  Ref<CutOut> target;

  // Returns whether the filters on the graphic and its ancestors let a touch at this point hit it.
  static bool Allow(const Graphic& graphic, Vec2 screen);

 private:
  BOOST_DESCRIBE_CLASS(CutOutTouchFilter, (Component), (target), (), ())
};

}  // namespace Engine
