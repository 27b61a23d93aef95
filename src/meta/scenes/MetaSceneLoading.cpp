// MetaSceneManager: the play order, loading and releasing records, remote overrides and downloads ahead of time.
#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/draw/Atlas.h"
#include "foundation/assets/AssetAddressManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/Lists.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace Game::MetaScene {

namespace {

constexpr const char* SceneLoadingRequester = "MetaSceneManager";
constexpr int ScenesDownloadedAhead = 2;
// With the pause below, a scene waits at most 40 * 0.25 = 10 seconds for its download size.
constexpr int DownloadSizeQueries = 40;
constexpr double SecondsBetweenSizeQueries = 0.25;

// Remote prerequisites may name an unknown task or wait for each other, and the scene could then never be finished.
void FreeUnreachableTasks(MetaSceneInformation& scene) {
  // The pointers stay valid because no task is added to or removed from the scene here; just this
  // work list shrinks.
  std::vector<MetaSceneTaskInformation*> waiting;
  for (MetaSceneTaskInformation& task : scene.metaSceneTaskInformations) waiting.push_back(&task);
  std::vector<int> reached;
  const auto isReached = [&reached](int taskId) { return Common::Contains(reached, taskId); };
  // Each round moves one task from waiting to reached, so the loop ends. If task 1 needs nothing
  // while 2 and 3 need each other, 1 is reached first, then 2 loses its prerequisites, and 3 is
  // reached through 2 with its own list intact.
  while (!waiting.empty()) {
    auto next = std::ranges::find_if(waiting, [&](const MetaSceneTaskInformation* task) {
      return std::ranges::all_of(task->prerequisiteIds, isReached);
    });
    // The first waiting task in scene order gives way and loses its whole list, including
    // prerequisites that could have been met. The tasks after it get another chance with it
    // counted as reached.
    if (next == waiting.end()) {
      next = waiting.begin();
      Log::Error("Task {} of scene {} has prerequisites that cannot be met", (*next)->taskId, scene.id);
      (*next)->prerequisiteIds.clear();
    }
    reached.push_back((*next)->taskId);
    waiting.erase(next);
  }
}

}  // namespace

void MetaSceneManager::UpdateMetaSceneIdsFromRemote() {
  // Clears the list first, so the second reading starts afresh. An id that is neither built in nor
  // in the asset references is left out, and the later scenes move up one place.
  const auto readOrder = [this](std::string_view order) {
    _metaSceneIds.clear();
    for (const std::string_view entry : Engine::Split(order, ',')) {
      std::string id(entry);
      if (ShouldUseBuiltInMetaSceneForMetaSceneId(id) || IsMetaSceneIdExistsInAssetReferences(id))
        _metaSceneIds.push_back(std::move(id));
      else
        Log::Error("Given meta scene id doesn't exists in builtin and asset references ! MetaScene Id : {}", id);
    }
  };
  readOrder(MetaSceneRemoteSettings::MetaSceneOrder);
  if (!_metaSceneIds.empty()) return;
  Log::Error("MetaSceneOrder names no usable scene, so the default order is used");
  readOrder(MetaSceneRemoteSettings::DefaultMetaSceneOrder);
}

void MetaSceneManager::UpdateRemoteSortedMinifiedInformations() {
  const auto& all = _catalog->metaSceneMinifiedInformations;
  _remoteSortedMetaSceneMinifiedInformations.clear();
  for (const std::string& id : _metaSceneIds) {
    const auto found = std::ranges::find(all, id, &MetaSceneMinifiedInformation::id);
    if (found != all.end()) _remoteSortedMetaSceneMinifiedInformations.push_back(*found);
  }
  // An id without a minified entry was skipped above, so from there on positions in the two lists
  // no longer match.
  if (_remoteSortedMetaSceneMinifiedInformations.size() != _metaSceneIds.size())
    Log::Error("Mismatch between minified information and MetaScene Ids !");
}

