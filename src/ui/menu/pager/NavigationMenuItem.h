#pragma once
#include <string>

#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/AdvancedImage.h"

// The icon and title of one item of the navigation bar.
struct NavigationMenuItemMeta {
  Engine::Sprite sprite;
  AdvancedImage::MirrorMode mirrorMode = AdvancedImage::MirrorMode::None;
  std::string title;  // a term

  BOOST_DESCRIBE_CLASS(NavigationMenuItemMeta, (), (sprite, mirrorMode, title), (), ())
};

// One tab of the navigation bar. The selected one is twice as wide and shows its title.
class NavigationMenuItem : public Component {
 public:
  Ref<GenericButton> button;
  Ref<AdvancedImage> icon;
  Ref<Engine::Label> titleText;
  Ref<Engine::Image> rightBorder;
  Ref<Object> exclamationContainerGo;
  Engine::Sprite rightBorderBlueSprite, rightBorderPurpleSprite;
  std::shared_ptr<Engine::Material> normalTitleMaterial, endlessTitleMaterial;

  static float GetBaseMenuWidth();
  static float GetNavigationMenuItemWidth(bool isSelected) { return GetBaseMenuWidth() * (isSelected ? 2 : 1); }
  static float GetMenuItemXPositionByIndex(int indexToUse);  // while the middle item is selected
  float GetMenuItemXPosition() const { return GetMenuItemXPositionByIndex(_index); }
  Object& GetIconTransform() const { return icon->GetObject(); }

  void Init(const Engine::Sprite& sprite, AdvancedImage::MirrorMode mirrorMode, const std::string& translationKey,
            int index, bool isSelected);
  void SetSelected(Direction direction);  // Down selects without animation
  void DeSelected(Direction direction);
  void ArrangeColors(bool shouldDisplayEndlessUI);

  void OnCreated() override;

 private:
  void Resize(bool isSelected, float pivotX, bool animates);

  Engine::Tween _iconTween;
  int _index = 0;

  BOOST_DESCRIBE_CLASS(NavigationMenuItem, (Component),
                       (button, icon, titleText, rightBorder, exclamationContainerGo, rightBorderBlueSprite,
                        rightBorderPurpleSprite, normalTitleMaterial, endlessTitleMaterial),
                       (), ())
};
