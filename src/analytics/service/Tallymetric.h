#pragma once
#include <optional>

#include "analytics/service/TallymetricAdapter.h"
#include "analytics/service/cache/FileSystemEventCacher.h"
#include "analytics/service/tracker/IEventTracker.h"
#include "engine/objects/Routine.h"
#include "sdk/core/analytics/records/GlobalData.h"

// The player's name in the analytics.
struct TallymetricSave {
  static inline std::string Username;
  BOOST_DESCRIBE_CLASS(TallymetricSave, (), (Username), (), ())
};

// The analytics service of the game's maker. It keeps the data that all events carry, and caches the events until they
// can be sent.
class Tallymetric : public Engine::Tracked {
 public:
  static constexpr const char* Version = "1.1.1";
  enum class InitializationStatus { None, InProgress, Successful, Failed };

  Tallymetric();
  ~Tallymetric() override;

  bool Initialized() const { return _initializationStatus == InitializationStatus::Successful; }

  // The container of the next event, with a new id.
  const TallymetricData::GlobalData& StampGlobalData();
  void CacheEvent(const std::optional<Engine::JsonValue>& event);
  void AddOrUpdateABTestData(const TallymetricData::ABTestData& abTestData);
  static void SetUsername(const std::string& username);
  static std::string Username();

  // Whether the player has played under a temporary user id since an earlier installation.
  static bool IsPlayedWithTempUserId();
  static void SetIsPlayedWithTempUserId(bool isPlayed);

 private:
  Engine::Task<> InitializeAsync();
  void OnConfigFetched();
  void OnUserIdChangedTempToConstant();
  TallymetricData::GlobalData CreateGlobalData() const;
  void StopTracking();

  InitializationStatus _initializationStatus = InitializationStatus::None;
  TallymetricData::GlobalData _globalData;
  std::shared_ptr<FileSystemEventCacher> _fileSystemEventCacher;
  std::shared_ptr<EventCacherManager> _eventCacherManager;
  EventTrackerManager _eventTrackerManager{std::make_shared<DummyEventTracker>()};
  TallymetricAdapter _adapter;
};
