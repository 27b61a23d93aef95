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

// Base of everything that is drawn: sprites, meshes, skeletons, particles, trails, lines, texts and canvases stand in
// one list, sorted by sorting layer, order, farther z first, and place in the hierarchy.
class Renderer : public Component {
 public:
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  MaskMode maskMode = MaskMode::Ignore;
  std::shared_ptr<Material> material;  // none: the plain look

  // A copy that only this renderer uses, made when it is first asked for.
  Material& OwnMaterial();

  // Hands over what is to be seen now. Called for each camera that sees it.
  virtual void Draw(DrawList& list) = 0;
  // Around all that Draw hands over, in the world; what lies outside the camera is not drawn.
  virtual Rect Bounds() const = 0;
  // A canvas answers for itself, since its graphics may have layers of their own.
  virtual bool IsSeenBy(const Camera& camera) const;

 protected:
  void OnSwitched(bool enabled) override;

 private:
  friend class Drawing;
  Ref<Drawing> _drawing;
  int _place = -1;  // in its list
  std::shared_ptr<Material> _own;
  BOOST_DESCRIBE_CLASS(Renderer, (Component), (sortingLayer, order, maskMode, material), (), ())
};

}  // namespace Engine
