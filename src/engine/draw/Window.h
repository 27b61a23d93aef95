#pragma once
#include <memory>
#include <string>

#include "engine/base/Math.h"
#include "engine/draw/Device.h"

struct SDL_Window;

namespace Engine {

// The window of the game. Without a desktop (SDL_VIDEODRIVER=offscreen) it works just the same, unseen.
class Window {
 public:
  // Logs one line and has no device when there is no way to draw.
  Window(const std::string& title, Vec2Int size, bool isHidden = false);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  bool CanDraw() const { return _device != nullptr; }
  void SetSize(Vec2Int size);
  // Once a frame, before the loop steps: tells the screen when the window has another size.
  void Measure();
  // Shows what was drawn, and waits for the display when it has a beat of its own.
  void Present();

  SDL_Window* Handle() const { return _window; }

 private:
  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  std::unique_ptr<Device> _device;
};

}  // namespace Engine
