#pragma once
#include <string>
#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// The box that holds a tutorial's sentence. It finds a place where it covers nothing that the sentence is about.
// Positions and areas are in the space of its parent, which fills the screen.
class TutorialBubble : public Component {
 public:
  Ref<Engine::Label> label;
  Ref<Object> characterSeat;  // where a character looks over the edge; inactive when there is no room for one
  bool hasCharacter = true;

  static TutorialBubble* Shown() { return _shown.Get(); }

  Engine::RectTransform& GetRect() const { return GetObject().GetRect(); }
  // Shows the translation of the key, or the fallback when there is none.
  void SetText(const std::string& translationKey, const std::string& fallback);

  void PlaceAt(Vec2 position);
  // Takes the nearest position that is on the screen and clear of the areas.
  void PlaceNear(Vec2 position, const std::vector<Rect>& areas);

  Rect AreaOf(const Object& object) const;
  std::vector<Rect> AreasOfCells(const std::vector<Vec2Int>& locations) const;
  static Rect WithHand(Rect area);  // also covers a hand that points at the area's middle

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static inline Ref<TutorialBubble> _shown;

  BOOST_DESCRIBE_CLASS(TutorialBubble, (Component), (label, characterSeat, hasCharacter), (), ())
};

// Where a board cell is in the space of the screens.
Vec3 GetUIPositionOfCell(Vec2Int location);
float GetCellSizeIn(const Transform& space);
