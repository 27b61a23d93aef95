#pragma once
#include "player/GlobalSaveData.h"
#include "ui/hud/AmountCounter.h"

namespace UI::Widgets {

// A lone gold text for screens that do not show the currency bar. Its template is "hud/GoldIndicator".
class GoldIndicator : public Component {
 public:
  Ref<Engine::Label> goldAmount;

  void OnCreated() override;
  void OnEnabled() override { _gold.ShowLastAmount(); }

 private:
  AmountCounter _gold{&GlobalSaveData::PlayerGold};

  BOOST_DESCRIBE_CLASS(GoldIndicator, (Component), (goldAmount), (), ())
};

}  // namespace UI::Widgets

using UI::Widgets::GoldIndicator;