void MetaSceneManager::CheckAndUpdateMetaSceneCurrentAndCompletedIds() {
  using Saved = MetaSceneSaveData;
  // The code below indexes the play order, which an empty list would not allow.
  if (_metaSceneIds.empty()) return;
  // The saved level counts from 1. Level 3 means two finished scenes, so the third id becomes
  // current and the first two become completed. If the order holds just two scenes, the last one
  // becomes current and both count as completed.
  const int finished = std::max(Saved::MetaSceneLevel() - 1, 0);
  if (Saved::CurrentMetaSceneId().empty())
    Saved::SetCurrentMetaSceneId(_metaSceneIds[std::min(finished, SceneCount() - 1)]);
  // A list that is too short is rebuilt from the present play order, not topped up, so the ids it
  // held before are replaced.
  if (std::ssize(Saved::CompletedMetaSceneIds()) < finished)
    Saved::_completedMetaSceneIds.assign(_metaSceneIds.begin(),
                                         _metaSceneIds.begin() + std::min(finished, SceneCount()));
  // Comes after the current id is filled in, because the version is looked up for that id.
  if (Saved::CurrentMetaSceneVersionNumber() < 1)
    Saved::SetCurrentMetaSceneVersionNumber(
        GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(Saved::CurrentMetaSceneId()).versionNumber);
}

bool MetaSceneManager::ShouldUseBuiltInMetaSceneForMetaSceneId(const std::string& id) const {
  return Common::Contains(_catalog->builtInMetaSceneIds, id);
}

bool MetaSceneManager::IsMetaSceneIdExistsInAssetReferences(const std::string& id) const {
  const auto& containers = _catalog->metaSceneAssetReferenceContainers;
  return std::ranges::find(containers, id, &AssetReferenceContainer::metaSceneId) != containers.end();
}

MetaSceneManager::Record MetaSceneManager::GetBuiltInMetaSceneInformationForMetaSceneId(const std::string& id) const {
  // The path is the folder, a slash, then the prefix joined to the id. An id that is not built in
  // is logged and gives null, which callers must expect.
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id))
    return Engine::Resources::Load<MetaSceneInformation>(
        Format("{}/{}{}", MetaSceneConstants::MetaSceneFolderName, MetaSceneConstants::MetaSceneNamePrefix, id));
  Log::Error("Use AssetReference for MetaScene Level : {}", id);
  return nullptr;
}

AssetReferenceInformation MetaSceneManager::GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(
    const std::string& id) const {
  const auto& containers = _catalog->metaSceneAssetReferenceContainers;
  const auto container = std::ranges::find(containers, id, &AssetReferenceContainer::metaSceneId);
  // Built-in scenes have no need of a container, so an id without one counts as version 1 with an
  // empty reference.
  if (container == containers.end()) return {1, {}};
  // Starting below zero lets a version 0 win. A container without versions returns -1 and an empty
  // reference; of two equal numbers the first is kept.
  AssetReferenceInformation highest{-1, {}};
  for (const AssetReferenceInformation& version : container->assetReferenceInformations)
    if (version.versionNumber > highest.versionNumber) highest = version;
  return highest;
}

// Finds the reference for one exact version, or for the highest one, in which case the exact
// number is ignored. When the exact version is gone, the first usable reference of that scene is
// returned along with the error: if 2 and 3 are listed and 1 is wanted, the caller gets 2. An
// empty result means that nothing can be loaded.
Engine::AssetReference MetaSceneManager::GetMetaSceneAssetReferenceForMetaSceneId(const std::string& id,
                                                                                  bool useHighestVersionNumber,
                                                                                  int exactVersionNumber) const {
  if (id.empty()) return {};
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id)) {
    Log::Error("Use Built-In MetaScene For MetaScene Level : {}", id);
    return {};
  }
  Engine::AssetReference first;
  for (const AssetReferenceContainer& container : _catalog->metaSceneAssetReferenceContainers) {
    if (container.metaSceneId != id) continue;
    if (useHighestVersionNumber) return GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(id).assetReference;
    for (const AssetReferenceInformation& version : container.assetReferenceInformations) {
      if (version.versionNumber == exactVersionNumber) return version.assetReference;
      if (!first) first = version.assetReference;
    }
  }
  Log::Error("Couldn't Find MetaScene AssetReference for metaSceneId : {} and versionNumber :{}", id,
             exactVersionNumber);
  return first;
}

