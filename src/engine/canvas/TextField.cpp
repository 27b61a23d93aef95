/*
 * Copies the text of a keyboard session into the field while it is being edited. Write opens the
 * session, OnFrame passes its text through SetText, and StopWriting closes it and raises Finished.
 */
#include "engine/canvas/TextField.h"

#include <cmath>

#include "engine/frame/Time.h"
#include "engine/text/Characters.h"

namespace Engine {

void TextField::SetText(std::string_view text) {
  if (characterLimit > 0) text = CutToUnits(text, characterLimit);
  if (text == _text) return;
  _text = text;
  UpdateVisuals();
  Changed.Raise(_text);
}

void TextField::Write() {
  if (isReadOnly || !IsInteractable() || IsWriting()) return;
  _textBefore = _text;
  _session = Keyboard::Current().Open(_text, characterLimit);
  if (isSuggestion) Keyboard::Current().SelectAll();
}

void TextField::StopWriting() {
  if (!_session) return;
  // _session is already null when Close runs, so IsWriting is false from here on, also for the
  // listeners of Finished.
  Keyboard::Current().Close(std::exchange(_session, nullptr));
  if (_text != _textBefore) isSuggestion = false;
  UpdateVisuals();
  Finished.Raise(_text);
}

void TextField::OnFrame() {
  if (!_session) return;
  // The copy keeps the session alive: SetText raises Changed, and a listener may call StopWriting,
  // which clears _session.
  const auto session = _session;
  SetText(session->state == KeyboardState::Canceled ? _textBefore : session->text);
  if (!session->IsVisible()) StopWriting();
  UpdateVisuals();
}

void TextField::UpdateVisuals() {
  if (hint) hint->SetActive(_text.empty() && !(_session && !_session->composition.empty()));
  if (!label) return;
  label->hasMarkup = false;
  std::string shown = _session ? _session->Shown(std::fmod(Time::UnscaledNow(), 1.0) < 0.5) : _text;
  if (label->text != shown) label->text = std::move(shown);
  label->isSelected = _session && _session->isAllSelected;
}

}  // namespace Engine
