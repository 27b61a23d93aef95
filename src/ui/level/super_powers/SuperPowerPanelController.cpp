#include "ui/level/super_powers/SuperPowerPanelController.h"

#include "engine/base/Text.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "player/BoosterUtils.h"
#include "player/SuperPowerSaveData.h"

ENGINE_COMPONENT(SuperPowerPanelController);

namespace {

constexpr SuperPowerType All[] = {SuperPowerType::TileBreaker, SuperPowerType::RowBreaker,
                                  SuperPowerType::ColumnBreaker};

}  // namespace

GenericButton& SuperPowerPanelController::ButtonOf(SuperPowerType type) const {
  return type == SuperPowerType::TileBreaker  ? *tileBreakerButton
         : type == SuperPowerType::RowBreaker ? *rowBreakerButton
                                              : *columnBreakerButton;
}

void SuperPowerPanelController::AddListeners() {
  for (const SuperPowerType type : All) ButtonOf(type).Clicked.Add(this, [this, type] { Choose(type); });
  settingsButton->Clicked.Add(
      this, [this] { Signals::Get<SuperPowerPanelSettingClickSignal>().Dispatch(settingsButton->GetObject()); });
  Signals::Get<SuperPowerCountUpdatedSignal>().AddListener(this, [this](SuperPowerType type, int) { Update(type); });
}

void SuperPowerPanelController::Choose(SuperPowerType type) {
  if (SuperPowerSaveData::IsSuperPowerTypeUnlocked(type))
    return Signals::Get<SuperPowerPanelButtonClickSignal>().Dispatch(type);
  const std::string level = Engine::ToText(Game::Common::Utils::GetSuperPowerUnlockLevel(type));
  Signals::Get<RequestDialogPanel>().Dispatch(
      Engine::Replace(unlockedLocalizedString.Text(), "{[WinStreakUnlockLevel]}", level));
}

void SuperPowerPanelController::On_UIOPen() {
  APanelController::On_UIOPen();
  background->sprite = ForSkin(CurrentSkin(), normalBackground, hardBackground, veryHardBackground);
  for (const SuperPowerType type : All) Update(type);
}

void SuperPowerPanelController::Update(SuperPowerType type) {
  Object& button = ButtonOf(type).GetObject();
  const bool isOpen = SuperPowerSaveData::IsSuperPowerTypeUnlocked(type);
  const int count = SuperPowerSaveData::GetSuperPowerCount(type);
  button.Get<Engine::Image>()->sprite =
      isOpen ? ForSkin(CurrentSkin(), normalButton, hardButton, veryHardButton) : lockedButton;
  button.Find("icon")->SetActive(isOpen);
  button.Find("lock")->SetActive(!isOpen);
  Object& badge = *button.Find("badge");
  badge.SetActive(isOpen);
  badge.Get<Engine::Image>()->sprite = count > 0 ? countBadge : emptyBadge;
  badge.Find("label")->Get<Engine::Label>()->text = count > 0 ? Engine::ToText(count) : std::string();
}