// Starts the home scene: prepares the container, shows the loading panel and loads the scene named
// in the save. With the meta option off just the background images are updated. The flag decides
// who handles a failed load: on the first start the time-out shows the fallback scene, later the
// load callback does so at once.
void MetaSceneManager::Initialize(bool isFirstTimeInitializeAfterGameLoad) {
  CheckAndUpdateMetaSceneCurrentAndCompletedIds();
  if (MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None) return UpdateBackgroundImages();
  UpdateRemoteSortedMinifiedInformations();
  _homeStage.container = MainMenuPanel::MetaSceneSpineControllersParentTransform();
  // OnMetaSceneRetrieved hides the loading panel when this count reaches 1, so each start must
  // begin at zero.
  _callBackAfterMetaSceneRetrieveCallCount = 0;
  Signals::Get<RequestShowMetaSceneLoadingPanel>().Dispatch();

  const Action<Record> onLoaded(this, [this, isFirstTimeInitializeAfterGameLoad](const Record& record) {
    if (!record) {
      if (!isFirstTimeInitializeAfterGameLoad) ShowFallbackScene();  // otherwise the time-out does it
      return;
    }
    // Cancels the time-out and forgets its handle. A record that arrives after the time-out still
    // replaces the fallback scene, but as the second retrieval it does not hide the panel again.
    MicroDelayedCall::Kill(std::exchange(_initialSceneFetchControlDelayedCall, -1));
    _isInitialSceneFetchSuccess = true;
    SetCurrentMetaScene(record);
    OnMetaSceneRetrieved();
  });
  if (isFirstTimeInitializeAfterGameLoad) {
    const Action<> timeOut(this, [this] {
      if (_metaSceneInformation) return;
      Log::Error("Failed to fetch meta scene after {} seconds ! MetaScene Id : {}", InitialSceneFetchMaxAllowedSeconds,
                 MetaSceneSaveData::CurrentMetaSceneId());
      ShowFallbackScene();
    });
    // Must be set before the load starts, because a built-in scene calls onLoaded straight away
    // and that call has to find the timer to cancel it.
    _initialSceneFetchControlDelayedCall = Common::Utils::DelayedCall(InitialSceneFetchMaxAllowedSeconds, timeOut);
  }
  const std::string id = MetaSceneSaveData::CurrentMetaSceneId();
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id)) return onLoaded(GetBuiltInMetaSceneInformationForMetaSceneId(id));
  // Asks for the saved version and not the highest, so a scene in progress keeps its version while
  // the catalogue still lists it.
  LoadByAddress(GetMetaSceneAssetReferenceForMetaSceneId(id, false, MetaSceneSaveData::CurrentMetaSceneVersionNumber()),
                onLoaded);
}

void MetaSceneManager::CheckForInitializeAfterLoad() {
  const auto& manager = Instance();
  if (!manager || MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None) return;
  // After the time-out nothing would hide the panel again.
  if (!manager->_metaSceneInformation && manager->_isInitialSceneFetchSuccess && !manager->HasEndlessLeagueDisplay())
    Signals::Get<RequestShowMetaSceneLoadingPanel>().Dispatch();
  manager->CheckForMissingStar();  // a scene that was retrieved during loading could not count the levels yet
  // The game was left between the reward of the scene and the end of its dialogue.
  if (!MetaSceneSaveData::_isDialogueDue || !manager->IsSceneCompleted()) return;
  manager->_replayBlock.Set(true);
  Signals::Get<RequestInstantMainMenuCloseAnimation>().Dispatch();
  manager->OnMetaSceneReplayFinishedForCurrentMetaScene();
}

void MetaSceneManager::ShowFallbackScene() {
  _isInitialSceneFetchSuccess = false;
  // The fallback is the second scene of the play order, and just if it is built in. Otherwise the
  // current scene becomes null, and OnMetaSceneRetrieved still runs so that the panel is hidden.
  SetCurrentMetaScene(SceneCount() > 1 ? GetBuiltInMetaSceneInformationForMetaSceneId(_metaSceneIds[1]) : nullptr);
  OnMetaSceneRetrieved();
}

void MetaSceneManager::SetCurrentMetaScene(Record record) {
  // The new record must be in place before the old one is unloaded, since UnLoadMetaScene refuses
  // the current record. For the same reason, setting the same record again releases nothing.
  const Record previous = std::exchange(_metaSceneInformation, std::move(record));
  UnLoadMetaScene(previous);
  // Follows the unloading, so that if both records share an art folder it ends up loaded.
  if (_metaSceneInformation) Engine::Atlas::Get().LoadAhead(_metaSceneInformation->ArtFolder());
}

