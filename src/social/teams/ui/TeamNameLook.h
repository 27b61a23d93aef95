#pragma once
#include "store/season_pass/PremiumName.h"
#include "ui/widgets/images/UIImageShineScroller.h"

// Writes the names of team members on one label in turn, in their premium looks. The label can have a shine below it.
class TeamNameLook {
 public:
  void Apply(Engine::Label& label, const std::string& cosmeticKey) {  // an empty key: the label's own look
    _style.Apply(label, cosmeticKey);
    if (auto* shine = label.GetObject().GetInChildren<UIImageShineScroller>(true))
      shine->GetObject().SetActive(!cosmeticKey.empty());
  }

 private:
  PlayerNameStyle _style;
};
