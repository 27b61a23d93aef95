#pragma once
#include <map>
#include <memory>
#include <vector>

#include "engine/draw/DrawList.h"

namespace Engine {

struct Look;

// The graphics chip, through OpenGL ES 3. It exists as long as there is a window.
class Device {
 public:
  // What no window shows is drawn into a picture of its own: that of a hidden window cannot be trusted.
  explicit Device(bool isSeen);
  ~Device();
  Device(const Device&) = delete;
  Device& operator=(const Device&) = delete;

  static Device* Get();
  static void Forget(Texture& texture);

  void Draw(const DrawList& list);
  Picture Read() const;  // what was just drawn of the game

 private:
  struct Program {
    unsigned Name = 0;
    int View, Values, Keywords, Time, Area, Step;
  };
  // What is drawn into: the screen, a texture, or a layer.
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
  void Aim(const Target& target);
  void BeginCamera(const DrawList::Segment& segment);
  void BeginLayer();
  void EndLayer(float alpha);
  void TakeBlur(float strength);
  void DrawCall(const DrawList& list, const DrawList::Call& call);
  void DrawMasks(const DrawList& list, int block);

  std::uint32_t _id;
  bool _isSeen;
  std::map<const Look*, Program> _programs;
  Program _copy, _soften;
  unsigned _narrow = 0, _wide = 0, _empty = 0, _buffers[3] = {};

  unsigned _screenFrame = 0;
  Target _target;
  std::vector<Target> _outer;  // around the layers that are open
  std::vector<std::shared_ptr<Texture>> _layers;
  std::vector<std::shared_ptr<Texture>> _smaller;
  std::shared_ptr<Texture> _screen, _softer, _blur;
  const DrawList::Segment* _camera = nullptr;
  int _maskBlock = -1;
  float _view[8] = {};
};

}  // namespace Engine
