#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/draw/DrawList.h"

namespace Engine {

struct Look;

// The GPU backend, using OpenGL ES 3. It exists as long as there is a window.
class Device {
 public:
  // Without a visible window it draws into an offscreen framebuffer, because a hidden window's pixels are undefined.
  explicit Device(bool isVisible);
  ~Device();
  Device(const Device&) = delete;
  Device& operator=(const Device&) = delete;

  static Device* Get();
  static void Forget(Texture& texture);

  void Draw(const DrawList& list);
  // Without a visible window, nothing else keeps a slow driver from queueing frames without end.
  void WaitForFrame() const;
  void Preload(Texture& texture) { Bind(texture); }  // uploads it now instead of when it is first drawn
  void PreloadNextShader();                          // compiles one that has not been used yet, if there is any
  Picture Read() const;                              // reads back the game area of the last drawn frame

 private:
  struct Program {
    unsigned Name = 0;
    int View, Values, Keywords, Time, Area, Step;
  };
  // A render target: the screen, a texture or a layer.
  struct Target {
    unsigned Frame = 0;
    int X = 0, Y = 0, Width = 0, Height = 0;
  };

  static Program Link(const char* vertex, const std::string& fragment);
  const Program& ProgramFor(const Look& look);
  unsigned Bind(Texture& texture);
  void Upload(Texture& texture);
  void MakeTarget(Texture& texture);
  Texture& Scratch(std::shared_ptr<Texture>& texture, int width, int height);
  void SetTarget(const Target& target);
  void BeginCamera(const DrawList::Segment& segment);
  void BeginLayer();
  void EndLayer(float alpha);
  void CaptureBlur(float strength);
  void DrawCall(const DrawList& list, const DrawList::Call& call);
  void DrawMasks(const DrawList& list, int block);

  std::uint32_t _id;
  bool _isVisible;
  std::map<const Look*, Program> _programs;
  Program _copy, _blurProgram;
  unsigned _narrow = 0, _wide = 0, _empty = 0, _buffers[3] = {};

  unsigned _screenFrame = 0;
  Target _target;
  std::vector<Target> _outer;  // the targets to return to when the open layers end
  std::vector<std::shared_ptr<Texture>> _layers;
  std::vector<std::shared_ptr<Texture>> _downsampled;
  std::shared_ptr<Texture> _screen, _blurScratch, _blur;
  const DrawList::Segment* _camera = nullptr;
  int _maskBlock = -1;
  float _view[8] = {};
};

}  // namespace Engine
