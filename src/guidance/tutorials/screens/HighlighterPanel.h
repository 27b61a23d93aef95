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

// The kinds of hole: over one cell, or between two cells that touch at a corner.
enum class HighlighterType { Single, Corner };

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
  Pool& PoolOf(HighlighterType type) {
    return type == HighlighterType::Single ? _singleHighlightersPool : _cornerHighlightersPool;
  }
  Object& AddMarker(HighlighterType type);
  Object& ShowMarker(HighlighterType type, Vec3 uiPosition);
  void Outline(const std::vector<Vec2Int>& locations);

  Pool _singleHighlightersPool, _cornerHighlightersPool;

  using Base = APanelController<HighlighterProps>;
  BOOST_DESCRIBE_CLASS(HighlighterPanel, (Base),
                       (singleHighlightTemplate, cornerHighlight, bg, uiBlockerBorder, bgImage, characterFrameFade,
                        characterContainer, poolCount),
                       (), ())
};

// Darkens the board behind a popup with a highlighter of the popup's own.
class TutorialPanel : public Component {
 public:
  Ref<Object> bgDarken;
  Ref<::HighlighterPanel> highlighterPanel;

  void Show() { bgDarken->SetActive(true); }
  void Hide() { bgDarken->SetActive(false); }
  ::HighlighterPanel& HighlighterPanel() const { return *highlighterPanel; }

 private:
  BOOST_DESCRIBE_CLASS(TutorialPanel, (Component), (bgDarken, highlighterPanel), (), ())
};
