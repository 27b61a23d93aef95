#include "engine/draw/Window.h"

#include <SDL.h>

#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"

namespace Engine {

Window::Window(const std::string& title, Vec2Int size, bool isHidden) {
  SDL_SetMainReady();
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    _window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                   (isHidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_SHOWN));
    if (_window) _context = SDL_GL_CreateContext(_window);
  }
  if (!_context) {
    Log::Error("The game cannot be drawn: {}", SDL_GetError());
    return;
  }
  SDL_GL_SetSwapInterval(1);
  _device = std::make_unique<Device>(!isHidden && std::string(SDL_GetCurrentVideoDriver()) != "offscreen");
  if (!isHidden) Atlas::Get().LoadAhead();
  if (Loop::IsRunning()) Measure();
}

// SDL and the driver are left as they are: once they are unloaded, their memory reads as leaked.
Window::~Window() {
  _device.reset();
  if (_window) SDL_HideWindow(_window);
}

void Window::SetSize(Vec2Int size) {
  if (!_window) return;
  SDL_SetWindowSize(_window, size.x, size.y);
  if (Loop::IsRunning()) Measure();
}

void Window::Measure() {
  if (!_window) return;
  Vec2Int pixels;
  SDL_GL_GetDrawableSize(_window, &pixels.x, &pixels.y);
  Screen::Current().SetWindow(pixels);
}

void Window::Present() {
  if (_device) SDL_GL_SwapWindow(_window);
}

}  // namespace Engine
