#pragma once
#include <memory>

#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The base of the messages that a LogData carries.
struct MessageData : PolymorphicRecord {};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data

template <>
struct Engine::JsonOf<std::shared_ptr<const TallymetricData::MessageData>>
    : TallymetricData::WriteOnlyJson<std::shared_ptr<const TallymetricData::MessageData>> {
  static JsonValue Write(const std::shared_ptr<const TallymetricData::MessageData>& message, JsonWriter& writer) {
    return message ? message->Write(writer) : JsonValue();
  }
};

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The event for a technical log line with an optional message.
struct LogData : EventRecord {
  explicit LogData(std::string logType) : EventRecord("log", Dependency::Lite), log_type(std::move(logType)) {}
  template <std::derived_from<MessageData> Message>
  LogData(std::string logType, Message content) : LogData(std::move(logType)) {
    message = std::make_shared<Message>(std::move(content));
  }

  std::string log_type;
  std::shared_ptr<const MessageData> message;

  static constexpr Note Notes[] = {{"message", OmitIfNull}};
  ANALYTICS_RECORD(LogData, (EventRecord), (log_type, message))
};

// The base of the messages about one ad.
struct AdMessageData : MessageData {
  AdMessageData(AdType adType, std::string adName, OptionalText screenName, OptionalText network,
                OptionalText instanceId, OptionalText instanceName)
      : ad_type(adType),
        ad_name(std::move(adName)),
        screen_name(std::move(screenName)),
        network(std::move(network)),
        instance_id(std::move(instanceId)),
        instance_name(std::move(instanceName)) {}

  Word<AdType> ad_type;
  std::string ad_name;
  OptionalText screen_name;
  OptionalText network;
  OptionalText instance_id;
  OptionalText instance_name;

  static constexpr Note Notes[] = {
      {"screen_name", OmitIfNull}, {"network", OmitIfNull}, {"instance_id", OmitIfNull}, {"instance_name", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(AdMessageData, (MessageData),
                       (ad_type, ad_name, screen_name, network, instance_id, instance_name), (), ())
};

// The message for an ad that failed.
struct AdErrorMessageData : AdMessageData {
  AdErrorMessageData(std::string errorName, std::int64_t errorCode, AdType adType, std::string adName,
                     OptionalText network, OptionalText instanceId, OptionalText instanceName)
      : AdMessageData(adType, std::move(adName), {}, std::move(network), std::move(instanceId),
                      std::move(instanceName)),
        ad_error_name(std::move(errorName)),
        ad_error_code(errorCode) {}

  std::string ad_error_name;
  std::int64_t ad_error_code;
  ANALYTICS_RECORD(AdErrorMessageData, (AdMessageData), (ad_error_name, ad_error_code))
};

// The message for a successful step in the life cycle of an ad.
struct AdSuccessMessageData : AdMessageData {
  AdSuccessMessageData(std::string successName, AdType adType, std::string adName, OptionalText screenName, double cpm,
                       std::string cpmCurrency, OptionalText network, OptionalText instanceId,
                       OptionalText instanceName)
      : AdMessageData(adType, std::move(adName), std::move(screenName), std::move(network), std::move(instanceId),
                      std::move(instanceName)),
        ad_success_name(std::move(successName)),
        cpm(cpm),
        cpm_currency(std::move(cpmCurrency)) {}

  std::string ad_success_name;
  double cpm;
  std::string cpm_currency;
  ANALYTICS_RECORD(AdSuccessMessageData, (AdMessageData), (ad_success_name, cpm, cpm_currency))
};

// The message for an audio ad that could not be played. Absent texts are written as null.
struct AudioAdMissedOpportunityMessageData : MessageData {
  AudioAdMissedOpportunityMessageData(OptionalText adName, AdType adType, OptionalText network,
                                      OptionalText placementId, OptionalText screenName, OptionalText reason)
      : ad_name(std::move(adName)),
        ad_type(adType),
        network(std::move(network)),
        placement_id(std::move(placementId)),
        screen_name(std::move(screenName)),
        reason(std::move(reason)) {}

  OptionalText ad_name;
  Word<AdType> ad_type;
  OptionalText network;
  OptionalText placement_id;
  OptionalText screen_name;
  OptionalText reason;

  ANALYTICS_RECORD(AudioAdMissedOpportunityMessageData, (MessageData),
                   (ad_name, ad_type, network, placement_id, screen_name, reason))
};

// The message for an audio ad that was played to its end. Absent texts are written as null.
struct AdImpressionReadyMessageData : MessageData {
  AdImpressionReadyMessageData(OptionalText adName, AdType adType, double cpm, OptionalText cpmCurrency,
                               OptionalText network, OptionalText placementId, OptionalText screenName)
      : ad_name(std::move(adName)),
        ad_type(adType),
        cpm(cpm),
        cpm_currency(std::move(cpmCurrency)),
        network(std::move(network)),
        placement_id(std::move(placementId)),
        screen_name(std::move(screenName)) {}

  OptionalText ad_name;
  Word<AdType> ad_type;
  double cpm;
  OptionalText cpm_currency;
  OptionalText network;
  OptionalText placement_id;
  OptionalText screen_name;

  ANALYTICS_RECORD(AdImpressionReadyMessageData, (MessageData),
                   (ad_name, ad_type, cpm, cpm_currency, network, placement_id, screen_name))
};

// The message for a general error.
struct ErrorMessageData : MessageData {
  ErrorMessageData(std::string errorType, std::int64_t errorCode, std::string screenName, OptionalText errorSubtype,
                   OptionalText errorDetail)
      : error_type(std::move(errorType)),
        error_code(errorCode),
        screen_name(std::move(screenName)),
        error_subtype(std::move(errorSubtype)),
        error_detail(std::move(errorDetail)) {}

  std::string error_type;
  std::int64_t error_code;
  std::string screen_name;
  OptionalText error_subtype;
  OptionalText error_detail;

  static constexpr Note Notes[] = {{"error_subtype", OmitIfNull}, {"error_detail", OmitIfNull}};
  ANALYTICS_RECORD(ErrorMessageData, (MessageData), (error_type, error_code, screen_name, error_subtype, error_detail))
};

// The message for a user who turned out to have played on an earlier install.
struct ReinstallMessageData : MessageData {
  ReinstallMessageData(bool playBeforeReclaim, OptionalText redundantUserId)
      : play_before_reclaim(playBeforeReclaim), redundant_user_id(std::move(redundantUserId)) {}

  bool play_before_reclaim;
  OptionalText redundant_user_id;

  static constexpr Note Notes[] = {{"redundant_user_id", OmitIfNull}};
  ANALYTICS_RECORD(ReinstallMessageData, (MessageData), (play_before_reclaim, redundant_user_id))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
