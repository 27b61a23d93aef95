/*
 * Builds the tabs from their metas and keeps the selected tab, the highlight and the colours in
 * step with the main menu's signals. AddListeners subscribes and then builds, ending with the
 * middle tab selected. From then on the scroll value moves the highlight continuously, while a
 * change of the selected index resizes tabs through Select. The static lookups reach the tabs
 * through _instance, which is the panel that last ran AddListeners.
 */
#include "ui/menu/pager/NavigationPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MainMenuSignals.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"

ENGINE_COMPONENT(NavigationPanel);

NavigationMenuItem* NavigationPanel::FindItem(int index) {
  if (!_instance || index < 0 || index >= std::ssize(_instance->_navigationMenuItems)) return nullptr;
  return _instance->_navigationMenuItems[index].Get();
}

Object* NavigationPanel::GetNavigationMenuItemTransformByIndex(int index) {
  const NavigationMenuItem* item = FindItem(index);
  return item ? &item->GetObject() : nullptr;
}

Object* NavigationPanel::GetNavigationMenuItemIconTransformByIndex(int index) {
  const NavigationMenuItem* item = FindItem(index);
  return item ? &item->GetIconTransform() : nullptr;
}

void NavigationPanel::AddListeners() {
  _instance = this;
  Signals::Get<MainMenuScrollValueChangedSignal>().AddListener(this, &NavigationPanel::MoveHighlight);
  Signals::Get<MainMenuSelectedIndexChangedSignal>().AddListener(this, [this](int index, bool) { Select(index); });
  Signals::Get<ArrangeUITheme>().AddListener(this, &NavigationPanel::ArrangeColors);
  // The home page answers the callbacks of these requests.
  Signals::Get<RequestMainMenuOpenAnimation>().AddListener(
      this, [this] { navigationPanelInTransition->Animate(GetTransform(), {}); });
  Signals::Get<RequestMainMenuCloseAnimation>().AddListener(
      this, [this] { navigationPanelOutTransition->Animate(GetTransform(), {}); });
  Signals::Get<RequestInstantMainMenuCloseAnimation>().AddListener(
      this, [this] { navigationPanelOutTransition->AnimateToEndInstant(); });
  BuildItems();
}

void NavigationPanel::BuildItems() {
  for (const NavigationMenuItemMeta& meta : navigationMenuItemMetas) {
    const int index = static_cast<int>(_navigationMenuItems.size());
    // Metas beyond PageCount are ignored. There must be enough of them to reach MiddleIndex,
    // because Select looks its item up with at(), which throws when the index is out of range.
    if (index == MainMenuScrollLayer::PageCount) break;
    Object& made = navigationMenuItemTemplate->Copy(navigationMenuItemParentTransform.Get());
    made.SetName(Format("tab{}", index));
    _navigationMenuItems.push_back(made.Get<NavigationMenuItem>());
    _navigationMenuItems.back()->Init(meta.sprite, meta.mirrorMode, meta.title, index,
                                      index == MainMenuScrollLayer::MiddleIndex);
  }
  // MoveHighlight multiplies by this step, so it has to be set before the call below.
  _totalStep = NavigationMenuItem::GetBaseMenuWidth();
  scrollHighlightRectTransform->GetRect().SetWidth(2 * _totalStep);
  MoveHighlight(0.5f);
  Select(MainMenuScrollLayer::MiddleIndex);
  ArrangeColors(EndlessLeagueManager::ShouldDisplayEndlessUI);
}

void NavigationPanel::MoveHighlight(float scrollValue) {
  // The highlight is two widths wide in a bar of PageCount + 1 widths, which leaves PageCount - 1
  // widths to travel. With 5 pages, a scroll value of 0.5 gives 2 widths and 1 gives 4.
  const float x = (MainMenuScrollLayer::PageCount - 1) * scrollValue * _totalStep;
  scrollHighlightRectTransform->GetRect().SetAnchoredPosition({x, 0});
}

// The selection passes through every item in between, which moves each of them aside by one width.
void NavigationPanel::Select(int index) {
  // The first call has no old item to shrink, so it selects its target without animation, and the
  // loop then has nothing to do.
  if (_lastSelectedIndex == -1) _navigationMenuItems.at(_lastSelectedIndex = index)->SetSelected(Direction::Down);
  while (_lastSelectedIndex != index) {
    const bool goesDown = _lastSelectedIndex > index;
    // Going from 1 to 3 runs with Left: 1 shrinks, 2 grows, 2 shrinks, 3 grows. Item 2 grows with
    // its right edge fixed and shrinks with its left edge fixed, so it ends one width further
    // left. Jumping straight to 3 would leave it where it was.
    const Direction direction = goesDown ? Direction::Right : Direction::Left;
    _navigationMenuItems.at(_lastSelectedIndex)->DeSelected(direction);
    _lastSelectedIndex += goesDown ? -1 : 1;
    _navigationMenuItems.at(_lastSelectedIndex)->SetSelected(direction);
  }
}

void NavigationPanel::ArrangeColors(bool shouldDisplayEndlessUI) {
  bgImage->sprite = shouldDisplayEndlessUI ? bgSpritePurple : bgSpriteBlue;
  bgTailImage->sprite = shouldDisplayEndlessUI ? bgTailSpritePurple : bgTailSpriteBlue;
  highlightVisual->sprite = shouldDisplayEndlessUI ? highlightVisualSpritePurple : highlightVisualSpriteBlue;
  for (const Ref<NavigationMenuItem>& item : _navigationMenuItems) item->ArrangeColors(shouldDisplayEndlessUI);
}
