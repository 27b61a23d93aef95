#pragma once
#include <memory>
#include <string>

#include "engine/base/Math.h"
#include "engine/draw/Device.h"

struct SDL_Window;

namespace Engine {

// The game's SDL window and OpenGL context. It also works headless (SDL_VIDEODRIVER=offscreen).
class Window {
 public:
  // Without a size it takes the place of the last time, or one that suits the desktop. If no OpenGL context can be
  // created, it logs an error and CanDraw is false.
  explicit Window(const std::string& title, Vec2Int size = {}, bool isHidden = false);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  bool CanDraw() const { return _device != nullptr; }
  bool IsOnDesktop() const { return _isVisible; }
  void SetSize(Vec2Int size);
  void SetFullScreen(bool isFull);
  bool IsFullScreen() const;
  void Raise();  // before the other windows, also from the task bar
  // Passes the window's size to Screen. Call it once per frame, before the loop steps.
  void Measure();
  // Swaps the buffers, waiting for vsync if the display has it.
  void Present();

  SDL_Window* Handle() const { return _window; }

 private:
  struct Place;
  void FindPlace(Place& place) const;
  void Remember();

  SDL_Window* _window = nullptr;
  void* _context = nullptr;
  std::unique_ptr<Device> _device;
  std::unique_ptr<Place> _place;  // where the window is to be the next time; null if a size was asked for
  bool _isVisible = false;
};

}  // namespace Engine
