/*
 * Keeps a checked state and its mark in step; a click flips the state through SetChecked.
 */
#pragma once
#include "engine/assets/BoundEvent.h"
#include "engine/canvas/Control.h"
#include "engine/data/RecordDescription.h"

namespace Engine {

// A checkbox: a control that switches between checked and unchecked on each click.
class Toggle : public Control, public ClickHandler {
 public:
  Ref<Object> mark;  // shown while checked
  BoundEvent<bool> Changed;

  bool IsChecked() const { return _isChecked; }
  void SetChecked(bool checked, bool notify = true);

  // SetChecked leaves the mark alone when the state stays the same, so the first display is set
  // here.
  void OnEnabled() override { ShowMark(); }
  void OnPointerClick(PointerEvent&) override {
    if (IsInteractable()) SetChecked(!_isChecked);
  }

 private:
  void ShowMark() {
    if (mark) mark->SetActive(_isChecked);
  }
  bool _isChecked = false;

 public:
  static constexpr Note Notes[] = {{"_isChecked", "isChecked"}};
  BOOST_DESCRIBE_CLASS(Toggle, (Control), (mark, Changed), (), (_isChecked))
};

inline void Toggle::SetChecked(bool checked, bool notify) {
  // Without this check, a listener that sets the same value again would raise Changed endlessly.
  if (checked == _isChecked) return;
  _isChecked = checked;
  ShowMark();
  // Raised last, so that listeners find the new state and mark.
  if (notify) Changed.Raise(checked);
}

}  // namespace Engine
