#pragma once
#include <string>

#include "analytics/ClickButtonNames.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// Base of the warnings that tell what the player would lose by giving up a level. They share their host's mascot and
// speech bubble.
class ALoseContent : public Component {
 public:
  void Initialize(Object& mascotTransform, Object& mascotTargetPos, Engine::Label& alertText,
                  Engine::Image& textBubble);

  virtual std::string ConfirmationYesClickButtonName() const = 0;  // for the host's click event
  virtual bool CanBeShown() const = 0;
  virtual Engine::Sequence PrepareAndShow() = 0;
  virtual void Hide();

 protected:
  // The content's own animation.
  virtual Engine::Sequence Show(int count) = 0;
  // Activates the content, slides the mascot in and plays `Show(count)`. With a text, the bubble and the content follow
  // the mascot; without one, the content comes together with it.
  Engine::Sequence Present(int count, const std::string& bubbleText = {});
  // Sets the scale to 0 and returns a tween to full size.
  static Engine::Tween PopIn(Object& object, float duration);

  Ref<Engine::Label> AlertText;
  Ref<Engine::Image> TextBubble;
  Engine::Tween _idleTween;  // killed by Hide

 private:
  Engine::Tween MoveMascotIn();
  Engine::Sequence FadeTextBubble(const std::string& targetText, float duration);

  Ref<Object> _mascotTransform, _mascotTargetPos;
  Engine::Sequence _showSequence;

  BOOST_DESCRIBE_CLASS(ALoseContent, (Component), (), (), ())
};
