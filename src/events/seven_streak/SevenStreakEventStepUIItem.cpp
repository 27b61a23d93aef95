/*
 * Gives avatars a parent and a place on a stone, and puts a shaken stone back where it was at
 * creation.
 */
#include "events/seven_streak/SevenStreakEventStepUIItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "ui/widgets/controls/ProfileFrame.h"

ENGINE_COMPONENT(SevenStreakEventStepUIItem);

void SevenStreakEventStepUIItem::OnCreated() {
  if (selfButton) selfButton->Clicked.Add(this, [this] { OnButtonClicked.Raise(*this); });
  _originalPos = GetObject().GetRect().AnchoredPosition();
}

void SevenStreakEventStepUIItem::Adopt(ProfileFrame& avatar) const {
  avatar.GetObject().SetParent(profileFrameContainerTransform.Get());
  avatar.GetObject().SetFirstSibling();
}

// The index wraps round: with 10 places, index 12 gives place 2. The list must not be empty, since
// the remainder would divide by zero.
Vec2 SevenStreakEventStepUIItem::PositionAt(std::size_t index) const {
  return playerPlacementAnchoredPositions.at(index % playerPlacementAnchoredPositions.size());
}

void SevenStreakEventStepUIItem::ReturnToOriginalPos() const {
  Engine::Tweens::Kill(GetObject());
  GetObject().GetRect().SetAnchoredPosition(_originalPos);
}
