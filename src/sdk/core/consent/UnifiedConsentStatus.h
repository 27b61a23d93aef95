#pragma once
#include "engine/base/Describe.h"

enum class ATTStatus { NotAvailable = -1, NotDetermined, Restricted, Denied, Authorized };
BOOST_DESCRIBE_ENUM(ATTStatus, NotAvailable, NotDetermined, Restricted, Denied, Authorized)

// The player's answer in the consent dialog.
struct CMPConsentResult {
  bool isApplicable = false;
  bool isConsentGiven = false;

  bool DataSharable() const { return !isApplicable || isConsentGiven; }
  bool operator==(const CMPConsentResult&) const = default;
};
BOOST_DESCRIBE_STRUCT(CMPConsentResult, (), (isApplicable, isConsentGiven))

// The combined consent state that is passed to third-party adapters.
struct UnifiedConsentStatus {
  bool dataSharable = true;
  ATTStatus attConsentStatus = ATTStatus::NotDetermined;
  CMPConsentResult cmpConsentResult;

  bool operator==(const UnifiedConsentStatus&) const = default;
};
