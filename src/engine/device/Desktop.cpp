/*
 * Drives the engine's loop from a desktop window. Run connects engine events to SDL and the
 * desktop, then repeats one cycle: read events, measure the window, step the loop, present and
 * wait for the end of the frame. Apart from the full-screen key, SDL events go first to the open
 * keyboard and, if that does not take them, to the application or the touches. While the game is
 * paused with nothing pending, the cycle ends after the events. StepWithoutInput runs a single
 * frame of fixed length and drops all events but quitting.
 */
#include "engine/device/Desktop.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>

#include "engine/base/Log.h"
#include "engine/device/Application.h"
#include "engine/device/DebugPanel.h"
#include "engine/device/DesktopNotification.h"
#include "engine/device/Keyboard.h"
#include "engine/device/LocalNotifications.h"
#include "engine/device/OtherApplications.h"
#include "engine/device/ShareSheet.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/input/Touches.h"

namespace Engine {

namespace {
constexpr double UsualFrame = 1.0 / 60, LongestFrame = 1.0 / 3;

double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
}  // namespace

void Desktop::Run() {
  Application& application = _loop.Get<Application>();
  _loop.Get<OtherApplications>().AddressOpened.Add(this, [](const std::string& address) {
    if (SDL_OpenURL(address.c_str()) != 0) Log::Warning("{} cannot be opened: {}", address, SDL_GetError());
  });
  _loop.Get<ShareSheet>().Shown.Add(this, [](const std::string& text) {
    if (SDL_SetClipboardText(text.c_str()) != 0) Log::Warning("The text cannot be copied: {}", SDL_GetError());
  });
  LocalNotifications& notifications = _loop.Get<LocalNotifications>();
  application.Asking.Add(this, [this] { _window.Raise(); });
  const auto isInBackground = [&application] { return application.IsPaused() || !application.HasFocus(); };
  notifications.Due.Add(this, [isInBackground](const LocalNotification& one) {
    if (isInBackground()) ShowDesktopNotification(one.title, one.body);
  });
  // Starts one usual frame in the past, so the first step lasts about 1/60 s and not zero.
  double last = Now() - UsualFrame;
  while (!application.HasQuit()) {
    ReadEvents(application.IsPaused());
    if (isInBackground()) notifications.ShowDue();
    if (application.IsPaused() && !application.HasPendingChanges()) {
      // Moved along during the pause, so the first step after it is a usual frame and not as long
      // as the pause.
      last = Now() - UsualFrame;
      // This does not spin, because ReadEvents waits up to 100 ms while the game is paused.
      continue;
    }
    _window.Measure();
    const double start = Now();
    // A stall is cut to 1/3 s: after a hang of 2 s the game advances by 0.33 s and the rest is
    // lost.
    _loop.Step(static_cast<float>(std::min(start - last, LongestFrame)));
    last = start;
    _window.Present();
    // Counted from the start of the frame, so its own work is included: at 60 frames per second, 5
    // ms of work leaves about 10.7 ms of sleep.
    if (application.TargetFrameRate > 0) WaitUntil(start + 1.0 / application.TargetFrameRate);
  }
}

void Desktop::StepWithoutInput(float seconds) {
  SDL_Event event;
  while (SDL_PollEvent(&event))
    if (event.type == SDL_QUIT || (event.type == SDL_WINDOWEVENT && event.window.event == SDL_WINDOWEVENT_CLOSE))
      _loop.Get<Application>().Quit();
  _window.Measure();
  // Deadlines advance by the frame length, so small oversleeps do not add up. A frame that is
  // already late restarts the schedule from now, so the following ones are not rushed.
  _next = std::max(_next + seconds, Now());
  _loop.Step(seconds);
  _window.Present();
  WaitUntil(_next);
}

// Wakes slightly early, because sleeping is imprecise and vsync does the rest of the waiting.
void Desktop::WaitUntil(double time) const {
  constexpr double Slack = 0.001;
  const double left = time - Now() - Slack;
  if (left > 0) std::this_thread::sleep_for(std::chrono::duration<double>(left));
}

void Desktop::ReadEvents(bool waits) {
  SDL_Event event;
  // Waits for the first event only; the loop below takes the rest without waiting.
  if (waits && SDL_WaitEventTimeout(&event, 100)) HandleEvent(event);
  while (SDL_PollEvent(&event)) HandleEvent(event);
}

void Desktop::HandleEvent(const SDL_Event& event) {
  Application& application = _loop.Get<Application>();
  Touches& touches = _loop.Get<Touches>();
  // Checked before the text input so that it also works while writing. Repeats are left out, or a
  // held key would keep switching back and forth.
  if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
    return _window.SetFullScreen(!_window.IsFullScreen());
  if (HandleTextInput(event)) return;
  switch (event.type) {
    case SDL_QUIT:
    case SDL_APP_TERMINATING: application.Quit(); break;
    case SDL_APP_WILLENTERBACKGROUND: application.Pause(true); break;
    case SDL_APP_DIDENTERFOREGROUND: application.Pause(false); break;
    case SDL_WINDOWEVENT:
      switch (event.window.event) {
        case SDL_WINDOWEVENT_CLOSE: application.Close(); break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: application.ChangeFocus(true); break;
        case SDL_WINDOWEVENT_FOCUS_LOST: application.ChangeFocus(false); break;
        case SDL_WINDOWEVENT_HIDDEN:
        case SDL_WINDOWEVENT_MINIMIZED: application.Pause(true); break;
        case SDL_WINDOWEVENT_SHOWN:
        case SDL_WINDOWEVENT_MAXIMIZED:
        case SDL_WINDOWEVENT_RESTORED: application.Pause(false); break;
      }
      break;
    case SDL_KEYDOWN:
      if (event.key.repeat) break;
      switch (event.key.keysym.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: touches.Press(Key::Back); break;
        case SDLK_F1: _loop.Get<DebugPanel>().Toggle(); break;
        case SDLK_g: touches.Press(Key::G); break;
        case SDLK_h: touches.Press(Key::H); break;
        case SDLK_F7: touches.Press(Key::F7); break;
        case SDLK_F9: touches.Press(Key::F9); break;
      }
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      // SDL also makes mouse events out of touches. They are skipped, as the finger events already
      // report the same press.
      if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) break;
      touches.Push({event.type == SDL_MOUSEBUTTONDOWN ? RawInput::Kind::Down : RawInput::Kind::Up, 0,
                    FromWindow(Vec2Int(event.button.x, event.button.y))});
      break;
    case SDL_MOUSEMOTION:
      if (event.motion.which == SDL_TOUCH_MOUSEID) break;
      touches.Move(FromWindow(Vec2Int(event.motion.x, event.motion.y)));
      break;
    case SDL_MOUSEWHEEL: {
      int x, y;
      SDL_GetMouseState(&x, &y);
      touches.Turn(FromWindow(Vec2Int(x, y)), {event.wheel.preciseX, event.wheel.preciseY});
      break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: HandleTouch(event); break;
  }
}

bool Desktop::HandleTextInput(const SDL_Event& event) {
  Keyboard& keyboard = _loop.Get<Keyboard>();
  if (!keyboard.IsOpen()) return false;
  if (event.type == SDL_TEXTINPUT) return keyboard.Type(event.text.text), true;
  if (event.type == SDL_TEXTEDITING) return keyboard.Compose(event.edit.text), true;
  if (event.type == SDL_MOUSEBUTTONDOWN && event.button.button == SDL_BUTTON_MIDDLE)
    return Paste(SDL_GetPrimarySelectionText()), true;
  if (event.type != SDL_KEYDOWN) return false;
  const bool isControl = event.key.keysym.mod & KMOD_CTRL, isShift = event.key.keysym.mod & KMOD_SHIFT;
  using Step = Keyboard::Step;
  switch (event.key.keysym.sym) {
    case SDLK_RETURN:
    case SDLK_KP_ENTER: keyboard.Finish(KeyboardState::Done); break;
    case SDLK_ESCAPE:
    case SDLK_AC_BACK: keyboard.Finish(KeyboardState::Canceled); break;
    case SDLK_BACKSPACE: keyboard.Erase(); break;
    case SDLK_DELETE: keyboard.Delete(); break;
    case SDLK_LEFT: keyboard.MoveCaret(Step::Back); break;
    case SDLK_RIGHT: keyboard.MoveCaret(Step::Forward); break;
    case SDLK_UP:
    case SDLK_HOME: keyboard.MoveCaret(Step::ToStart); break;
    case SDLK_DOWN:
    case SDLK_END: keyboard.MoveCaret(Step::ToEnd); break;
    case SDLK_INSERT:
      if (isShift) Paste(SDL_GetClipboardText());
      if (isControl) SDL_SetClipboardText(keyboard.Text()->text.c_str());
      break;
    case SDLK_a:
      if (isControl) keyboard.SelectAll();
      break;
    case SDLK_c:
    case SDLK_x:
      if (!isControl || !keyboard.Text()->isAllSelected) break;
      SDL_SetClipboardText(keyboard.Text()->text.c_str());
      if (event.key.keysym.sym == SDLK_x) keyboard.Erase();
      break;
    case SDLK_v:
      if (isControl) Paste(SDL_GetClipboardText());
      break;
  }
  // Keys without a meaning here are swallowed, too, so typing g or h does not also press a game
  // key.
  return true;
}

void Desktop::Paste(char* text) {
  // The text stays allocated until Type has returned. Strings from SDL's clipboard functions have
  // to be freed with SDL_free.
  _loop.Get<Keyboard>().Type(text);
  SDL_free(text);
}

void Desktop::HandleTouch(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  const int finger = FingerOf(touch.fingerId);
  Vec2Int size;
  SDL_GetWindowSize(_window.Handle(), &size.x, &size.y);
  // SDL gives touch places as fractions of the window, so 0.5 in a width of 800 is point 400.
  const Vec2 place = FromWindow({touch.x * static_cast<float>(size.x), touch.y * static_cast<float>(size.y)});
  Touches& touches = _loop.Get<Touches>();
  if (event.type == SDL_FINGERDOWN) touches.Press(place, finger);
  if (event.type == SDL_FINGERMOTION) touches.Move(place, finger);
  if (event.type != SDL_FINGERUP) return;
  touches.Release(place, finger);
  // The number is freed only after the release was reported with it; the next new touch can then
  // take it.
  _fingers[static_cast<std::size_t>(finger - 1)] = 0;
}

// Maps the system's ever-growing touch ids to small, reused finger numbers.
int Desktop::FingerOf(std::int64_t touch) {
  // Slots hold the id plus one, because 0 marks a free slot and an id may be 0. Ids 7 and 8 are
  // stored as 8 and 9 and become fingers 1 and 2. When 7 lifts, a new id 12 takes the first slot
  // and becomes finger 1, while 8 stays finger 2.
  auto at = std::find(_fingers.begin(), _fingers.end(), touch + 1);
  if (at == _fingers.end()) at = std::find(_fingers.begin(), _fingers.end(), 0);
  if (at == _fingers.end()) at = _fingers.insert(at, 0);
  *at = touch + 1;
  return static_cast<int>(at - _fingers.begin()) + 1;
}

Vec2 Desktop::FromWindow(Vec2 point) const {
  Vec2Int size;
  SDL_GetWindowSize(_window.Handle(), &size.x, &size.y);
  const Screen& screen = _loop.Get<Screen>();
  const Vec2 pixels = screen.WindowPixels();
  // Points are scaled to pixels first: with 800 points and 1600 pixels across, 100 becomes 200.
  // The lower bound of 1 avoids a division by zero when the window has no size.
  return screen.FromWindow({point.x * pixels.x / static_cast<float>(std::max(1, size.x)),
                            point.y * pixels.y / static_cast<float>(std::max(1, size.y))});
}

}  // namespace Engine
