#pragma once
#include <vector>

#include "ui/framework/APanelController.h"
#include "ui/menu/pager/MenuTransitions.h"
#include "ui/menu/pager/NavigationMenuItem.h"

// The bar at the bottom of the main menu, with one item for each page and a highlight that follows the pager.
class NavigationPanel : public APanelController<> {
 public:
  Ref<Object> scrollHighlightRectTransform;
  Ref<Object> navigationMenuItemTemplate, navigationMenuItemParentTransform;
  std::vector<NavigationMenuItemMeta> navigationMenuItemMetas;  // in page order
  Ref<NavigationPanelInTransition> navigationPanelInTransition;
  Ref<NavigationPanelOutTransition> navigationPanelOutTransition;
  Ref<Engine::Image> bgImage, bgTailImage, highlightVisual;
  Engine::Sprite bgSpriteBlue, bgSpritePurple, bgTailSpriteBlue, bgTailSpritePurple;
  Engine::Sprite highlightVisualSpriteBlue, highlightVisualSpritePurple;

  // Targets of reward flights. Null without a bar, or for an index that has no item.
  static Object* GetNavigationMenuItemTransformByIndex(int index);
  static Object* GetNavigationMenuItemIconTransformByIndex(int index);

  void ArrangeColors(bool shouldDisplayEndlessUI);

 protected:
  void AddListeners() override;

 private:
  static NavigationMenuItem* FindItem(int index);
  void BuildItems();
  void MoveHighlight(float scrollValue);
  void Select(int index);

  static inline Ref<NavigationPanel> _instance;
  std::vector<Ref<NavigationMenuItem>> _navigationMenuItems;
  int _lastSelectedIndex = -1;
  float _totalStep = 0;

  BOOST_DESCRIBE_CLASS(NavigationPanel, (APanelController<>),
                       (scrollHighlightRectTransform, navigationMenuItemTemplate, navigationMenuItemParentTransform,
                        navigationMenuItemMetas, navigationPanelInTransition, navigationPanelOutTransition, bgImage,
                        bgTailImage, highlightVisual, bgSpriteBlue, bgSpritePurple, bgTailSpriteBlue,
                        bgTailSpritePurple, highlightVisualSpriteBlue, highlightVisualSpritePurple),
                       (), ())
};
