#pragma once
#include "engine/base/Event.h"
#include "engine/canvas/Control.h"

namespace Engine {

// Is on or off, and changes with each click.
class Toggle : public Control, public ClickHandler {
 public:
  Ref<Object> mark;  // shown while it is on
  Event<bool> Changed;

  bool IsChecked() const { return _isChecked; }
  void SetChecked(bool checked, bool tells = true);

  void OnEnabled() override { ShowMark(); }
  void OnPointerClick(PointerEvent&) override {
    if (IsInteractable()) SetChecked(!_isChecked);
  }

 private:
  void ShowMark() {
    if (mark) mark->SetActive(_isChecked);
  }
  bool _isChecked = false;
};

inline void Toggle::SetChecked(bool checked, bool tells) {
  if (checked == _isChecked) return;
  _isChecked = checked;
  ShowMark();
  if (tells) Changed.Raise(checked);
}

}  // namespace Engine
