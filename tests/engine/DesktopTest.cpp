/*
 * Feeds made-up SDL events to the desktop main loop and checks the touches and keys that the game
 * sees. Play sends one event per frame, notes the input at the end of the next one and returns the
 * notes, one per event, once a final quit event has ended the loop.
 */
#include <SDL.h>

#include "engine/device/Application.h"
#include "engine/device/Desktop.h"
#include "engine/device/Keyboard.h"
#include "engine/input/Touches.h"
#include "support/PictureTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

SDL_Event MouseButton(Uint32 type, int x, int y, Uint8 button = SDL_BUTTON_LEFT) {
  return {.button = {.type = type, .button = button, .x = x, .y = y}};
}
SDL_Event Motion(int x, int y) { return {.motion = {.type = SDL_MOUSEMOTION, .x = x, .y = y}}; }
SDL_Event KeyDown(SDL_Keycode key) { return {.key = {.type = SDL_KEYDOWN, .keysym = {.sym = key}}}; }
SDL_Event OfWindow(Uint8 what) { return {.window = {.type = SDL_WINDOWEVENT, .event = what}}; }

class DesktopTest : public PictureTest {
 protected:
  // Sends one event before each frame, then closes the window. Returns the input that the game saw in each frame.
  std::vector<std::string> Play(std::vector<SDL_Event> events) {
    SetWindow(600, 480);  // the game area is 270 pixels wide and starts at x = 165
    // Pumping first moves waiting system events, such as those of the resize, into SDL's queue, so
    // that the flush removes them too and they do not disturb the first frames.
    SDL_PumpEvents();
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    events.push_back({.type = SDL_QUIT});
    Application::Current().TargetFrameRate = 0;
    const Touches& touches = Touches::Current();
    std::vector<std::string> seen;
    std::size_t next = 0;
    const Tracked listener;
    World->In(Phase::FrameEnd).Add(&listener, [&] {
      std::string now = touches.WasPressed(Key::Back) ? "back" : "";
      constexpr const char* Phases[] = {"began", "moved", "rests", "ended", "canceled"};
      for (const Touch& touch : touches.All())
        now += Format("{} {} {}", Phases[static_cast<int>(touch.Phase)], std::lround(touch.Position.x),
                      std::lround(touch.Position.y));
      if (next == events.size()) return;
      // An event pushed at the end of one frame shows its effect in the next, so the first frame
      // has nothing to note. With six events and the quit, frames two to seven give six notes.
      if (next > 0) seen.push_back(now);
      SDL_PushEvent(&events[next++]);
    });
    Desktop(*World, Window()).Run();
    return seen;
  }
};

TEST_F(DesktopTest, TheLeftMouseButtonActsAsATouchInTheGameArea) {
  // The 270 pixels of the game area stand for 1080 units, 4 per pixel, and y is flipped: (300,
  // 240) becomes (300 - 165) * 4 = 540 and (480 - 240) * 4 = 960. Releasing the right button
  // leaves the touch resting.
  EXPECT_THAT(Play({Motion(10, 10), MouseButton(SDL_MOUSEBUTTONDOWN, 165, 480), Motion(300, 240),
                    MouseButton(SDL_MOUSEBUTTONUP, 0, 0, SDL_BUTTON_RIGHT), MouseButton(SDL_MOUSEBUTTONUP, 435, 0),
                    KeyDown(SDLK_ESCAPE)}),
              ElementsAre("", "began 0 0", "moved 540 960", "rests 540 960", "ended 1080 1920", "back"));
}

TEST_F(DesktopTest, LosingFocusCancelsTheTouch) {
  EXPECT_THAT(Play({MouseButton(SDL_MOUSEBUTTONDOWN, 300, 240), OfWindow(SDL_WINDOWEVENT_FOCUS_LOST),
                    MouseButton(SDL_MOUSEBUTTONUP, 300, 240)}),
              ElementsAre("began 540 960", "canceled 540 960", ""));
}

TEST_F(DesktopTest, EscapeCancelsTextInputBeforeItActsAsBack) {
  const auto text = Keyboard::Current().Open("ab");
  // While the keyboard is open it uses up the first Escape, so Back appears with the second.
  EXPECT_THAT(Play({KeyDown(SDLK_BACKSPACE), KeyDown(SDLK_ESCAPE), KeyDown(SDLK_ESCAPE)}), ElementsAre("", "", "back"));
  EXPECT_EQ(text->text, "a");
  EXPECT_EQ(text->state, KeyboardState::Canceled);
}

}  // namespace
