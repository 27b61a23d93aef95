/*
 * Gives the analytics headers shared enums and forward declarations, so that a header can name the
 * event data without including its definition. Code that builds or reads one of these structs
 * needs the full definition.
 */
#pragma once
#include <optional>
#include <string>

#include "engine/base/Describe.h"

// The macro also describes the enumerators to Boost.Describe, so renaming one changes its
// reflected name.
BOOST_DEFINE_ENUM_CLASS(DiffType, Sink, Source)
BOOST_DEFINE_ENUM_CLASS(ProgressType, Start, Finish, Fail, Skip, Retry, Halt)
BOOST_DEFINE_ENUM_CLASS(UpgradeType, Bundle, Career, Collection, Currency, DetectedFromData, Iap)

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {
using OptionalText = std::optional<std::string>;

class IAnalyticData;
struct ABTestData;
struct AdErrorMessageData;
struct AudioAdMissedOpportunityMessageData;
struct ErrorMessageData;
struct IAPItemData;
struct Identifications;
struct SocialData;
struct UserData;
struct UserDataLite;
}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data

namespace TallymetricData = Brivanta::MarketingSDK::Core::Tallymetric::Events::Data;
