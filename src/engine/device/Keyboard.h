#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/frame/Loop.h"

namespace Engine {

enum class KeyboardState { Visible, Done, Canceled, LostFocus };

// A text that the player writes. Whoever opened it looks at it in each frame.
struct KeyboardText {
  std::string text;
  int limit = 0;  // in 16-bit units; 0: none
  KeyboardState state = KeyboardState::Visible;

  bool IsVisible() const { return state == KeyboardState::Visible; }
};

// The on-screen keyboard. One text is written at a time: the next one to be opened takes the keyboard away. What the
// player does on it comes from a window, a script or a test.
class Keyboard : public Service {
 public:
  using Service::Service;
  static Keyboard& Current() { return Loop::Of<Keyboard>(); }

  std::shared_ptr<const KeyboardText> Open(std::string text, int limit = 500);
  void Close(const std::shared_ptr<const KeyboardText>& text);  // by whoever opened it
  bool IsOpen() const { return _text != nullptr; }
  const KeyboardText* Text() const { return _text.get(); }  // what is being written now, or none

  void Type(std::string_view letters);
  void Erase();  // the last character
  void Finish(KeyboardState how = KeyboardState::Done);

 private:
  std::shared_ptr<KeyboardText> _text;
};

}  // namespace Engine
