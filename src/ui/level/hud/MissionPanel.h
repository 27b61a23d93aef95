/*
 * Declares the HUD panel that keeps one shared, static list of the level's mission items and a
 * pool of spare ones for each panel. Other code can read the list and the animation delay without
 * a reference to a panel.
 */
#pragma once
#include <vector>

#include "engine/text/LocalisedText.h"
#include "ui/level/hud/MissionItem.h"
#include "ui/widgets/layout/CustomLayoutGroup.h"

// Shows the level's missions in the HUD.
class MissionPanel : public Component {
 public:
  Ref<MissionItem> missionItemTemplate;
  Ref<Engine::Label> titleText;
  Engine::LocalisedText levelString;
  Ref<CustomGridLayout> gridLayout;

  // Static, so the references stay in the list after a panel is destroyed until some code clears
  // them.
  static inline std::vector<Ref<MissionItem>> MissionItems;  // in the order of the level's missions
  static inline float CurrentMissionAnimDelayAmount = 0;     // seconds until the last piece has arrived

  void RestartMissions();
  void UpdateMissions(LevelMission& levelMission, bool shouldIgnoreAnimDelay);
  // Reads titleText without a null check, so the label must be assigned before this is called.
  void UpdateFonts(const std::shared_ptr<Engine::Material>& material) { titleText->material = material; }

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  static constexpr int MissionItemPoolSize = 5;

  void InitMissions();
  void ResizeMissionVisuals();
  MissionItem& GetMissionItemFromPool();
  void ReturnMissionItemToPool(const Ref<MissionItem>& missionItem);
  MissionItem& CreateMissionItem();
  void AddNewMissionItemToPool() { _missionItemPool.push_back(CreateMissionItem()); }

  std::vector<Ref<MissionItem>> _missionItemPool;
  int _previousInvaderCount = 0;

  BOOST_DESCRIBE_CLASS(MissionPanel, (Component), (missionItemTemplate, titleText, levelString, gridLayout), (), ())
};
