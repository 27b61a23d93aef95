#include "engine/draw/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "engine/frame/FrameMeter.h"

namespace Engine {

namespace {

constexpr Vec2Int SmallestSize{135, 240};

bool HasDesktop() { return std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen"; }

// Shrinks the size to fit the desktop. The aspect ratio is kept, so that screen coordinates do not change.
Vec2Int FitOnDesktop(Vec2Int size) {
  constexpr int TitleBar = 48;
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.h <= TitleBar) return size;
  const double part = std::min({1.0, static_cast<double>(room.w) / size.x, (room.h - TitleBar) / (1.0 * size.y)});
  return {static_cast<int>(std::ceil(size.x * part)), static_cast<int>(std::ceil(size.y * part))};
}

bool NeedsFullSizeArt(Vec2Int pixels) { return Screen::ColumnWidth(pixels) > Screen::Width / 2; }

}  // namespace

Window::Window(const std::string& title, Vec2Int size, bool isHidden) {
  if (!isHidden) {
    Atlas::Get().UseHalfSize(!NeedsFullSizeArt(size));
    Atlas::Get().LoadAhead();  // loads in the background while the driver starts
  }
  SDL_SetMainReady();
  // The game is an ordinary window, so the compositor and the screen saver stay on.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  bool isVisible = false;
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
    isVisible = !isHidden && HasDesktop();
    if (isVisible) size = FitOnDesktop(size);
    if (!isHidden && !isVisible && !SDL_getenv("SDL_VIDEODRIVER"))
      Log::Warning("There is no desktop: the game runs headless");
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
  if (isVisible) SDL_SetWindowMinimumSize(_window, SmallestSize.x, SmallestSize.y);
  _device = std::make_unique<Device>(isVisible);
  if (Loop::IsRunning()) Measure();
}

// SDL and the driver are not shut down, because the leak checker reports their memory once they are unloaded.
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
  // It never changes back, so that dragging the window's edge does not load the art again and again.
  if (NeedsFullSizeArt(pixels)) Atlas::Get().UseHalfSize(false);
}

void Window::Present() {
  if (!_device) return;
  const FrameMeter::Part part(FrameMeter::Work::Drawing, "Present");
  if (!_device->IsWaitingForPictures()) {
    _device->WaitForFrame();
    SDL_GL_SwapWindow(_window);
  }
  Atlas::Get().PutUnusedAway();
  // One page or shader per frame, so that the loading screen has prepared them all without standing still.
  if (Texture* page = Atlas::Get().PageToUpload())
    _device->Preload(*page);
  else
    _device->PrepareNextShader();
}

}  // namespace Engine
