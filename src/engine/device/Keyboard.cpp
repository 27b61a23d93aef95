/*
 * Edits one text session in place and tells its opener how it ended. Open hands out a shared
 * KeyboardText, which the editing methods change until Finish sets the final state and lets go of
 * it; from then on they do nothing until the next Open. A selection covers the whole text, and
 * typing or deleting uses it up first.
 */
#include "engine/device/Keyboard.h"

#include <algorithm>
#include <utility>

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
  _text->composition.clear();
  if (letters.empty()) return;  // such as a clipboard that holds a picture
  TakeSelection();
  std::string line;
  for (const char letter : letters)
    if (letter != '\r') line += letter == '\n' || letter == '\t' ? ' ' : letter;
  // Counted after the selection is gone, so replaced text frees its room. With a limit of 5 and 3
  // units kept, "abcd" adds "ab".
  if (_text->limit > 0) line = CutToUnits(line, std::max(0, _text->limit - CountUnits(_text->text)));
  _text->text.insert(_text->caret, line);
  _text->caret += line.size();
}

void Keyboard::Compose(std::string_view letters) {
  if (!_text) return;
  if (!letters.empty()) TakeSelection();
  _text->composition = letters;
}

bool Keyboard::TakeSelection() {
  if (!std::exchange(_text->isAllSelected, false)) return false;
  _text->text.clear();
  _text->caret = 0;
  return true;
}

void Keyboard::Erase() {
  // The order matters: a selection is deleted as a whole, and back() below needs a character
  // before the caret.
  if (!_text || TakeSelection() || _text->caret == 0) return;
  const std::size_t size = SplitCharacters(std::string_view(_text->text).substr(0, _text->caret)).back().size();
  _text->caret -= size;
  _text->text.erase(_text->caret, size);
}

void Keyboard::Delete() {
  if (!_text || TakeSelection()) return;
  _text->text.erase(_text->caret, FirstCharacter(std::string_view(_text->text).substr(_text->caret)).size());
}

void Keyboard::MoveCaret(Step step) {
  if (!_text) return;
  const std::string_view before = std::string_view(_text->text).substr(0, _text->caret);
  const std::string_view behind = std::string_view(_text->text).substr(_text->caret);
  // Leaving a selection takes no single step: Back goes to the start of the text and Forward to
  // its end.
  const bool wasSelected = std::exchange(_text->isAllSelected, false);
  if (step == Step::ToStart || (step == Step::Back && wasSelected))
    _text->caret = 0;
  else if (step == Step::ToEnd || (step == Step::Forward && wasSelected))
    _text->caret = _text->text.size();
  else if (step == Step::Forward)
    _text->caret += FirstCharacter(behind).size();
  else if (!before.empty())
    _text->caret -= SplitCharacters(before).back().size();
}

void Keyboard::SelectAll() {
  if (_text) _text->isAllSelected = !_text->text.empty();
}

std::string KeyboardText::Shown(bool hasCaret) const {
  const bool isAtEnd = caret == text.size();  // elsewhere a blinking caret would push the letters behind it
  std::string shown = text;
  // With the caret at 1, "abc" shows as "a|bc" whatever hasCaret is; at 3 it shows as "abc|" or
  // "abc ".
  return shown.insert(caret, composition + (isAllSelected ? "" : hasCaret || !isAtEnd ? "|" : " "));
}

void Keyboard::Finish(KeyboardState how) {
  if (!_text) return;
  // The opener's pointer outlives the reset below, so the final state and text can still be read.
  _text->state = how;
  _text = nullptr;
}

}  // namespace Engine
