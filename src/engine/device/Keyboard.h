#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/frame/Loop.h"

namespace Engine {

enum class KeyboardState { Visible, Done, Canceled, LostFocus };

// The state of one text input session. The code that opened the keyboard polls it every frame.
struct KeyboardText {
  std::string text;
  int limit = 0;  // in UTF-16 code units; 0 means no limit
  KeyboardState state = KeyboardState::Visible;
  std::size_t caret = 0;       // the byte of the text before which the next letters go
  bool isAllSelected = false;  // the next letters replace the text
  std::string composition;     // the unfinished letters of an input method, at the caret

  std::string Shown(bool hasCaret) const;  // the text as the player sees it while writing
  bool IsVisible() const { return state == KeyboardState::Visible; }
};

// The on-screen keyboard. It edits one text at a time: opening another one ends the current session. Input comes from a
// window, a script or a test.
class Keyboard : public Service {
 public:
  using Service::Service;
  static Keyboard& Current() { return Loop::Of<Keyboard>(); }

  std::shared_ptr<const KeyboardText> Open(std::string text, int limit = 500);
  void Close(const std::shared_ptr<const KeyboardText>& text);  // does nothing if that session has already ended
  bool IsOpen() const { return _text != nullptr; }
  const KeyboardText* Text() const { return _text.get(); }  // the text being edited, or null

  void Type(std::string_view letters);
  void Compose(std::string_view letters);  // replaces the unfinished letters of an input method
  void Erase();                            // deletes the character before the caret
  void Delete();                           // deletes the one behind it
  enum class Step { Back, Forward, ToStart, ToEnd };
  void MoveCaret(Step step);
  void SelectAll();
  void Finish(KeyboardState how = KeyboardState::Done);

 private:
  bool TakeSelection();  // deletes the selected text; false if there is none
  std::shared_ptr<KeyboardText> _text;
};

}  // namespace Engine
