#pragma once
#include <vector>

#include "board/grid/BoardGeometry.h"
#include "guidance/tutorials/HighlighterProps.h"
#include "guidance/tutorials/screens/TutorialShade.h"
#include "ui/framework/APanelController.h"

// The rounded hole over one highlighted cell. Its corners become square where it joins a neighbour.
class SingleHighlight : public Component {
 public:
  Ref<Object> topLeftGo, topRightGo, bottomLeftGo, bottomRightGo;

  void OpenBorders(const std::vector<Direction>& straightCorners);

 private:
  BOOST_DESCRIBE_CLASS(SingleHighlight, (Component), (topLeftGo, topRightGo, bottomLeftGo, bottomRightGo), (), ())
};

// Darkens the screen except for some board cells, and shows the character that speaks a tutorial's sentence.
class HighlighterPanel : public APanelController<HighlighterProps> {
 public:
  Ref<Object> singleHighlightTemplate;
  Ref<Object> cornerHighlight;  // the template of the hole that joins two diagonal cells
  Ref<Object> bg;               // the holes are its children, because a hole erases what was drawn before it
  Ref<Object> uiBlockerBorder;
  Ref<TutorialShade> bgImage, characterFrameFade;
  Ref<Object> characterContainer;
  int poolCount = 12;

  void StartFadeTween();
  void SetCharacterContainerHighlightActive(bool isActive) { characterContainer->SetActive(isActive); }

  void OnLate() override;

 protected:
  void AddListeners() override;
  void OnPropertiesSet() override;

 private:
  struct Pool {
    std::vector<Ref<Object>> Markers;
    std::size_t Used = 0;
  };
  Object& AddMarker(Pool& pool, const Object& original);
  Object& ShowMarker(Pool& pool, const Object& original, Vec3 uiPosition);
  void Outline(const std::vector<Vec2Int>& locations);

  Pool _singleHighlightersPool, _cornerHighlightersPool;

  using Base = APanelController<HighlighterProps>;
  BOOST_DESCRIBE_CLASS(HighlighterPanel, (Base),
                       (singleHighlightTemplate, cornerHighlight, bg, uiBlockerBorder, bgImage, characterFrameFade,
                        characterContainer, poolCount),
                       (), ())
};
