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

  // Returns false while the file of a picture in the list is being read. Then the last frame stays on the screen,
  // because a player should not see a frame without some of its pictures.
  bool HasPictures(const DrawList& list);
  bool IsWaitingForPictures() const { return _isWaitingForPictures; }
  void Draw(const DrawList& list);  // reads the pictures that are missing
  // Without a visible window, nothing else keeps a slow driver from queueing frames without end.
  void WaitForFrame() const;
  void Preload(Texture& texture) { Bind(texture); }  // uploads it now instead of when it is first drawn
  // Draws nothing in the next way that the game will need, if one is left, because many drivers compile a shader again
  // for each kind of picture and mask that it is first drawn with.
  void PrepareNextShader();
  Picture Read() const;  // reads back the game area of the last drawn frame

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
  // A small, blurred copy of a part of the screen.
  struct Blurred {
    std::vector<std::shared_ptr<Texture>> Halves;
    std::shared_ptr<Texture> Scratch, Picture;
  };
  void Blur(Blurred& into, float strength);
  void CaptureBlur(float strength);
  void DrawSideBars();
  void DrawCall(const DrawList& list, const DrawList::Call& call);
  void DrawMasks(const DrawList& list, int block);

  std::uint32_t _id;
  bool _isVisible, _isWaitingForPictures = false;
  std::map<const Look*, Program> _programs;
  std::size_t _preparedShaders = 0;
  Program _copy, _blurProgram, _sideBar;
  unsigned _narrow = 0, _wide = 0, _empty = 0, _buffers[3] = {};

  unsigned _screenFrame = 0;
  Target _target;
  std::vector<Target> _outer;  // the targets to return to when the open layers end
  std::vector<std::shared_ptr<Texture>> _layers;
  Blurred _behind;  // what translucent materials show
  Blurred _beside;  // what the bars beside the game show
  std::shared_ptr<Texture> _screen;
  const DrawList::Segment* _camera = nullptr;
  int _maskBlock = -1;
  float _view[8] = {};
};

}  // namespace Engine
