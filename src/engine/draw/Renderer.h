#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/draw/Material.h"
#include "engine/objects/Component.h"

namespace Engine {

class Camera;
class Drawing;
class DrawList;

// From back to front.
enum class SortingLayer : std::int8_t { Default, Animations, UI, TransparentFX };
BOOST_DESCRIBE_ENUM(SortingLayer, Default, Animations, UI, TransparentFX)
enum class MaskMode : std::uint8_t { Ignore, VisibleInside, VisibleOutside };
BOOST_DESCRIBE_ENUM(MaskMode, Ignore, VisibleInside, VisibleOutside)

// The base class of everything that is drawn: sprites, meshes, skeletons, particles, trails, lines, texts and canvases.
// All renderers are sorted together by sorting layer, order, z (farthest first) and hierarchy order.
class Renderer : public Component {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  MaskMode maskMode = MaskMode::Ignore;
  std::shared_ptr<Material> material;  // null for the default material

  // Returns a copy of the material that only this renderer uses, created on first use.
  Material& OwnMaterial();

  // Adds the renderer's geometry to the list. Called for each camera that sees it.
  virtual void Draw(DrawList& list) = 0;
  // The world bounds of everything that Draw adds. A renderer outside the camera's view is culled.
  virtual Rect Bounds() const = 0;
  // Canvas overrides this, because its camera decides instead of its render layer.
  virtual bool IsSeenBy(const Camera& camera) const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  friend class Drawing;
  Ref<Drawing> _drawing;
  int _drawIndex = -1;  // index in Drawing's list
  std::shared_ptr<Material> _own;
  BOOST_DESCRIBE_CLASS(Renderer, (Component), (sortingLayer, order, maskMode, material), (), ())
};

}  // namespace Engine