// Brings a newly set scene, or null, onto the home screen. Saved tasks are pruned and remote costs
// and prerequisites applied first, so that the listeners and the items work with the final values.
void MetaSceneManager::OnMetaSceneRetrieved() {
  ++_callBackAfterMetaSceneRetrieveCallCount;
  // An update may have dropped a task that the player had bought. It must not count as one of the others.
  if (const MetaSceneInformation* scene = PlayableScene())
    std::erase_if(MetaSceneSaveData::_completedTaskIds,
                  [scene](int taskId) { return !scene->GetMetaSceneTaskInformationByTaskId(taskId); });
  SyncRemoteMeta(_metaSceneInformation);
  Signals::Get<MetaSceneInitialLoadingCompleted>().Dispatch();
  PrepareMetaSceneItems(false);
  if (_callBackAfterMetaSceneRetrieveCallCount == 1) Signals::Get<RequestHideMetaSceneLoadingPanel>().Dispatch();
  Signals::Get<RequestArrangeMainMenuPlayButtons>().Dispatch();
  Signals::Get<RequestArrangeDoubleBoostIndicator>().Dispatch();
  if (IsSceneCompleted() && !AreaAllScenesCompleted())
    Signals::Get<RequestChangeMetaNextChapterParticleDisplayState>().Dispatch(true);
  FetchNextMetaSceneToMemoryIfNecessary();
  if (EndlessLeagueSaveData::HasJoinedEndlessLeague() && EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered)
    ArrangeEndlessLeagueMetaSceneToFinalDisplay();
  CheckForMissingStar();
}

// Runs when the remote configuration has arrived and repeats what was set up from earlier values:
// the play order, the sorted list and the overrides of the scene already loaded.
void MetaSceneManager::OnLoadingCompleted() {
  UpdateMetaSceneIdsFromRemote();
  UpdateRemoteSortedMinifiedInformations();
  SyncRemoteMeta(_metaSceneInformation);
  // The remote values may have switched the meta game on or off since the screens were created.
  if (MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None) {
    SetCurrentMetaScene(nullptr);
    PrepareMetaSceneItems(true);
  } else if (!_homeStage.container && MainMenuPanel::MetaSceneSpineControllersParentTransform()) {
    Initialize(true);
  }
}

// Writes the remote values into the record itself, which its other holders share, although the
// method is const. Values are assigned and not added up, so repeated calls with the same
// configuration give the same result. Unreadable configuration leaves the record as it is.
void MetaSceneManager::SyncRemoteMeta(const Record& localMeta) const {
  MetaScenesRemoteConfig config;
  std::string error;
  if (!localMeta || !_metaSceneInformation ||
      !Engine::ReadJson(MetaSceneRemoteSettings::MetaScenesConfig, config, error))
    return;
  // Compares the full id with its version suffix, so an entry for "A3" does not change a scene
  // whose id is "A3_v2".
  const auto remote = std::ranges::find(config.datas, localMeta->id, &RemoteMetaSceneData::id);
  if (remote == config.datas.end()) return;
  auto& tasks = localMeta->metaSceneTaskInformations;
  for (const RemoteTaskInfoData& change : remote->taskInfoDatas) {
    const auto task = std::ranges::find(tasks, change.taskId, &MetaSceneTaskInformation::taskId);
    if (task == tasks.end()) continue;
    // A negative remote cost becomes 0. The prerequisites are replaced as a whole, so an empty
    // remote list opens the task from the start.
    task->cost = std::max(change.cost, 0);
    task->prerequisiteIds = change.prerequisiteIds;
  }
  // Needs all changes applied first, since one task may wait for another that is changed later in
  // the list.
  FreeUnreachableTasks(*localMeta);
  // An empty remote list keeps the rewards of the asset; otherwise the remote ones replace them
  // all.
  if (remote->rewards.empty()) return;
  auto& rewards = localMeta->metaSceneRewardInformation.rewardInformations;
  rewards.clear();
  for (const RemoteRewardData& reward : remote->rewards)
    rewards.push_back({static_cast<EventSystem::ProgressiveEvent::EventRewardType>(reward.rewardType), reward.amount});
}

void MetaSceneManager::LoadByAddress(const Engine::AssetReference& reference, const Action<Record>& onLoaded) {
  // Without a reference the callback runs with null before this method returns, so callers must
  // have their state ready beforehand.
  if (!reference) return onLoaded(nullptr);
  AssetAddressManager::LoadAssetWaitForCompletion<MetaSceneInformation>(
      reference, {this, [this, reference, onLoaded](const Record& record) {
                    // Remembers the address under the record's pointer, as UnLoadMetaScene needs
                    // it to release the asset. This has to come before the callback, which may
                    // unload the record at once, as the one in DownloadMetaScenes does.
                    if (record) _addresses[record.get()] = reference;
                    onLoaded(record);
                  }});
}

