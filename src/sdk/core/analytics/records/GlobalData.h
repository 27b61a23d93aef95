#pragma once
#include "engine/base/OrderedMap.h"
#include "sdk/core/analytics/records/Word.h"
#include "sdk/core/util/TimeManager.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// A member that is written as the Unix time of the moment of writing.
struct TimeOfWriting {};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data

template <>
struct Engine::JsonOf<TallymetricData::TimeOfWriting> : TallymetricData::WriteOnlyJson<TallymetricData::TimeOfWriting> {
  static JsonValue Write(TallymetricData::TimeOfWriting, JsonWriter&) {
    return ToText(TimeManager::GetUtcNowUnixSeconds());
  }
};

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// One A/B test that the user takes part in.
struct ABTestData {
  void From(const ABTestData& source) { *this = source; }
  ABTestData Clone() const { return *this; }

  bool is_for_new_user = false;
  std::int64_t test_id = 0;
  std::string test_name;
  std::string test_variant;

  static constexpr Note Notes[] = {{"test_id", Required, IntegerAtLeast<0>}};
  BOOST_DESCRIBE_CLASS(ABTestData, (), (is_for_new_user, test_id, test_name, test_variant), (), ())
};

// The container of every envelope: the user, session, app and device that an event comes from.
struct GlobalData : IAnalyticData {
  using AbTests = Engine::OrderedMap<std::string, ABTestData>;

  GlobalData(std::string userId, std::int64_t sessionId, std::string eventUuid, std::string appName, std::string appId,
             ::MarketName marketName, bool isAdmin, std::string_view osName, std::string_view deviceLanguage,
             OptionalText advertisingId, std::string vendorId, std::int64_t appVersion, Data::GameType gameType,
             std::string serverRegion, std::int64_t sessionTime, std::optional<AbTests> abTests)
      : AbTestObj(std::move(abTests)),
        UserId(std::move(userId)),
        SessionId(sessionId),
        EventUUID(std::move(eventUuid)),
        AppName(std::move(appName)),
        AppId(std::move(appId)),
        MarketName(marketName),
        IsAdmin(isAdmin),
        OSName(ToLowerCase(osName)),
        DeviceLanguage(ToTwoLetterCode(deviceLanguage)),
        IdfaGpsAdid(std::move(advertisingId)),
        IDFV(std::move(vendorId)),
        AppVersion(appVersion),
        GameType(gameType),
        ServerRegion(std::move(serverRegion)),
        SessionTime(sessionTime) {}

  std::optional<AbTests> AbTestObj;
  std::string UserId;
  std::int64_t SessionId;
  std::string EventUUID, AppName, AppId;
  Word<::MarketName> MarketName;
  TimeOfWriting EventTs;
  int GlobalSchemaVersion = 1;
  bool IsAdmin;
  std::string OSName, DeviceLanguage;
  OptionalText IdfaGpsAdid;
  std::string IDFV;
  std::int64_t AppVersion;
  Word<Data::GameType> GameType;
  std::string ServerRegion;
  std::int64_t SessionTime;  // seconds

  static constexpr Note Notes[] = {
      {"AbTestObj", "ab_test_obj", Required},
      {"UserId", "user_id", Required, StringMinMaxLengthCheckConverter<36, 36, IsVersion4Uuid>},
      {"SessionId", "session_id"},
      {"EventUUID", "event_uuid", Required, StringMinMaxLengthCheckConverter<36, 36, IsVersion4Uuid>},
      {"AppName", "app_name", Required, NonEmptyText},
      {"AppId", "app_id", Required, NonEmptyText},
      {"MarketName", "market_name"},
      {"EventTs", "event_ts", Required, TextLength<10>},
      {"GlobalSchemaVersion", "global_schema_version"},
      {"IsAdmin", "is_admin"},
      {"OSName", "os_name", Required, TextLength<1, 10>},
      {"DeviceLanguage", "device_language", Required, TextLength<2>},
      {"IdfaGpsAdid", "idfa_gps_adid", Required, StringMinMaxLengthCheckConverter<36, 36, IsUuid>},
      {"IDFV", "idfv"},
      {"AppVersion", "app_version"},
      {"GameType", "game_type"},
      {"ServerRegion", "server_region"},
      {"SessionTime", "session_time", Required, IntegerAtLeast<0>}};
  ANALYTICS_RECORD(GlobalData, (IAnalyticData),
                   (AbTestObj, UserId, SessionId, EventUUID, AppName, AppId, MarketName, EventTs, GlobalSchemaVersion,
                    IsAdmin, OSName, DeviceLanguage, IdfaGpsAdid, IDFV, AppVersion, GameType, ServerRegion,
                    SessionTime))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
