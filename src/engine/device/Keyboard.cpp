#include "engine/device/Keyboard.h"

#include "engine/text/Characters.h"

namespace Engine {

std::shared_ptr<const KeyboardText> Keyboard::Open(std::string text, int limit) {
  Finish(KeyboardState::LostFocus);
  _text = std::make_shared<KeyboardText>();
  _text->limit = limit;
  Type(text);
  return _text;
}

void Keyboard::Close(const std::shared_ptr<const KeyboardText>& text) {
  if (text && text == _text) Finish(KeyboardState::Canceled);
}

void Keyboard::Type(std::string_view letters) {
  if (!_text) return;
  for (const char letter : letters)
    if (letter != '\r') _text->text += letter == '\n' || letter == '\t' ? ' ' : letter;  // a single line
  if (_text->limit > 0) _text->text = CutToUnits(_text->text, _text->limit);
}

void Keyboard::Erase() {
  if (!_text || _text->text.empty()) return;
  const std::size_t last = SplitCharacters(_text->text).back().size();
  _text->text.resize(_text->text.size() - last);
}

void Keyboard::Finish(KeyboardState how) {
  if (!_text) return;
  _text->state = how;
  _text = nullptr;
}

}  // namespace Engine
