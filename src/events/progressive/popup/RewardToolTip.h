#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// A bubble of text that fades in beside a reward. A tap on it hides it.
class RewardToolTip : public Component {
 public:
  Ref<Engine::Image> image;
  Ref<Engine::Label> tooltipText;
  Ref<GenericButton> button;

  bool IsShowing() const { return _isShowing; }
  Engine::RectTransform& ToolTipRect() const { return GetObject().GetRect(); }

  void Fade(bool fadeIn);  // It goes at once.
  void SetText(const std::string& text) { tooltipText->text = text; }

  void OnCreated() override;

 protected:
  virtual void OnButtonClicked() { Fade(false); }

 private:
  bool _isShowing = false;
  Engine::Sequence _fadeSequence;

  BOOST_DESCRIBE_CLASS(RewardToolTip, (Component), (image, tooltipText, button), (), ())
};
