#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/DeviceState.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/Singleton.h"
#include "meta/scenes/MetaSceneCatalog.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "meta/scenes/MetaSceneUtils.h"
#include "ui/menu/pager/MenuBlock.h"

class EndlessLeagueMetaSceneSpineItem;
class MenuRewardsData;

namespace Game::MetaScene {

// Owns the meta game: loads the current scene, shows it on the home page, sells its tasks for stars and moves on to the
// next scene.
class MetaSceneManager : public Singleton<MetaSceneManager> {
 public:
  using Record = std::shared_ptr<MetaSceneInformation>;
  static constexpr float InitialSceneFetchMaxAllowedSeconds = 5;

  // Progress (MetaSceneProgress.cpp).
  bool IsSceneCompleted() const;
  bool AreaAllScenesCompleted() const;
  int GetCurrentMetaSceneTaskCount() const;
  std::vector<MetaSceneTaskInformation> GetAvailableTasks() const;
  int GetMinimumStarToCompleteATask() const;           // the largest int when no task is available
  int GetStarCountToCompleteCurrentMetaScene() const;  // the largest int without a scene
  bool GetIsCompleted(const std::string& sceneId) const;
  std::string GetNextMetaSceneId() const;  // empty when there is none
  std::string GetNextMetaSceneIdAfterGivenMetaSceneId(const std::string& id) const;
  const MetaSceneMinifiedInformation* GetNextMetaSceneMinifiedInformation() const;
  bool ShouldForceMetaButtonInEndlessLeague() const { return _shouldForceMetaButtonInEndlessLeague; }
  bool ShouldForceMetaUpgradeBeforeEndlessLeague() const;
  static bool CanEarnStar();
  static bool CanPlayStarAnimation() { return MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full; }
  Engine::Sprite GetCurrentMetaSceneBackgroundSprite() const;
  Engine::Sprite GetCurrentMetaSceneInGameBackgroundSprite() const;
  std::vector<std::shared_ptr<MenuRewardsData>> GetMetaSceneMenuRewardDatas() const;

  // `onComplete` hears at once whether the task was bought and whether that completed the scene.
  void PurchaseMetaSceneTask(int taskId, const Action<bool, bool>& onComplete, const Action<>& onAnimComplete);
  void CompleteTask(int taskId);  // without paying
  void CompleteCurrentScene();
  void StartMetaSceneFinishSequence(const std::shared_ptr<MenuBlock>& menuBlock);  // which ends with the rewards
  void SwitchToNextMetaScene();
  // Grants the stars that the remaining levels cannot provide for the last scene.
  void CheckForMissingStar();

  // Loading (MetaSceneLoading.cpp).
  const std::vector<std::string>& MetaSceneIds() const { return _metaSceneIds; }  // the play order
  const std::vector<MetaSceneMinifiedInformation>& MetaSceneMinifiedInformations() const {
    return _remoteSortedMetaSceneMinifiedInformations;
  }
  bool IsInitialSceneFetchSuccess() const { return _isInitialSceneFetchSuccess; }
  const Record& GetCurrentMetaSceneInformation() const { return _metaSceneInformation; }
  bool IsNextMetaSceneReady() const;
  bool IsAnyMetaSceneDownloadContinues() const { return _isDownloadingMetaScene; }
  bool ShouldUseBuiltInMetaSceneForMetaSceneId(const std::string& id) const;
  bool IsMetaSceneIdExistsInAssetReferences(const std::string& id) const;
  Record GetBuiltInMetaSceneInformationForMetaSceneId(const std::string& id) const;
  AssetReferenceInformation GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(const std::string& id) const;
  Engine::AssetReference GetMetaSceneAssetReferenceForMetaSceneId(const std::string& id, bool useHighestVersionNumber,
                                                                  int exactVersionNumber) const;

  void Initialize(bool isFirstTimeInitializeAfterGameLoad);
  static void CheckForInitializeAfterLoad();
  // `onComplete` gets the record, or none, and whether the caller must release it with UnLoadMetaScene.
  void TryLoadingMetaScene(const std::string& id, bool showLoadingPopup, const Action<Record, bool>& onComplete);
  void TryLoadingNextMetaScene(bool showLoadingPopup, const Action<bool>& onComplete);
  void TryLoadingNextMetaScenes();  // downloads the next two scenes ahead of time
  void UnLoadMetaScene(const Record& record);
  void SyncRemoteMeta(const Record& localMeta) const;
  void UpdateMetaSceneIdsFromRemote();
  void UpdateRemoteSortedMinifiedInformations();

  // Staging (MetaSceneStaging.cpp).
  void PrepareMetaSceneItems(bool ignoreOptionAndDontCompleteTasks);
  void UpdateBackgroundImages();
  void PlayMetaSceneFromStartToEnd(const Action<>& onComplete);
  void DiaryPanelPlayMetaSceneFromStartToEnd(const Record& record, const Action<>& onComplete, Ref<Object> container);
  void OnMetaSceneReplaySkipButtonClicked();
  void OnMetaSceneReplayFinishedForCurrentMetaScene();
  // Whether the home page shows nothing but the replay or the dialogue of the finished scene.
  static bool IsCelebratingScene() { return Instance() && Instance()->_replayBlock.IsSet(); }

