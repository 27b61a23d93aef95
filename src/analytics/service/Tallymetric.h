#pragma once
#include <optional>

#include "analytics/service/TallymetricAdapter.h"
#include "analytics/service/cache/FileSystemEventCacher.h"
#include "analytics/service/tracker/IEventTracker.h"
#include "engine/objects/Component.h"
#include "sdk/core/analytics/records/GlobalData.h"
#include "sdk/core/save/MergeRule.h"

// The player's name in the analytics.
struct TallymetricSave {
  static inline std::string Username;
  static constexpr MergeRule Merging[] = {{Merge::Newest, "Username"}};
  BOOST_DESCRIBE_CLASS(TallymetricSave, (), (Username), (), ())
};

// The analytics service of the game's maker. It keeps the data that all events carry, and caches the events until they
// can be sent. There is one in each process, which outlives the scenes.
class Tallymetric : public Engine::Component {
 public:
  static constexpr int Order = -99;
  static constexpr const char* Version = "1.1.1";
  enum class InitializationStatus { None, InProgress, Successful, Failed };

  static Tallymetric* Instance() { return _instance ? &*_instance : nullptr; }
  static Tallymetric& Create();

  void OnCreated() override;
  void OnStarted() override {
    if (_adapter) _adapter->Initialize();
  }
  void OnQuit() override { _eventTrackerManager.StopTracking(); }
  void OnDestroyed() override { _eventTrackerManager.StopTracking(); }

  // Fetches the configuration as soon as there is a network, and then begins to send. The callback receives whether
  // that has succeeded. It is not called while an earlier initialization is in progress.
  static void Initialize(const Engine::Action<bool>& onComplete = {});
  static bool Initialized();

  // The container of the next event, with a new id.
  const TallymetricData::GlobalData& StampGlobalData();
  void RefreshAdvertisingId();  // the player may have reset it
  void CacheEvent(std::optional<Engine::JsonValue> event);
  void AddOrUpdateABTestData(const TallymetricData::ABTestData& abTestData);
  static void SetUsername(const std::string& username);
  static std::string Username();

  // Whether the player has played under a temporary user id since an earlier installation.
  static bool IsPlayedWithTempUserId();
  static void SetIsPlayedWithTempUserId(bool isPlayed);

 private:
  Engine::Task<> InitializeAsync(Engine::Action<bool> onComplete);
  void OnConfigFetched();
  void OnUserIdChangedTempToConstant();
  TallymetricData::GlobalData CreateGlobalData() const;

  static inline Engine::Ref<Tallymetric> _instance;

  InitializationStatus _initializationStatus = InitializationStatus::None;
  std::optional<TallymetricData::GlobalData> _globalData;
  std::shared_ptr<FileSystemEventCacher> _fileSystemEventCacher;
  std::shared_ptr<EventCacherManager> _eventCacherManager;
  EventTrackerManager _eventTrackerManager{std::make_shared<DummyEventTracker>()};
  std::unique_ptr<TallymetricAdapter> _adapter;
};
