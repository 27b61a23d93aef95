/*
 * Fills a fixed set of tiles with the icon and count of each mission that is still open. It does
 * this once per call to Show and does not follow later changes.
 */
#include "ui/level/hud/OpenMissions.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"

ENGINE_COMPONENT(OpenMissions);

void OpenMissions::Show() {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  // A copy, so erasing below leaves the level's own missions alone. Without a level the list is
  // empty and all tiles are hidden.
  auto missions = level ? level->missions : decltype(level->missions)();
  std::erase_if(missions, [](const auto& mission) { return mission->Count() == 0; });  // what spawners have yet to make
  const auto& sprites = MetaManager::ItemIdsToMissionSpritesDict();
  // Counts of 3, 0 and 2 fill the first two tiles with 3 and 2, without a gap. Missions beyond the
  // last tile are not shown.
  for (std::size_t i = 0; i < tiles.size(); ++i) {
    tiles[i]->SetActive(i < missions.size());
    if (i >= missions.size()) continue;
    const auto sprite = sprites.find(missions[i]->metaId);
    tiles[i]->Find("icon")->Get<Engine::Image>()->sprite = sprite != sprites.end() ? sprite->second : Engine::Sprite();
    tiles[i]->Find("label")->Get<Engine::Label>()->text = Engine::ToText(missions[i]->Count());
  }
}
