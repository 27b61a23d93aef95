#pragma once
#include "engine/canvas/Stack.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/Names.h"
#include "ui/widgets/controls/GenericButton.h"

// A column of floating buttons. It keeps the scene in view: the buttons that have no room are folded behind `more`, and
// when the others need more height than there is, the column shrinks. Unfolded, it continues beside itself.
class FloatingButtonColumn : public Engine::Stack {
 public:
  Ref<GenericButton> more;
  Ref<Engine::Label> moreLabel;
  Engine::LocalisedText moreText, lessText;
  Ref<Object> moreSign;  // one of the folded buttons has something new

  bool isUnfolded = false;

 protected:
  void Arrange() override;

 private:
  void Wrap();
  BOOST_DESCRIBE_CLASS(FloatingButtonColumn, (Engine::Stack), (more, moreLabel, moreText, lessText, moreSign), (), ())
};
