/*
 * Declares the tutorial that introduces a new board element, either by lifting its items or by
 * lighting cells. CanShowTutorial picks the element, and the window, the cell search and the
 * getters then work from that choice. The two static switches are shared by all instances.
 */
#pragma once
#include "guidance/tutorials/TutorialBase.h"
#include "guidance/tutorials/TutorialType.h"

class Item;

// Explains a board element at its first appearance.
class LevelElementTutorial : public TutorialBase {
 public:
  static inline bool OnBoardNewLevelElementTutorialHighlightItem = true;
  static inline bool OnBoardNewLevelElementTutorialHighlightAllBoard = false;

  std::vector<int> ElementsToShow;  // the element and the other members of its family

  const char* TutorialPanelName() const override { return "LevelElement"; }
  TutorialType GetTutorialType() const override { return TutorialType::LevelElement; }
  bool CanShowTutorial(const Meta* meta) override;
  bool IsPlayable(const Meta* meta) const override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

  void OnLevelFinished(bool isWon);
  int GetShownLevelElementId() const { return _elementIdToShow; }
  bool HasCurrentElementAlphaTransparency() const;

 protected:
  void OnStopped() override;

 private:
  bool HighlightsItemsOnly() const;
  std::vector<Vec2Int> ElementLocations() const;

  // It is -1 until an element is chosen. Neither stopping nor the end of a level resets it, so the
  // getter keeps naming the last one.
  int _elementIdToShow = -1;
  std::vector<Ref<Item>> _tutorialItems;  // lifted above the highlighter
};
