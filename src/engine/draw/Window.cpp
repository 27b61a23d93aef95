#include "engine/draw/Window.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/base/Describe.h"
#include "engine/base/Folders.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/data/Record.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Screen.h"
#include "engine/frame/FrameMeter.h"
#include "engine/storage/Files.h"

namespace Engine {

namespace {

constexpr Vec2Int SmallestSize{135, 240};

bool HasDesktop() { return std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen"; }

constexpr int TitleBar = 48;

// The part of the first display that no panel covers. Its height leaves room for the window's title.
std::optional<SDL_Rect> RoomOnDesktop() {
  SDL_Rect room;
  if (SDL_GetDisplayUsableBounds(0, &room) != 0 || room.h <= TitleBar) return std::nullopt;
  return SDL_Rect{room.x, room.y, room.w, room.h - TitleBar};
}

// Shrinks the size to fit the desktop. The aspect ratio is kept, so that screen coordinates do not change.
Vec2Int FitOnDesktop(Vec2Int size) {
  const auto room = RoomOnDesktop();
  if (!room) return size;
  const double part = std::min({1.0, room->w / (1.0 * size.x), room->h / (1.0 * size.y)});
  return {static_cast<int>(std::ceil(size.x * part)), static_cast<int>(std::ceil(size.y * part))};
}

// On a display with many pixels, a window of the usual size would be tiny unless the desktop scales it.
Vec2Int UsualSize() {
  constexpr double PartOfDesktop = 0.8;
  const auto room = RoomOnDesktop();
  const int height = std::max(960, room ? static_cast<int>(room->h * PartOfDesktop) : 0);
  return FitOnDesktop({height * 9 / 16, height});
}

bool NeedsFullSizeArt(Vec2Int pixels) { return Screen::ColumnWidth(pixels) > Screen::Width / 2; }

// By default the X11 library ends the process on each error, such as one of a broken graphics driver.
void IgnoreX11Errors() {
  using Handler = int (*)(void* display, void* error);
  void* library = SDL_LoadObject("libX11.so.6");
  const auto set =
      library ? reinterpret_cast<Handler (*)(Handler)>(SDL_LoadFunction(library, "XSetErrorHandler")) : nullptr;
  if (set) set([](void*, void*) { return 0; });
}

void ShowIcon(SDL_Window* window) {
  Picture icon = Picture::Read((GeneratedRoot() / "icon.png").string());
  if (icon.bytes.empty()) return;
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.bytes.data(), icon.width, icon.height, 32,
                                                            icon.width * 4, SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

}  // namespace

// Kept in a file of the data folder.
struct Window::Place {
  static constexpr const char* File = "window.json";
  int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED, width = 0, height = 0;
  bool isMaximized = false, isFullScreen = false;
  friend bool operator==(const Place&, const Place&) = default;
  BOOST_DESCRIBE_CLASS(Place, (), (x, y, width, height, isMaximized, isFullScreen), (), ())
};

Window::Window(const std::string& title, Vec2Int size, bool isHidden) {
  if (size.x == 0) {
    _place = std::make_unique<Place>();
    std::string error;
    if (const auto text = Files::Read(Place::File)) ReadJson(*text, *_place, error);
  }
  const bool isLarge = _place && (_place->isMaximized || _place->isFullScreen);
  if (_place) size = _place->width > 0 ? Vec2Int(_place->width, _place->height) : Vec2Int(540, 960);
  if (!isHidden) {
    Atlas::Get().UseHalfSize(!isLarge && !NeedsFullSizeArt(size));
    Atlas::Get().LoadAhead();  // loads in the background while the driver starts
  }
  SDL_SetMainReady();
  // The game is an ordinary window, so the compositor and the screen saver stay on.
  SDL_SetHint(SDL_HINT_VIDEO_X11_NET_WM_BYPASS_COMPOSITOR, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
  SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the game may ask first
  SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
  IgnoreX11Errors();
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) {
    _isVisible = !isHidden && HasDesktop();
    Place place{.width = size.x, .height = size.y};
    if (_isVisible) FindPlace(place);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    _window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.width, place.height,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                   (isHidden ? SDL_WINDOW_HIDDEN : SDL_WINDOW_SHOWN) |
                                   (place.isMaximized ? SDL_WINDOW_MAXIMIZED : 0) |
                                   (place.isFullScreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0));
    if (_window) _context = SDL_GL_CreateContext(_window);
  }
  if (!_context) {
    Log::Error("The game cannot be drawn: {}", SDL_GetError());
    return;
  }
  SDL_GL_SetSwapInterval(1);
  if (_isVisible) {
    SDL_SetWindowMinimumSize(_window, SmallestSize.x, SmallestSize.y);
    ShowIcon(_window);
  }
  _device = std::make_unique<Device>(_isVisible);
  if (Loop::IsRunning()) Measure();
}

// SDL and the driver are not shut down, because the leak checker reports their memory once they are unloaded.
Window::~Window() {
  if (_place && _isVisible) Guarded([&] { Files::Write(Place::File, WriteJson(*_place)); });
  _device.reset();
  if (_window) SDL_HideWindow(_window);
}

// Takes the place of the last time if it is still on a display, and else the middle of the free part of the desktop.
void Window::FindPlace(Place& place) const {
  if (_place && _place->width >= SmallestSize.x && _place->height >= SmallestSize.y) {
    place = *_place;
    const SDL_Rect top{place.x, place.y, place.width, TitleBar};
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i)
      if (SDL_Rect room, seen; SDL_GetDisplayUsableBounds(i, &room) == 0 && SDL_IntersectRect(&room, &top, &seen) &&
                               seen.w > TitleBar && place.height <= room.h)
        return;
  }
  const Vec2Int size = _place ? UsualSize() : FitOnDesktop({place.width, place.height});
  place.width = size.x, place.height = size.y;
  place.x = place.y = SDL_WINDOWPOS_CENTERED;
  if (const auto room = RoomOnDesktop())
    place.x = room->x + (room->w - size.x) / 2, place.y = room->y + (room->h - size.y) / 2;
}

// A window that fills the screen keeps the place to which it returns.
void Window::Remember() {
  if (!_place || !_isVisible) return;
  const std::uint32_t flags = SDL_GetWindowFlags(_window);
  if (flags & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) return;
  Place now = *_place;
  now.isFullScreen = flags & SDL_WINDOW_FULLSCREEN;
  if (!now.isFullScreen) now.isMaximized = flags & SDL_WINDOW_MAXIMIZED;
  if (!now.isMaximized && !now.isFullScreen) {
    int left = 0, top = 0;  // a new window's position is that of its frame
    SDL_GetWindowBordersSize(_window, &top, &left, nullptr, nullptr);
    SDL_GetWindowPosition(_window, &now.x, &now.y);
    now.x -= left, now.y -= top;
    SDL_GetWindowSize(_window, &now.width, &now.height);
  }
  *_place = now;
}

bool Window::IsFullScreen() const { return _window && SDL_GetWindowFlags(_window) & SDL_WINDOW_FULLSCREEN; }
void Window::SetFullScreen(bool isFull) {
  if (!_isVisible) return;
  const bool wasMaximized = _place && _place->isMaximized;
  SDL_SetWindowFullscreen(_window, isFull ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
  if (!isFull && wasMaximized) SDL_MaximizeWindow(_window);  // some window managers forget it meanwhile
}

void Window::Raise() {
  if (!_isVisible) return;
  if (SDL_GetWindowFlags(_window) & SDL_WINDOW_MINIMIZED) {
    SDL_RestoreWindow(_window);
    if (_place && _place->isMaximized) SDL_MaximizeWindow(_window);  // which the call before takes back
  }
  SDL_RaiseWindow(_window);
}

void Window::SetSize(Vec2Int size) {
  if (!_window) return;
  SDL_SetWindowSize(_window, size.x, size.y);
  if (Loop::IsRunning()) Measure();
}

void Window::Measure() {
  if (!_window) return;
  Remember();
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
