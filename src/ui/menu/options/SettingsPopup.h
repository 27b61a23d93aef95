#pragma once
#include "engine/canvas/Toggle.h"
#include "ui/widgets/controls/GenericButton.h"

// A small panel with links to the terms of use and the privacy policy. Its template is "menu/SettingsPopup".
// It is not a screen of the frame: it shows and hides itself through the canvas group on its object.
class SettingsPopup : public Component {
 public:
  Ref<GenericButton> closeButton, termsOfUseButton, privacyPolicyButton;
  Ref<Engine::Toggle> vibrationToggle;  // only shows the setting

  void Show();
  void Hide() { SetShown(false); }
  bool IsShown() const { return _isShown; }

  void OnCreated() override;

 private:
  void SetShown(bool isShown);

  bool _isShown = false;

  BOOST_DESCRIBE_CLASS(SettingsPopup, (Component),
                       (closeButton, termsOfUseButton, privacyPolicyButton, vibrationToggle), (), ())
};
