/*
 * Shows one MissionItem for each mission of the current level and passes count changes on to them.
 * RestartMissions returns the old items to the pool, takes items in mission order, fills them and
 * rebuilds the grid, so that MissionItems[i] belongs to mission i. An update finds its mission by
 * metaId and gives the item the flight time as a delay. The item list and the remaining flight
 * time are static and also read by LevelBoardHud, so both are reset when the panel is destroyed.
 */
#include "ui/level/hud/MissionPanel.h"

#include <algorithm>

#include "board/effects/cells/CellMissionAnimationConstants.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/MissionPanelConstants.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/signals/BoardSignals.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(MissionPanel);

namespace {

const std::vector<std::shared_ptr<LevelMission>>& Missions() {
  return LevelManager::Instance()->CurrentLevel()->missions;
}

bool IsOfInvaders(const LevelMission& mission) {
  return mission.IsInTargetIds(static_cast<int>(ObstacleType::Invader));
}

float FlightOf(const LevelMission& mission) {
  const auto& flights = CellMissionAnimationConstants::CellTypeIDToMissionAnimDuration();
  const auto flight = flights.find(mission.metaId);
  // A mission without a listed flight gets 0, so its item shows the new count at once.
  if (flight == flights.end()) return 0;
  return flight->second * ConstantsManager::UIAnimationConstants().missionElementDurationMultiplier;
}

// More missions than there are entries share the last one.
template <class T>
const T& For(const std::vector<T>& entries, std::size_t missions) {
  // The number is held between 1 and the size: with three entries, 0 or 1 missions read index 0,
  // and 3 or 5 read index 2. The list must not be empty, or the index would wrap around.
  return entries[std::min(std::max<std::size_t>(missions, 1), entries.size()) - 1];
}

}  // namespace

void MissionPanel::OnCreated() {
  // Items are made ahead of the first level; GetMissionItemFromPool creates more when a level
  // needs them.
  for (int i = 0; i < MissionItemPoolSize; ++i) AddNewMissionItemToPool();
  Signals::Get<LevelMissionUpdate>().AddListener(this,
                                                 [this](const Ref<LevelMission>& mission, bool shouldIgnoreAnimDelay) {
                                                   UpdateMissions(*mission, shouldIgnoreAnimDelay);
                                                 });
}

void MissionPanel::OnFrame() {
  if (CurrentMissionAnimDelayAmount > 0) CurrentMissionAnimDelayAmount -= Time::Delta();
}

void MissionPanel::OnDestroyed() {
  MissionItems.clear();
  CurrentMissionAnimDelayAmount = 0;
}

void MissionPanel::RestartMissions() {
  // Returning an item switches it off, which also clears its last count and its flight counters.
  for (const Ref<MissionItem>& missionItem : MissionItems) ReturnMissionItemToPool(missionItem);
  MissionItems.clear();
  for (const auto& mission : Missions()) {
    MissionItem& missionItem = GetMissionItemFromPool();
    missionItem.GetObject().SetActive(true);
    // Reused items keep their old place among the siblings, so each is moved to the end, which
    // leaves them in mission order.
    missionItem.GetObject().SetLastSibling();
    MissionItems.push_back(missionItem);
    // The starting count lets the first update tell new invaders from destroyed ones.
    if (IsOfInvaders(*mission)) _previousInvaderCount = mission->Count();
  }
  InitMissions();
  gridLayout->Rebuild();  // the board asks at once where its pieces will fly
  titleText->text = LevelTitle(levelString);
}

void MissionPanel::InitMissions() {
  for (std::size_t i = 0; i < MissionItems.size(); ++i) {
    LevelMission& mission = *Missions()[i];
    MissionItems[i]->Initialize(mission.metaId);
    // With no delay and isFirstTime set, the count appears at once and is not taken for growth.
    MissionItems[i]->UpdateMissionItem(mission.metaId, mission, 0, true);
  }
  ResizeMissionVisuals();
}

void MissionPanel::ResizeMissionVisuals() {
  const MissionPanelConstants& sizes = ConstantsManager::MissionPanelConstants();
  const std::size_t count = MissionItems.size();
  gridLayout->cellSize = For(sizes.MissionCellSizes, count);
  gridLayout->spacing = For(sizes.MissionCellSpaces, count);
  for (const Ref<MissionItem>& missionItem : MissionItems)
    missionItem->SetScaleForIndicators(For(sizes.MissionScaleMultipliers, count));
}

void MissionPanel::UpdateMissions(LevelMission& levelMission, bool shouldIgnoreAnimDelay) {
  if (MissionItems.empty()) return;
  float delay = shouldIgnoreAnimDelay ? 0 : FlightOf(levelMission);
  // A shorter flight does not cut a longer one: with 0.8 s left, a new flight of 0.5 s leaves 0.8
  // s.
  CurrentMissionAnimDelayAmount = std::max(CurrentMissionAnimDelayAmount, delay);
  // From 3 invaders, an update to 5 keeps its delay and is remembered; a following update to 4 is
  // below 5, so its delay becomes 0.
  if (IsOfInvaders(levelMission)) {
    // New invaders count after their animation; destroyed ones count at once.
    if (levelMission.Count() < _previousInvaderCount) delay = 0;
    _previousInvaderCount = levelMission.Count();
  }
  const auto& missions = Missions();
  // Missions and items are paired by index, so the loop ends with the shorter list. The first
  // match takes the update.
  for (std::size_t i = 0; i < missions.size() && i < MissionItems.size(); ++i)
    if (missions[i]->metaId == levelMission.metaId)
      return MissionItems[i]->UpdateMissionItem(levelMission.metaId, levelMission, delay, false);
}

MissionItem& MissionPanel::GetMissionItemFromPool() {
  if (_missionItemPool.empty()) return CreateMissionItem();
  // Items leave at the front and return at the back, so the one that has waited longest is used
  // first.
  MissionItem& missionItem = *_missionItemPool.front();
  _missionItemPool.erase(_missionItemPool.begin());
  return missionItem;
}

void MissionPanel::ReturnMissionItemToPool(const Ref<MissionItem>& missionItem) {
  missionItem->GetObject().SetActive(false);
  _missionItemPool.push_back(missionItem);
}

MissionItem& MissionPanel::CreateMissionItem() {
  // The copy starts inactive, like a pooled item, and RestartMissions switches it on. It takes the
  // panel's layer in place of the template's.
  Object& made = missionItemTemplate->GetObject().CopyWith(&gridLayout->GetObject(), [this](Object& copy) {
    copy.SetLayer(GetObject().Layer(), true);
    copy.SetActive(false);
  });
  return *made.Get<MissionItem>();
}
