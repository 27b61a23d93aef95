/*
 * Steers a tooltip by the touches of each frame. Opening disables the button that asked for it,
 * and closing enables it again. In between, OnButtonDown only records which button was pressed,
 * and OnPress, called from OnFrame, acts on it: a press elsewhere closes at once, while a press on
 * the own button hides the container and leaves the closing to the release.
 */
#pragma once
#include <set>

#include "engine/input/Touches.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BaseTooltipProperties.h"
#include "ui/popups/TooltipPointerHandler.h"

// A tooltip stays until the next touch. A touch on its own button closes it when the finger goes up, so that the same
// touch does not open it again.
template <class T>
class BaseTooltipPopup : public AWindowController<T> {
 public:
  Ref<Object> container;

  void OnFrame() override {
    const Engine::Touches& touches = Engine::Touches::Current();
    if (touches.IsButtonDown())
      OnPress();
    else if (touches.IsButtonUp() && _isRequestingButtonClickedDown)
      this->UI_Close();
  }

  bool OnBackKey() override {
    this->UI_Close();
    return true;
  }

  void OnDestroyed() override {
    AWindowController<T>::OnDestroyed();
    if (GameStatus::IsReloadDestroy) _tooltipPointerHandlerAddedButtonIds.clear();  // the buttons are destroyed too
  }

 protected:
  virtual void UpdateDisplay() {}

  void On_UIOPen() override {
    AWindowController<T>::On_UIOPen();
    container->SetActive(true);
    // Touches reach the buttons below it.
    if (Object* background = this->GetObject().Find("background")) background->SetActive(false);
    BaseTooltipProperties& given = this->Properties();
    given.OnOpen();
    if (given.requestingButton) {
      GenericButton& button = *given.requestingButton;
      // The second part of the result is true only for a new id, so a button that opens this
      // tooltip many times gets one handler from it.
      if (_tooltipPointerHandlerAddedButtonIds.insert(button.GetObject().Id()).second)
        button.GetObject().template Add<TooltipPointerHandler>().Initialize(button);
      button.interactable = false;
    }
    UpdateDisplay();
    Signals::Get<TooltipPopupRequestingButtonClickedDown>().AddListener(this, &BaseTooltipPopup::OnButtonDown);
  }

  void On_UIClose() override {
    AWindowController<T>::On_UIClose();
    _isRequestingButtonClickedDown = false;
    BaseTooltipProperties& given = this->Properties();
    if (given.requestingButton) given.requestingButton->interactable = true;
    TellClosed();
    Signals::Get<TooltipPopupRequestingButtonClickedDown>().RemoveListener(this, &BaseTooltipPopup::OnButtonDown);
  }

 private:
  // OnPress reads these flags, so the signal has to arrive before OnFrame handles the same press.
  // Otherwise the press counts as one elsewhere.
  void OnButtonDown(const Ref<GenericButton>& button) {
    if (this->GetObject().IsActive() && button != this->Properties().requestingButton)
      _isAnotherRequestingButtonClickedDownWhileActive = true;
    else
      _isRequestingButtonClickedDown = true;
  }

  void OnPress() {
    if (std::exchange(_isAnotherRequestingButtonClickedDownWhileActive, false)) return this->UI_Close();
    if (!_isRequestingButtonClickedDown) return this->UI_Close();
    container->SetActive(false);
    TellClosed();
  }

  // OnClose is emptied before it runs, so hiding in OnPress and the later On_UIClose report one
  // closing and not two.
  void TellClosed() { std::exchange(this->Properties().OnClose, {})(); }

  static inline std::set<int> _tooltipPointerHandlerAddedButtonIds;
  bool _isRequestingButtonClickedDown = false, _isAnotherRequestingButtonClickedDownWhileActive = false;

  BOOST_DESCRIBE_CLASS(BaseTooltipPopup, (AWindowController<T>), (container), (), ())
};
