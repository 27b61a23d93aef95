#include "ui/level/start/LevelStartPopup.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "engine/data/RegisterComponent.h"
#include "foundation/signals/LevelStartSignals.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(LevelStartPopup);

void LevelStartPopup::On_UIOPen() {
  ANoticePopup::On_UIOPen();
  const Level& level = *LevelManager::Instance()->CurrentLevel();
  basePopupController->UpdateTitleText(Format("{} {}", levelString.Text(), GlobalSaveData::Level()));
  movesText->text = Format("{}: {}", movesString.Text(), level.RemainingMoveCount());
  for (std::size_t i = 0; i < goals.size(); ++i) {
    goals[i]->SetActive(i < level.missions.size());
    if (i < level.missions.size()) ShowGoal(*goals[i], *level.missions[i]);
  }
  rocketBoosterUIItem->Initialize(GlobalSaveData::RocketBooster);
  bombBoosterUIItem->Initialize(GlobalSaveData::BombBooster);
  colorBlasterBoosterUIItem->Initialize(GlobalSaveData::ColorBlasterBooster);
}

void LevelStartPopup::ShowGoal(Object& tile, const LevelMission& mission) {
  const auto& sprites = MetaManager::ItemIdsToMissionSpritesDict();
  const auto sprite = sprites.find(mission.metaId);
  if (sprite != sprites.end()) tile.Find("icon")->Get<Engine::Image>()->sprite = sprite->second;
  tile.Find("label")->Get<Engine::Label>()->text = Engine::ToText(mission.Count());
}

void LevelStartPopup::Confirmed() { Signals::Get<LevelStartPlaySignal>().Dispatch(); }
