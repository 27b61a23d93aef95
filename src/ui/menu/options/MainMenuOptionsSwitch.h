/*
 * Declares a switch that knows nothing of saved settings: its owner passes the value in with
 * SetState and stores a tap when OnSwitchClicked is raised.
 */
#pragma once
#include <string>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// An on/off switch with a title, whose knob slides from one side to the other.
class MainMenuOptionsSwitch : public Component {
 public:
  Ref<Engine::Label> titleText, onText, offText;
  // These three move together to the same position.
  Ref<Object> knobBgLightGo, knobBgDarkGo, knobGo;
  Ref<GenericButton> knobButton;
  Ref<Engine::Image> backgroundImage;
  Engine::Sprite enabledBackgroundSprite, disabledBackgroundSprite;
  // Horizontal positions of the knob relative to its anchor.
  float enabledPositionXPos = 0, disabledPositionXPos = 0;
  // Seconds for the slide; each text fade takes half of it.
  float switchAnimationTweenDuration = 0.2f;

  Event<> OnSwitchClicked;  // after the state has flipped

  bool State() const { return _isEnabled; }
  // Does not raise OnSwitchClicked, so an owner can call it to refresh.
  void SetState(bool isEnabled, bool withAnimation);
  void SetTitle(const std::string& title) { titleText->text = title; }

  void OnCreated() override;

 private:
  // Kept so that the next SetState can stop them.
  Engine::Sequence _moveSequence, _textFadeSequence;
  bool _isEnabled = false;

  BOOST_DESCRIBE_CLASS(MainMenuOptionsSwitch, (Component),
                       (titleText, onText, offText, knobBgLightGo, knobBgDarkGo, knobGo, knobButton, backgroundImage,
                        enabledBackgroundSprite, disabledBackgroundSprite, enabledPositionXPos, disabledPositionXPos,
                        switchAnimationTweenDuration),
                       (), ())
};
