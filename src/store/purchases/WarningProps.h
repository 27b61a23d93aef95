/*
 * Names the reasons for which a purchase can fail and carries one of them to the popup.
 */
#pragma once
#include "ui/framework/WindowProperties.h"

// The properties of the store's warning popup.
enum class IAPFailureReason : int { PurchaseCancelled, LostConnection, DuplicateTransaction, OutOfStock };
BOOST_DESCRIBE_ENUM(IAPFailureReason, PurchaseCancelled, LostConnection, DuplicateTransaction, OutOfStock)

class WarningProps : public WindowProperties {
 public:
  // Starts as the first enumerator, PurchaseCancelled.
  IAPFailureReason iapFailureReason = {};
};