void MetaSceneManager::UnLoadMetaScene(const Record& record) {
  // The current scene is never released here; SetCurrentMetaScene has to replace it first.
  if (!record || record == _metaSceneInformation) return;
  Engine::Atlas::Get().Unload(record->ArtFolder());
  // Taking the entry out means an address is released once per load. Built-in records have no
  // entry, so for them just the art is unloaded.
  if (auto address = _addresses.extract(record.get())) AssetAddressManager::UnLoadAsset(address.mapped());
}

// Hands over the record for an id from the cheapest source: the current scene, a built-in one, or
// the highest version by address. The flag passed to onComplete is true just for a record that was
// loaded by address; the other sources and a failure give false.
void MetaSceneManager::TryLoadingMetaScene(const std::string& id, bool showLoadingPopup,
                                           const Action<Record, bool>& onComplete) {
  Log::Info("TryLoadingMetaScene is called for : {}", id);
  // onComplete is not called for an empty id, so a caller that waits for it has to check the id
  // first.
  if (id.empty())
    return Log::Error("Null MetaSceneId requested at MetaScene Level : {}", MetaSceneSaveData::GetMetaSceneLevel());
  // Compares without the version suffix, so a current "A3_v2" answers a request for "A3".
  if (_metaSceneInformation && _metaSceneInformation->GetVersionIndependentId() == id)
    return onComplete(_metaSceneInformation, false);
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id))
    return onComplete(GetBuiltInMetaSceneInformationForMetaSceneId(id), false);
  if (showLoadingPopup) Signals::Get<RequestLoadingPopup>().Dispatch(SceneLoadingRequester);
  LoadByAddress(GetMetaSceneAssetReferenceForMetaSceneId(id, true, -1),
                {this, [showLoadingPopup, onComplete](const Record& record) {
                   // Closes the popup on failure too, since the callback also gets null records.
                   if (showLoadingPopup) Signals::Get<RequestCloseLoadingPopup>().Dispatch(SceneLoadingRequester);
                   onComplete(record, record != nullptr);
                 }});
}

void MetaSceneManager::TryLoadingNextMetaScene(bool showLoadingPopup, const Action<bool>& onComplete) {
  const std::string id = GetNextMetaSceneId();
  // At the end of the play order there is nothing to load, which is reported as success.
  if (MetaSceneSaveData::GetMetaSceneLevel() >= SceneCount() || id.empty()) return onComplete(true);
  // The record itself is not passed on, but its entry in _addresses stays, and
  // IsNextMetaSceneReady looks for it there.
  TryLoadingMetaScene(id, showLoadingPopup,
                      {this, [onComplete](const Record& record, bool) { onComplete(record != nullptr); }});
}

bool MetaSceneManager::IsNextMetaSceneReady() const {
  const std::string id = GetNextMetaSceneId();
  if (ShouldUseBuiltInMetaSceneForMetaSceneId(id)) return true;
  const auto reference = GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(id).assetReference;
  const auto isLoaded = [&](const auto& entry) { return entry.second == reference; };
  // A scene without a reference counts as ready, as there is nothing to wait for. A download size
  // that is still unknown does not equal 0, so it counts as not ready.
  return !reference || std::ranges::any_of(_addresses, isLoaded) ||
         AssetAddressManager::GetDownloadSize(reference) == 0;
}

void MetaSceneManager::FetchNextMetaSceneToMemoryIfNecessary() {
  // Goes on when at most one task is left. In a scene of five tasks, three completed give 3 + 1 =
  // 4 and stop here, while four give 5 and start the fetch.
  if (MetaSceneSaveData::GetMetaSceneLevel() >= SceneCount() || !PlayableScene() ||
      std::ssize(MetaSceneSaveData::CompletedTaskIds()) + 1 < GetCurrentMetaSceneTaskCount())
    return;
  Log::Info("Very close to next meta scene, so fetch to memory !");
  Engine::Guarded([this] { TryLoadingNextMetaScene(false, nullptr); });
}

