#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

namespace Game::MetaScene {

enum class MetaOptions { None = 0, Full = 1, FullButNoDialog = 3 };

// The remote config keys of the meta scenes.
struct MetaSceneRemoteSettings {
  static constexpr const char* DefaultMetaSceneOrder =
      "A1,A2,A3,A4,A5,A6,A7,A8,A9,A10,A11,A12,A13,A14,A15,A16,A17,A18,A19,A20,A21,A22";

  static inline int MetaSystemType = 3;
  static inline int MetaCurrencyStartingBalance = 0;  // stars of a new player
  static inline int MetaActiveStepsForceOpenCount = 2;
  static inline int MetaLandingSequence = 5;
  static inline std::string MetaSceneOrder = DefaultMetaSceneOrder;
  static inline std::string MetaScenesConfig = R"({"datas":[]})";  // a MetaScenesRemoteConfig
  static inline bool CheckAllMetaSceneCompleteBeforeEndlessLeague = true;
  static inline bool CheckForMissingStarControlActive = true;
  // These are received and kept, but nothing reads them.
  static inline bool OpeningCutsceneIsActive = true;
  static inline bool MetaTutorialForce = true;
  static inline bool MetaFirstStepForceBuy = true;
  static inline bool ForcePressLevel1 = true;
  static inline bool ForcePressLevel2 = true;
  static inline int MaxCharactersPerSentence = 50;

  // An unknown value passes through: scenes are then shown, but nothing can be bought.
  static MetaOptions GetMetaOption() {
    const auto option = static_cast<MetaOptions>(MetaSystemType);
    return option == MetaOptions::FullButNoDialog ? MetaOptions::Full : option;
  }
  static bool MetaHasDialog() { return static_cast<MetaOptions>(MetaSystemType) == MetaOptions::Full; }

  BOOST_DESCRIBE_CLASS(MetaSceneRemoteSettings, (),
                       (MetaSystemType, MetaCurrencyStartingBalance, OpeningCutsceneIsActive, MetaTutorialForce,
                        MetaFirstStepForceBuy, MetaActiveStepsForceOpenCount, ForcePressLevel1, ForcePressLevel2,
                        MetaLandingSequence, MetaSceneOrder, MaxCharactersPerSentence, MetaScenesConfig,
                        CheckAllMetaSceneCompleteBeforeEndlessLeague, CheckForMissingStarControlActive),
                       (), ())
};

// Replaces the cost and the prerequisites of one task.
struct RemoteTaskInfoData {
  int taskId = 0;
  int cost = 0;
  std::vector<int> prerequisiteIds;
};
BOOST_DESCRIBE_STRUCT(RemoteTaskInfoData, (), (taskId, cost, prerequisiteIds))

// One entry of a scene reward that remote config replaces.
struct RemoteRewardData {
  int rewardType = 0;  // an EventRewardType
  int amount = 0;
};
BOOST_DESCRIBE_STRUCT(RemoteRewardData, (), (rewardType, amount))

// The overrides for one version of a scene.
struct RemoteMetaSceneData {
  std::string id;  // with its version: "A3_v2"
  std::vector<RemoteTaskInfoData> taskInfoDatas;
  std::vector<RemoteRewardData> rewards;
};
BOOST_DESCRIBE_STRUCT(RemoteMetaSceneData, (), (id, taskInfoDatas, rewards))

// The content of the remote key MetaScenesConfig.
struct MetaScenesRemoteConfig {
  std::vector<RemoteMetaSceneData> datas;
};
BOOST_DESCRIBE_STRUCT(MetaScenesRemoteConfig, (), (datas))

}  // namespace Game::MetaScene

using Game::MetaScene::MetaOptions;
using Game::MetaScene::MetaSceneRemoteSettings;