  // The arena of the endless league, shown in place of the scene (MetaSceneEndlessLeague.cpp).
  void OnRequestEndlessLeagueEnterMetaScene();
  void ArrangeEndlessLeagueMetaSceneToFinalDisplay();
  void OnRequestSwitchToNormalMetaScenesFromEndlessMetaScene();
  void InstantiateEndlessLeagueMetaSceneSpineItems();
  void DestroyEndlessLeagueMetaSceneSpineItems();

  // Debug operations (MetaSceneDebug.cpp).
  void ResetMetaScene__ForEditorOnly();
  void CompleteAllTasksExceptLast__Editor();
  void SwitchToNextMetaScene__Editor();
  void SwitchToLastMetaScene__Editor();
  void ResetCurrentCompletedTasks__Editor();
  void ClearAllCompletedTasks();
  void LoadSelectedMetaScene() {}
  void PlayNextTask__Editor() {}

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  // The current record, unless it is the fallback scene, which is only displayed.
  const MetaSceneInformation* PlayableScene() const {
    return _isInitialSceneFetchSuccess ? _metaSceneInformation.get() : nullptr;
  }
  int SceneCount() const { return static_cast<int>(_metaSceneIds.size()); }

  void OnRequestMetaSceneTaskComplete(int taskId);
  void OnTaskAnimationComplete(int taskId, const std::shared_ptr<MenuBlock>& menuBlock);
  void ShowTaskProgress(int taskId, const std::shared_ptr<MenuBlock>& menuBlock);
  void PayForTask(const MetaSceneTaskInformation& task);
  void GrantSceneReward(int lastTaskId);
  void OnFinishedShowingRewards();
  void OnNextMetaSceneLoaded(const std::string& id, int version, const Record& record);

  void CheckAndUpdateMetaSceneCurrentAndCompletedIds();
  void LoadByAddress(const Engine::AssetReference& reference, const Action<Record>& onLoaded);
  void SetCurrentMetaScene(Record record);
  void ShowFallbackScene();
  void OnMetaSceneRetrieved();
  void OnLoadingCompleted();
  void OnGameStateChanged(GameState oldState, GameState newState);
  void OnNetworkReachabilityChanged(Engine::Reachability before, Engine::Reachability now);
  Engine::Task<> DownloadMetaScenes(std::string id);
  void FetchNextMetaSceneToMemoryIfNecessary();

  void CompleteMetaScenesConsecutively(const Record& record, MetaSceneStage& stage, const std::vector<int>& taskIds,
                                       std::size_t currentTaskIndex, const Action<>& onComplete);
  void Replay(const Record& record, MetaSceneStage& stage, std::vector<int> taskIds, const Action<>& onComplete);
  void UpdateBackgroundFxOverlay();

  bool HasEndlessLeagueDisplay() const { return static_cast<bool>(_endlessLeagueBgSpineMetaSceneItem); }
  void LeaveEndlessLeagueDisplay();
  void SetSceneVisible(bool isVisible);

  std::shared_ptr<MetaSceneCatalog> _catalog;
  std::vector<std::string> _metaSceneIds;
  std::vector<MetaSceneMinifiedInformation> _remoteSortedMetaSceneMinifiedInformations;

  Record _metaSceneInformation;
  std::map<const MetaSceneInformation*, Engine::AssetReference> _addresses;  // of the records loaded by address
  bool _isInitialSceneFetchSuccess = true;
  int _initialSceneFetchControlDelayedCall = -1;
  int _callBackAfterMetaSceneRetrieveCallCount = 0;
  bool _isSwitchingMetaScene = false;
  bool _shouldTryDownloadAfterSwitchToMainMenu = false;
  bool _isDownloadingMetaScene = false;
  Engine::Routine _download;

  MetaSceneStage _homeStage, _diaryStage;
  bool _isReplayingCurrentMetaScene = false;
  ScrollBlock _replayBlock{MainMenuScrollBlockReasons::MetaSceneManagerFinishedShowingRewards};

  Ref<EndlessLeagueMetaSceneSpineItem> _endlessLeagueEnterTransitionSpineMetaSceneItem;
  Ref<EndlessLeagueMetaSceneSpineItem> _endlessLeagueBgSpineMetaSceneItem;
  Ref<EndlessLeagueMetaSceneSpineItem> _endlessLeagueTrophySpineMetaSceneItem;
  bool _shouldForceMetaButtonInEndlessLeague = false;

  BOOST_DESCRIBE_CLASS(MetaSceneManager, (Component), (), (), ())
};

}  // namespace Game::MetaScene

using Game::MetaScene::MetaSceneManager;
