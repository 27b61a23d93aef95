#pragma once
#include "sdk/core/analytics/AppTrackingPlatformBase.h"
#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The event for a consent or permission decision.
struct ConsentData : EventRecord {
  ConsentData(bool isGdprCountry, bool gdpr, bool cmp, bool notificationsEnabled, ATTStatus attStatus,
              std::string action, std::string type, std::string screen)
      : EventRecord("consent", Dependency::Lite),
        is_gdpr_country(isGdprCountry),
        gdpr(gdpr),
        cmp(cmp),
        notifications_enabled(notificationsEnabled),
        att_status(attStatus),
        action(std::move(action)),
        type(std::move(type)),
        screen(std::move(screen)) {}

  bool is_gdpr_country;
  bool gdpr;  // data may be shared
  bool cmp;   // the consent-management result allows sharing
  bool notifications_enabled;
  Word<ATTStatus> att_status;
  std::string action;
  std::string type;
  std::string screen;

  static constexpr Note Notes[] = {{"action", Required, TextLength<0, 256>},
                                   {"type", Required, TextLength<0, 256>},
                                   {"screen", Required, TextLength<0, 256>}};
  ANALYTICS_RECORD(ConsentData, (EventRecord),
                   (is_gdpr_country, gdpr, cmp, notifications_enabled, att_status, action, type, screen))
};

// The event for the first sign-up of a user.
struct SignUpData : EventRecord {
  SignUpData(std::string clientIp, bool isReferred, std::string referenceToken)
      : EventRecord("sign_up", Dependency::Lite),
        client_ip(std::move(clientIp)),
        is_referred(isReferred),
        reference_token(std::move(referenceToken)) {}

  std::string client_ip;
  bool is_referred;
  std::string reference_token;

  static constexpr Note Notes[] = {{"reference_token", Required, TextLength<0, 512>}};
  ANALYTICS_RECORD(SignUpData, (EventRecord), (client_ip, is_referred, reference_token))
};

// What the attribution service knows about the user; an input of Identifications.
struct AttributionInfo {
  AppTrackingPlatform Platform = AppTrackingPlatform::Unknown;
  std::string Id, NetworkName, CampaignName, AdSetName, AdName;
  bool IsOrganic = false;
};

// The user's id at the ad mediation service; an input of Identifications.
struct MediationInfo {
  AdMediationPlatform Platform = AdMediationPlatform::Unknown;
  std::string Id;
};

// The user's id at one outside service.
struct Identification {
  std::string name;
  std::string id;

  BOOST_DESCRIBE_CLASS(Identification, (), (name, id), (), ())
};

// The user's id at the attribution service, with the campaign that led to the install.
struct TrackingIdentification : Identification {
  std::string network_name;
  std::string campaign_name;
  std::string ad_set_name;
  std::string ad_name;
  bool is_organic = false;

  BOOST_DESCRIBE_CLASS(TrackingIdentification, (Identification),
                       (network_name, campaign_name, ad_set_name, ad_name, is_organic), (), ())
};

// The user's ids at all outside services.
struct Identifications {
  Identifications() = default;
  Identifications(const std::optional<AttributionInfo>& attribution, OptionalText socialNetworkId,
                  OptionalText gameAnalyticsId, const std::optional<MediationInfo>& mediation,
                  OptionalText installationId, OptionalText storeLoginId, OptionalText messagingId);

  std::optional<std::vector<TrackingIdentification>> attribution_id;
  OptionalText facebook_id;
  OptionalText firebase_installation_uuid;
  OptionalText game_analyst_id;
  std::optional<std::vector<Identification>> mediation_id;
  OptionalText store_login_id;
  OptionalText firebase_messaging_uuid;

  static constexpr Note Notes[] = {{"attribution_id", OmitIfNull},
                                   {"facebook_id", OmitIfNull, TextLength<0, 256>},
                                   {"firebase_installation_uuid", OmitIfNull, TextLength<0, 256>},
                                   {"game_analyst_id", OmitIfNull, TextLength<0, 256>},
                                   {"mediation_id", OmitIfNull},
                                   {"store_login_id", OmitIfNull, TextLength<0, 256>},
                                   {"firebase_messaging_uuid", OmitIfNull, TextLength<0, 256>}};
  BOOST_DESCRIBE_CLASS(Identifications, (),
                       (attribution_id, facebook_id, firebase_installation_uuid, game_analyst_id, mediation_id,
                        store_login_id, firebase_messaging_uuid),
                       (), ())
};

// The event for the start of a session, with the user's ids and consent states.
struct SessionData : EventRecord {
  SessionData(std::string clientIp, Identifications identifications, bool isNotificationLogin,
              std::string notificationId, std::string country, std::string osVersion, bool notificationsEnabled,
              bool isGdprCountry, bool gdpr, bool cmp, ATTStatus attStatus, OptionalText username,
              OptionalText installSource)
      : EventRecord("session", Dependency::Full),
        client_ip(std::move(clientIp)),
        identifications(std::move(identifications)),
        is_notification_login(isNotificationLogin),
        notification_id(std::move(notificationId)),
        country(ToTwoLetterCode(country)),
        os_version(std::move(osVersion)),
        notifications_enabled(notificationsEnabled),
        is_gdpr_country(isGdprCountry),
        gdpr(gdpr),
        cmp(cmp),
        att_status(attStatus),
        username(std::move(username)),
        install_source(std::move(installSource)) {}

  std::string client_ip;
  Identifications identifications;
  bool is_notification_login;
  std::string notification_id;
  std::string country;
  std::string os_version;
  bool notifications_enabled;
  bool is_gdpr_country;
  bool gdpr;
  bool cmp;
  Word<ATTStatus> att_status;
  OptionalText username;
  OptionalText install_source;

  static constexpr Note Notes[] = {{"client_ip", Required, IPFormatCheckConverter},
                                   {"notification_id", Required, TextLength<0, 512>},
                                   {"country", Required, TextLength<2>},
                                   {"os_version", Required, TextLength<2, 100>},
                                   {"username", OmitIfNull, TextLength<1, 256>},
                                   {"install_source", OmitIfNull, TextLength<0, 50>}};
  ANALYTICS_RECORD(SessionData, (EventRecord),
                   (client_ip, identifications, is_notification_login, notification_id, country, os_version,
                    notifications_enabled, is_gdpr_country, gdpr, cmp, att_status, username, install_source))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
