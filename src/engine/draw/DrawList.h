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

// What one frame draws. Everything is copied into one big vertex buffer; neighbours that look alike become one call,
// and so do things further apart when nothing between them would be covered.
class DrawList {
 public:
  // The camera that is being drawn, and whether it shows objects of a layer.
  const Camera& GetCamera() const { return *_camera; }
  bool Shows(int layer) const;

  // Without a material the plain look; without a texture plain white.
  void Add(const Sprite& sprite, const Matrix& place, Color color = Color::White, const Material* material = nullptr);
  void Add(const Mesh& mesh, const Matrix& place, const Texture* texture, Color tint = Color::White,
           const Material* material = nullptr);
  // Room for quads that the caller fills in world units before the next call: four corners each, in the order lower
  // left, upper left, upper right, lower right.
  std::span<Vertex> AddQuads(int count, const Texture* texture, const Material* material = nullptr);
  // The same for any triangles, which point into the vertices that are returned.
  std::span<Vertex> AddTriangles(int vertices, std::span<const std::uint16_t> triangles, const Texture* texture,
                                 const Material* material = nullptr);

  // What follows is cut off outside a rectangle of the world, and outside those that were pushed before it.
  void PushClip(const Rect& area);
  void PopClip();

  // What stands between the two is drawn as one picture and laid over the rest with this alpha. A material with the
  // look "Erase" takes away from that picture, which makes holes in it.
  void BeginLayer();
  void EndLayer(float alpha = 1);

  // How the drawing fills it.
  void Clear();
  void BeginCamera(const Camera& camera);
  void BeginRenderer(MaskMode mode, std::uint32_t masks);  // one bit for each mask that covers it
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
  // What a run of triangles must share to be drawn by one call.
  struct Paint {
    const Texture* Picture = nullptr;
    const Material* How = nullptr;
    Masking Mask = Masking::None;
    std::uint8_t MaskSet = 0;
    bool IsWide = false;
    bool Matches(const Paint& other) const;
  };
  struct Item {
    Rect Bounds;
    std::uint32_t FirstIndex, IndexCount;
    int Next;
  };
  struct Call {
    Paint What;
    Rect Bounds;
    int FirstItem, LastItem, ItemCount;
    std::uint32_t FirstIndex, IndexCount;
  };
  // Something that happens between calls, and the calls that follow it.
  struct Segment {
    enum Kind : std::uint8_t { Camera, LayerBegin, LayerEnd, Blur } What;
    const Engine::Camera* View = nullptr;
    float Alpha = 1;  // of a layer; of a blur its strength
    int FirstCall = 0, EndCall = 0, CameraEndCall = 0;
  };

  Vertex* Open(const Texture* texture, const Material* material, int vertices);
  void AddQuadIndices(int count);
  void Close();
  void CutOff(const Rect& area);
  void Widen(const Rect& bounds);
  Call& CallFor(const Paint& paint, const Rect& bounds);
  void BeginSegment(Segment segment);

  const Camera* _camera = nullptr;
  Rect _view;
  std::vector<Rect> _clips;

  std::vector<Vertex> _vertices;
  std::vector<WideVertex> _wide;
  std::vector<std::uint32_t> _indices;  // as they came
  std::vector<std::uint32_t> _sorted;   // in the order of the calls
  std::vector<Item> _items;
  std::vector<Call> _calls;
  std::vector<Segment> _segments;
  int _cameraSegment = 0;

  // The item that is being filled.
  bool _isOpen = false;
  Paint _paint;
  std::size_t _firstVertex = 0, _firstIndex = 0;
  std::vector<MoreUv> _more;
  std::vector<std::uint32_t> _uncut;

  Masking _masking = Masking::None;
  std::uint8_t _maskSet = 0;
  std::vector<std::uint32_t> _maskSets;  // which masks work together, one bit each
};

}  // namespace Engine
