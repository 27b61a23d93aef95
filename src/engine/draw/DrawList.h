#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/Math.h"
#include "engine/draw/Mesh.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Sprite.h"

namespace Engine {

class SpriteMask;

// The batcher that collects the geometry of one frame in one vertex buffer. Items with the same render state share a
// draw call if they are consecutive or if they overlap nothing that is drawn between them.
class DrawList {
 public:
  // The camera that is being drawn, and whether it shows a render layer.
  const Camera& GetCamera() const { return *_camera; }
  bool Shows(int layer) const;

  // A null material means the default material; a null texture means plain white.
  void Add(const Sprite& sprite, const Matrix& place, Color color = Color::White, const Material* material = nullptr);
  void Add(const Mesh& mesh, const Matrix& place, const Texture* texture, Color tint = Color::White,
           const Material* material = nullptr);
  // Reserves quads that the caller must fill in world units before the next call: four corners each, in the order lower
  // left, upper left, upper right, lower right.
  std::span<Vertex> AddQuads(int count, const Texture* texture, const Material* material = nullptr);

  // Clips what follows to a world rectangle, intersected with the rectangles pushed before.
  void PushClip(const Rect& area);
  void PopClip();

  // Everything between these calls is drawn into an offscreen layer, which is then composited with this alpha. A
  // material with the look "Erase" cuts holes in the layer.
  void BeginLayer();
  void EndLayer(float alpha = 1);

  // Drawing calls these to build the list.
  void Clear();
  void BeginCamera(const Camera& camera);
  void BeginRenderer(MaskMode mode, std::uint32_t masks);  // one bit for each mask that applies to the renderer
  void EndCamera(std::span<SpriteMask* const> masks);
  void AddBlur(float strength);
  void Finish();
  int CallCount() const;
  int ItemCount() const { return static_cast<int>(_items.size()); }

 private:
  friend class Device;

  struct WideVertex {
    Vertex Front;
    MoreUv More;
  };
  enum class Masking : std::uint8_t { None, Inside, Outside, Draws };
  // The render state that triangles must share to be in one draw call.
  struct RenderState {
    const Texture* Picture = nullptr;
    const Material* UsedMaterial = nullptr;
    Masking Mask = Masking::None;
    std::uint8_t MaskSet = 0;
    bool IsWide = false;
    bool Matches(const RenderState& other) const;
  };
  struct Item {
    Rect Bounds;
    std::uint32_t FirstIndex, IndexCount;
    int Next;
  };
  struct Call {
    RenderState What;
    Rect Bounds;
    int FirstItem, LastItem, ItemCount;
    std::uint32_t FirstIndex, IndexCount;
  };
  // A camera, layer or blur step, and the draw calls that follow it.
  struct Segment {
    enum Kind : std::uint8_t { Camera, LayerBegin, LayerEnd, Blur } What;
    const Engine::Camera* View = nullptr;
    float Alpha = 1;  // a layer's alpha, or a blur's strength
    int FirstCall = 0, EndCall = 0, CameraEndCall = 0;
  };

  Vertex* BeginItem(const Texture* texture, const Material* material, int vertices);
  void AddQuadIndices(int count);
  void EndItem();
  void ClipItem(const Rect& area);
  void AddPlaceCoordinates(const Rect& bounds);
  Call& CallFor(const RenderState& state, const Rect& bounds);
  void BeginSegment(Segment segment);

  const Camera* _camera = nullptr;
  Rect _view;
  std::vector<Rect> _clips;

  std::vector<Vertex> _vertices;
  std::vector<WideVertex> _wide;
  std::vector<std::uint32_t> _indices;  // in the order of submission
  std::vector<std::uint32_t> _sorted;   // in the order of the draw calls
  std::vector<Item> _items;
  std::vector<Call> _calls;
  std::vector<Segment> _segments;
  int _cameraSegment = 0;

  // The item that is being filled.
  bool _isOpen = false;
  RenderState _state;
  std::size_t _firstVertex = 0, _firstIndex = 0;
  std::vector<MoreUv> _more;
  std::vector<std::uint32_t> _unclipped;

  Masking _masking = Masking::None;
  std::uint8_t _maskSet = 0;
  std::vector<std::uint32_t> _maskSets;  // the combinations of masks in use, one bit per mask
};

}  // namespace Engine
