/*
 * Lays out one tab of a bar and moves it between its narrow and wide form. Init gives the tab its
 * look, index and first width; after that SetSelected and DeSelected both go through Resize, which
 * changes the width at once and lets the icon follow with a tween. A click selects nothing here:
 * it goes out as a signal with the tab's index, and NavigationPanel calls back once the selection
 * has changed.
 */
#include "ui/menu/pager/NavigationMenuItem.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/utils/Looks.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"

ENGINE_COMPONENT(NavigationMenuItem);

namespace {
constexpr float SelectedIconY = 70, SelectedIconScale = 1.3f, IconTweenSeconds = 0.3f;
}

float NavigationMenuItem::GetBaseMenuWidth() {
  // The bar has room for one more width than there are pages, because the selected tab takes two.
  return UIFrameHelper::GetUIFrameCanvasWidth() / (MainMenuScrollLayer::PageCount + 1);
}

float NavigationMenuItem::GetMenuItemXPositionByIndex(int indexToUse) {
  // Tabs after the middle one skip a slot, since the middle tab covers two. If PageCount were 5
  // and MiddleIndex 2, index 1 would lie at -1.5 widths, index 2 at 0 and index 3, as slot 4, at
  // 1.5.
  if (indexToUse == MainMenuScrollLayer::MiddleIndex) return 0;
  const int slot = indexToUse < MainMenuScrollLayer::MiddleIndex ? indexToUse : indexToUse + 1;
  return GetBaseMenuWidth() * (static_cast<float>(slot) - MainMenuScrollLayer::PageCount * 0.5f);
}

void NavigationMenuItem::OnCreated() {
  // Both lambdas read _index when they run, so they may be wired before Init has set it.
  button->Clicked.Add(this, [this] { Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(_index, false); });
  Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().AddListener(
      this, [this](int index, bool isVisible) {
        if (index == _index) exclamationContainerGo->SetActive(isVisible);
      });
}

void NavigationMenuItem::Init(const Engine::Sprite& sprite, AdvancedImage::MirrorMode mirrorMode,
                              const std::string& translationKey, int index, bool isSelected) {
  const bool isMirrored = mirrorMode != AdvancedImage::MirrorMode::None;
  _index = index;
  icon->sprite = sprite;
  icon->type = isMirrored ? Engine::ImageType::Sliced : Engine::ImageType::Simple;
  icon->mirrorMode = mirrorMode;
  icon->scaleSpriteSize = isMirrored;
  titleText->term = translationKey;
  titleText->GetObject().SetActive(false);
  // The last tab has no neighbour on its right, so it gets no border there.
  rightBorder->GetObject().SetActive(index < MainMenuScrollLayer::PageCount - 1);
  GetObject().GetRect().SetWidth(GetNavigationMenuItemWidth(isSelected));
  GetObject().GetRect().SetAnchoredPosition({GetMenuItemXPosition(), 0});
}

// The new item grows from its far edge and the old one shrinks towards its far edge, so the row stays closed.
void NavigationMenuItem::SetSelected(Direction direction) {
  const float pivotX = direction == Direction::Left ? 1 : direction == Direction::Right ? 0 : 0.5f;
  Resize(true, pivotX, direction != Direction::Down);
}

void NavigationMenuItem::DeSelected(Direction direction) { Resize(false, direction == Direction::Right ? 1 : 0, true); }

void NavigationMenuItem::Resize(bool isSelected, float pivotX, bool animates) {
  Engine::RectTransform &rect = GetObject().GetRect(), &iconRect = icon->GetRect();
  // Taken before the pivot and width change, because both can shift the icon along with its
  // parent.
  const Vec3 iconBefore = iconRect.Position();
  Game::Common::SetPivot(rect, {pivotX, rect.Pivot().y});
  rect.SetWidth(GetNavigationMenuItemWidth(isSelected));
  titleText->GetObject().SetActive(isSelected);

  const Vec2 position{0, isSelected ? SelectedIconY : 0};
  const float scale = isSelected ? SelectedIconScale : 1;
  // A tween still running from an earlier selection would go on writing the icon's position and
  // scale, also after the instant placement below.
  _iconTween.Kill();
  if (!animates) {
    iconRect.SetAnchoredPosition(position);
    return iconRect.SetLocalScale(scale);
  }
  iconRect.SetPosition(iconBefore);  // the icon glides to the new centre instead of jumping with the width
  _iconTween = Engine::Tweens::NewSequence()
                   .Append(Engine::Tweens::Anchor(iconRect, position, IconTweenSeconds))
                   .Join(Engine::Tweens::Scale(icon->GetObject(), scale, IconTweenSeconds));
}

void NavigationMenuItem::ArrangeColors(bool shouldDisplayEndlessUI) {
  rightBorder->sprite = shouldDisplayEndlessUI ? rightBorderPurpleSprite : rightBorderBlueSprite;
  titleText->material = shouldDisplayEndlessUI ? endlessTitleMaterial : normalTitleMaterial;
}
