#pragma once
#include "engine/canvas/ScrollView.h"
#include "foundation/Names.h"

// Turns the drags and moves of the pager's scroll view, which is on the same object, into signals.
class MainMenuScrollRect : public Component {
 public:
  Engine::ScrollView& ScrollRect() const { return *_scrollRect; }
  void ChangeScrollEnableState(bool isEnabled) { _scrollRect->SetOn(isEnabled); }

  void OnCreated() override;

 private:
  Ref<Engine::ScrollView> _scrollRect;

  BOOST_DESCRIBE_CLASS(MainMenuScrollRect, (Component), (), (), ())
};