void MetaSceneManager::OnGameStateChanged(GameState oldState, GameState newState) {
  const bool isLevelOver = newState == GameState::FinishSuccess || newState == GameState::FinishFail;
  // Requests the scene's art when the level ends, before the menu needs it.
  if (isLevelOver && _metaSceneInformation) Engine::Atlas::Get().LoadAhead(_metaSceneInformation->ArtFolder());
  if (newState != GameState::Menu) return;
  if (oldState == GameState::Loading) return TryLoadingNextMetaScenes();
  if (oldState != GameState::FinishFail && oldState != GameState::Gameplay) return;
  // The exchange clears the flag as it is read, so one postponed download is tried once. The level
  // test catches the first level that TryLoadingNextMetaScenes lets through: with a limit of 10
  // that is level 11.
  if (std::exchange(_shouldTryDownloadAfterSwitchToMainMenu, false) ||
      GlobalSaveData::Level() == RemoteConfigs::HintLoadingScreenActiveLevel + 1)
    TryLoadingNextMetaScenes();
}

void MetaSceneManager::OnNetworkReachabilityChanged(Engine::Reachability before, Engine::Reachability now) {
  constexpr auto Offline = Engine::Reachability::None;
  // Reacts just to the change from offline to online; a switch between two kinds of connection is
  // ignored.
  if (before != Offline || now == Offline || GameStatus::CurrentGameState == GameState::None) return;
  if (GameStatus::CurrentGameState == GameState::Menu) {
    Log::Info("Try Loading Next MetaScene since internet is reachable again !");
    TryLoadingNextMetaScenes();
  } else {
    Log::Info("Will Try Loading Next MetaScene when return to main menu since internet is reachable again !");
    _shouldTryDownloadAfterSwitchToMainMenu = true;
  }
}

void MetaSceneManager::TryLoadingNextMetaScenes() {
  if (MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::None ||
      GlobalSaveData::Level() <= RemoteConfigs::HintLoadingScreenActiveLevel || AreaAllScenesCompleted())
    return;
  // Offline, the next scene can still come from the local cache, so the fetch to memory is tried
  // without a download.
  if (!MarketingSDK::IsConnectedToInternet()) return FetchNextMetaSceneToMemoryIfNecessary();
  // One routine at a time, because the routines would share _isDownloadingMetaScene.
  if (_download.IsRunning()) return;
  // A completed scene has its successor in memory already.
  const std::string next = GetNextMetaSceneId();
  _download =
      StartRoutine(DownloadMetaScenes(IsSceneCompleted() ? GetNextMetaSceneIdAfterGivenMetaSceneId(next) : next));
}

// Fills the local cache with the coming scenes, one after the other. The id is taken by value
// because the coroutine still uses it after it has been suspended.
Engine::Task<> MetaSceneManager::DownloadMetaScenes(std::string id) {
  // Built-in and cached scenes use up a turn as well: if the next scene is built in, just the one
  // after it is downloaded.
  for (int count = 0; count < ScenesDownloadedAhead; ++count, id = GetNextMetaSceneIdAfterGivenMetaSceneId(id)) {
    // Checked before each scene, so a download that has begun runs to its end. The flag makes the
    // return to the menu start the routine again.
    if (GameStatus::CurrentGameState == GameState::Gameplay) {
      _shouldTryDownloadAfterSwitchToMainMenu = true;
      break;
    }
    if (ShouldUseBuiltInMetaSceneForMetaSceneId(id)) continue;
    const auto reference = GetHighestVersionNumberAndAssetReferenceForGivenMetaSceneId(id).assetReference;
    if (!reference) co_return;
    std::optional<std::int64_t> size = AssetAddressManager::GetDownloadSize(reference);
    // The size may be unknown at first and is asked for again after each pause. Unscaled time
    // keeps the wait going while the game time is stopped.
    for (int query = 0; !size && query < DownloadSizeQueries; ++query) {
      co_await Engine::UnscaledSeconds(SecondsBetweenSizeQueries);
      size = AssetAddressManager::GetDownloadSize(reference);
    }
    // Skips a scene that is fully cached, and also one whose size is still unknown after the last
    // query.
    if (size.value_or(0) < 1) continue;
    // Must be set before the call, because the callback may run inside it; setting it afterwards
    // would leave the wait below without an end.
    _isDownloadingMetaScene = true;
    TryLoadingMetaScene(id, false, {this, [this](const Record& record, bool) {
                                      UnLoadMetaScene(record);  // it was only loaded to fill the local cache
                                      _isDownloadingMetaScene = false;
                                    }});
    co_await Engine::Until([this] { return !_isDownloadingMetaScene; });
  }
  // Comes last because the downloads above release their records again, while this keeps the next
  // scene in memory if the current one is nearly done.
  FetchNextMetaSceneToMemoryIfNecessary();
}

}  // namespace Game::MetaScene
