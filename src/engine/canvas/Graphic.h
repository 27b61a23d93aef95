#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/canvas/ContentSize.h"
#include "engine/canvas/RectTransform.h"
#include "engine/draw/Material.h"
#include "engine/draw/Mesh.h"

namespace Engine {

class Canvas;
class DrawList;

// The base class of everything a canvas draws: images, texts, skeletons, particles. It caches its mesh and rebuilds it
// only when it is marked dirty, HasChanged returns true or its rectangle changes. Colour and material are applied while
// drawing and need no rebuild.
class Graphic : public Component, public ContentSize {
 public:
  Color color;
  std::shared_ptr<Material> material;  // null for the default material
  bool isTouchTarget = true;

  RectTransform& GetRect() const { return GetObject().GetRect(); }
  Canvas* GetCanvas() const;  // the nearest canvas, or null
  float Alpha() const { return color.a; }
  void SetAlpha(float alpha) { color.a = alpha; }

  // Returns a copy of the material that only this graphic uses, created on first use.
  Material& OwnMaterial();

  void MarkForRedraw() { _needsRedraw = true; }  // marks the mesh dirty
  void MarkForLayout();                          // call this when the preferred size has changed

  // Returns whether a touch at this local point, which is inside the rectangle, hits the graphic.
  virtual bool IsHit(Vec2 /*local*/) const { return true; }

  // Returns the mesh, rebuilding it first if it is dirty.
  const Mesh& GetMesh();
  virtual const Texture* GetTexture() const { return nullptr; }  // null draws plain white

 protected:
  friend class Canvas;

  // Fills the empty mesh in local units, without the tint.
  virtual void BuildMesh(Mesh& mesh) = 0;
  // For graphics with plain public fields: returns whether a field has changed since the mesh was built. It is called
  // in every drawn frame, so it must be cheap.
  virtual bool HasChanged() { return false; }
  // The tint is the colour multiplied by the alpha of all enclosing groups. Override this to draw with several
  // textures.
  virtual void Draw(DrawList& list, Color tint);

  void OnSwitched(bool enabled) override;

 private:
  Mesh _mesh;
  Rect _builtFor;
  bool _needsRedraw = true;
  std::shared_ptr<Material> _own;
  BOOST_DESCRIBE_CLASS(Graphic, (Component), (color, material, isTouchTarget), (), ())
};

}  // namespace Engine
