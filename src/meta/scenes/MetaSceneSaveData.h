#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "sdk/core/save/MergeRule.h"

namespace Game::MetaScene {

// The player's saved progress through the meta scenes. Changes are saved at the end of the frame, in one transaction
// with the stars that paid for them.
struct MetaSceneSaveData {
  static inline int _metaActiveStepsForceOpenShownCount = 0;
  static inline int _metaSceneLevel = 1;  // only used to rebuild the list of completed scenes
  static inline std::string _currentMetaSceneId;
  static inline int _currentMetaSceneVersionNumber = -1;
  static inline std::vector<std::string> _completedMetaSceneIds;
  static inline std::vector<int> _completedTaskIds;  // of the current scene, in the order of purchase
  static inline bool _isCutsceneShown = false;
  static inline bool _isDialogueDue = false;  // from the reward of the current scene on

  static int MetaSceneLevel() { return _metaSceneLevel; }
  static const std::string& CurrentMetaSceneId() { return _currentMetaSceneId; }
  static int CurrentMetaSceneVersionNumber() { return _currentMetaSceneVersionNumber; }
  static const std::vector<std::string>& CompletedMetaSceneIds() { return _completedMetaSceneIds; }
  static const std::vector<int>& CompletedTaskIds() { return _completedTaskIds; }
  static bool IsCutsceneShown() { return _isCutsceneShown; }
  // The position of the current scene in the play order, counted from 1.
  static int GetMetaSceneLevel() { return static_cast<int>(_completedMetaSceneIds.size()) + 1; }

  static void SetTaskIdCompleted(int taskId);
  static void SetIsCutsceneShown(bool isShown);
  static void SetIsDialogueDue(bool isDue);
  static void SetCurrentMetaSceneId(std::string id);
  static void SetCurrentMetaSceneVersionNumber(int version);
  static void IncrementMetaSceneLevel();
  static void ResetCompletedTaskIds();
  static void IncrementMetaActiveStepsForceOpenShownCount();
  // Whether the task popup should open by itself after the rewards of a level.
  static bool ShouldForceOpenMetaActiveStep();
  static void OnRestored();

  // Debug moves. The manager's next initialisation chooses the scene that belongs to the new level.
  static void SwitchToNextMetaScene();
  static void SwitchToLastMetaScene();
  static void ResetMetaSceneLevel();

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "_metaSceneLevel _currentMetaSceneId"},
      {Merge::GrowsInRun, "_completedTaskIds _completedMetaSceneIds"},
      {Merge::InRun, "_currentMetaSceneVersionNumber _isCutsceneShown _isDialogueDue"},
      {Merge::Grows, "_metaActiveStepsForceOpenShownCount"}};
  BOOST_DESCRIBE_CLASS(MetaSceneSaveData, (),
                       (_metaActiveStepsForceOpenShownCount, _metaSceneLevel, _currentMetaSceneId,
                        _currentMetaSceneVersionNumber, _completedMetaSceneIds, _completedTaskIds, _isCutsceneShown,
                        _isDialogueDue),
                       (), ())
};

}  // namespace Game::MetaScene

using Game::MetaScene::MetaSceneSaveData;
