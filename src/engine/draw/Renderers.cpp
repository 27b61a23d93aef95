/*
 * Links renderers and masks to Drawing, which is told of each switch on or off, and answers
 * whether a camera, a view or a mask applies to them.
 */
#include "engine/draw/Camera.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/Object.h"

namespace Engine {

void Renderer::OnSwitched(bool enabled) { Drawing::Switch(*this, _drawing, enabled); }

bool Renderer::IsSeenBy(const Camera& camera) const { return camera.Shows(GetObject().Layer()); }

Material& Renderer::OwnMaterial() {
  // The comparison catches a material assigned since the last call: it is copied in turn, so the
  // shared original stays unchanged.
  if (!_own || material != _own) material = _own = (material ? material : Material::Plain())->Copy();
  return *_own;
}

void SpriteRenderer::Draw(DrawList& list) {
  if (sprite && color.a > 0) list.Add(sprite, GetTransform().ToWorld(), color, material.get());
}

Rect SpriteRenderer::Bounds() const { return Around(sprite.WorldRect(), GetTransform().ToWorld()); }

void SpriteMask::OnSwitched(bool enabled) { Drawing::Switch(*this, _drawing, enabled); }

bool SpriteMask::Covers(SortingLayer layer, int order) const {
  // Pairs compare the layer first. Within one layer, back 2 and front 5 cover orders 3 to 5.
  const auto pair = std::pair(layer, order);
  return !hasRange || (std::pair(backLayer, backOrder) < pair && pair <= std::pair(frontLayer, frontOrder));
}

}  // namespace Engine
