#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/text/TextBody.h"

namespace Engine {

// Draws a text inside its rectangle on a canvas. The material sets the face, outline and shadow of the letters.
class Label : public Graphic, public TextBody {
 public:
  Label() { material = DefaultMaterial(), isTouchTarget = false; }

  float ContentWidth() override { return PreferredSize().x; }
  float ContentHeight() override { return PreferredSize(GetRect().Width()).y; }

  // Returns the id of the link under a screen point, or an empty string.
  const std::string& LinkAt(Vec2 screen) { return LinkAtLocal(GetRect().ScreenToLocal(screen)); }
  void ClearLinks() { ForgetLinks(); }  // until the text changes

 protected:
  Rect Room() const override { return GetRect().LocalRect(); }
  bool HasChanged() override { return NeedsBuilding(color, MaterialOrDefault(material)); }
  void BuildMesh(Mesh&) override { Build(color, MaterialOrDefault(material)); }
  void Draw(DrawList& list, Color tint) override;
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(Label, (Graphic, TextBody), (), (), ())
};

}  // namespace Engine
