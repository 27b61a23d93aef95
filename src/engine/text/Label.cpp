#include "engine/text/Label.h"

namespace Engine {

void Label::Draw(DrawList& list, Color tint) {
  GetMesh();  // builds the parts when something has changed
  DrawParts(list, GetRect().ToWorld(), tint.a, MaterialOrDefault(material));
}

void Label::OnSwitched(bool enabled) {
  if (enabled) ReadTerm();
  Graphic::OnSwitched(enabled);
}

}  // namespace Engine
