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

// Base of everything that a canvas draws: images, texts, skeletons, particles. It builds its own mesh, and again only
// when it was marked, says that it has changed, or has a rectangle of another size. Colour and material are applied
// while drawing and need no mark.
class Graphic : public Component, public ContentSize {
 public:
  Color color;
  std::shared_ptr<Material> material;  // none: the plain look
  bool isTouchTarget = true;

  RectTransform& GetRect() const { return GetObject().GetRect(); }
  Canvas* GetCanvas() const;  // the nearest one, or none
  float Alpha() const { return color.a; }
  void SetAlpha(float alpha) { color.a = alpha; }

  // A copy that only this graphic uses, made when it is first asked for.
  Material& OwnMaterial();

  void MarkForRedraw() { _needsRedraw = true; }  // it looks different
  void MarkForLayout();                          // it would like another size

  // Whether a touch at this local point, which lies in the rectangle, hits it.
  virtual bool IsHit(Vec2 /*local*/) const { return true; }

  // The mesh as it will be drawn next.
  const Mesh& GetMesh();
  virtual const Texture* GetTexture() const { return nullptr; }  // none: plain white

 protected:
  friend class Canvas;

  // In local units, white; the mesh is empty when this is called.
  virtual void BuildMesh(Mesh& mesh) = 0;
  // For a graphic with plain public fields: whether one of them differs from what the mesh was built of. Asked in each
  // drawn frame, so it only compares.
  virtual bool HasChanged() { return false; }
  // The tint is the colour with the alpha of all groups above. What needs several textures draws its parts itself.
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
