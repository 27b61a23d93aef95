#pragma once
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "ui/widgets/controls/GenericButton.h"

class ProfileFrame;

// A place where avatars stand: the ground, a stone of the climb, or the crowd of the matching panel.
class SevenStreakEventStepUIItem : public Component {
 public:
  Ref<Object> profileFrameContainerTransform;
  Ref<Engine::Image> stoneImage;
  Ref<GenericButton> selfButton;
  Vec2 tooltipOffSet;  // in world units
  int alignmentPosType = 0;
  // The player's place comes first. The last three are for the avatars that fall next.
  std::vector<Vec2> playerPlacementAnchoredPositions;
  std::vector<Vec2> playerScaleValues;

  static constexpr Engine::Note Notes[] = {{"stoneImage", Engine::MayBeUnbound}, {"selfButton", Engine::MayBeUnbound}};

  Event<SevenStreakEventStepUIItem&> OnButtonClicked;

  void Adopt(ProfileFrame& avatar) const;  // behind the avatars that are there; it keeps its place on the screen
  Vec2 PositionAt(std::size_t index) const;
  void SetOnTop(bool isOnTop) const { GetObject().Get<Engine::Canvas>()->SetOverridesSorting(isOnTop); }
  void ChangeStoneVisibility(bool visible) const { stoneImage->GetObject().SetActive(visible); }
  void ReturnToOriginalPos() const;  // also stops a shake

  void OnCreated() override;

 private:
  Vec2 _originalPos;

  BOOST_DESCRIBE_CLASS(SevenStreakEventStepUIItem, (Component),
                       (profileFrameContainerTransform, stoneImage, selfButton, tooltipOffSet, alignmentPosType,
                        playerPlacementAnchoredPositions, playerScaleValues),
                       (), ())
};
