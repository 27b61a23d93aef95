#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/text/TextBody.h"

namespace Engine {

// A text on a canvas, within its rectangle. Its material is the look of its letters: face, outline and shadow.
class Label : public Graphic, public TextBody {
 public:
  Label() { material = PlainLetters(), isTouchTarget = false; }

  float ContentWidth() override { return WishedSize().x; }
  float ContentHeight() override { return WishedSize(GetRect().Width()).y; }

  // The id of the link under a point of the screen; empty when there is none.
  const std::string& LinkAt(Vec2 screen) { return LinkAtLocal(GetRect().ScreenToLocal(screen)); }
  void ClearLinks() { ForgetLinks(); }  // until the text changes

 protected:
  Rect Room() const override { return GetRect().LocalRect(); }
  bool HasChanged() override { return NeedsBuilding(color, LookOf(material)); }
  void BuildMesh(Mesh&) override { Build(color, LookOf(material)); }
  void Draw(DrawList& list, Color tint) override;
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(Label, (Graphic, TextBody), (), (), ())
};

}  // namespace Engine
