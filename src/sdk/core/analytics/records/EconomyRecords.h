/*
 * Defines the event records for balance changes, store purchases, offer bundles and ad
 * impressions. Each constructor gives EventRecord the event name and the kind of user data that
 * goes with it, then moves its arguments into the members without checking them. The Notes hold
 * the rules for the members, and these take effect when the record is written, so a bad value
 * shows up at Write and not where the record was made. Member names are also the JSON names, so
 * renaming a member changes the output and must be matched in Notes and in the ANALYTICS_RECORD
 * list.
 */
#pragma once
#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The event for one change of a currency or resource.
struct DiffData : EventRecord {
  // In the initialisers the name inside the brackets is the parameter, even where it equals the
  // member, as with reason. The parameter is empty or unspecified after the move, so code added to
  // the body should read the member.
  DiffData(std::string itemId, std::string itemType, std::int64_t itemAmount, std::string reason,
           std::string reasonAction, std::int64_t lastValue, DiffType diffType, OptionalText reasonId,
           std::optional<std::int64_t> reasonStep, OptionalText reasonEventUuid, OptionalText transactionId)
      : EventRecord("diff", Dependency::Full),
        item_id(std::move(itemId)),
        item_type(std::move(itemType)),
        item_amount(itemAmount),
        reason(std::move(reason)),
        reason_action(std::move(reasonAction)),
        last_value(lastValue),
        diff_type(diffType),
        reason_id(std::move(reasonId)),
        reason_step(reasonStep),
        reason_event_uuid(std::move(reasonEventUuid)),
        transaction_id(std::move(transactionId)) {}

  std::string item_id;
  std::string item_type;
  // Has no Note because it cannot be null: it is always written, and no range is checked. The same
  // goes for last_value.
  std::int64_t item_amount;
  std::string reason;
  std::string reason_action;
  std::int64_t last_value;  // the balance before the change
  Word<DiffType> diff_type;
  OptionalText reason_id;
  std::optional<std::int64_t> reason_step;
  OptionalText reason_event_uuid;
  OptionalText transaction_id;

  // Notes find their member by its text name, so the compiler does not tie the two together.
  // Required members must keep to their length, while the OmitIfNull ones are left out when unset
  // and are checked only when they have a value.
  static constexpr Note Notes[] = {{"item_id", Required, TextLength<1, 50>},
                                   {"item_type", Required, TextLength<2, 50>},
                                   {"reason", Required, TextLength<1, 50>},
                                   {"reason_action", Required, TextLength<2, 50>},
                                   {"reason_id", OmitIfNull, TextLength<1, 256>},
                                   {"reason_step", OmitIfNull},
                                   {"reason_event_uuid", OmitIfNull, TextLength<1, 50>},
                                   {"transaction_id", OmitIfNull, TextLength<36, 256>}};
  // Only the members listed here are described for writing, so a new field must be added to this
  // list too. Naming EventRecord as the base lets ApplyBaseNotes reach the rules of the base.
  ANALYTICS_RECORD(DiffData, (EventRecord),
                   (item_id, item_type, item_amount, reason, reason_action, last_value, diff_type, reason_id,
                    reason_step, reason_event_uuid, transaction_id))
};

// The event for a completed store purchase.
struct IAPData : EventRecord {
  IAPData(std::string productName, std::string productId, std::string productType, double price,
          std::string receiptInfo, OptionalText localCurrency, std::optional<double> localPrice,
          std::optional<bool> duplicateReceipt, OptionalText screenName)
      : EventRecord("iap", Dependency::Full),
        product_name(std::move(productName)),
        product_id(std::move(productId)),
        product_type(std::move(productType)),
        price(price),
        receipt_info(std::move(receiptInfo)),
        local_currency(std::move(localCurrency)),
        local_price(localPrice),
        duplicate_receipt(duplicateReceipt),
        screen_name(std::move(screenName)) {}

  std::string product_name;
  std::string product_id;
  std::string product_type;
  double price;
  std::string receipt_info;
  OptionalText local_currency;
  // Unset and 0 differ: an unset price is left out of the JSON, while 0 is a value and meets the
  // non-negative rule.
  std::optional<double> local_price;
  // Has three states: unset leaves the key out, while false is written as a value.
  std::optional<bool> duplicate_receipt;
  OptionalText screen_name;

  // The lower bounds differ on purpose of use: receipt_info starts at 0, so an empty receipt
  // passes, while an empty product_name, product_id or product_type breaks its minimum of 1.
  static constexpr Note Notes[] = {
      {"product_name", Required, TextLength<1, 128>},  {"product_id", Required, TextLength<1, 128>},
      {"product_type", Required, TextLength<1, 50>},   {"price", Required, NonNegativeNumber},
      {"receipt_info", Required, TextLength<0, 2048>}, {"local_currency", OmitIfNull, TextLength<3>},
      {"local_price", OmitIfNull, NonNegativeNumber},  {"duplicate_receipt", OmitIfNull},
      {"screen_name", OmitIfNull, TextLength<0, 128>}};
  ANALYTICS_RECORD(IAPData, (EventRecord),
                   (product_name, product_id, product_type, price, receipt_info, local_currency, local_price,
                    duplicate_receipt, screen_name))
};

// One item of an offer bundle.
struct IAPItemData {
  std::int64_t item_amount = 0;
  // A number here, whereas the item_id of DiffData is a text.
  std::int64_t item_id = 0;
  // Starts empty, which is below the minimum length of 1, so it must be filled in before the
  // bundle is written.
  std::string item_type;

  static constexpr Note Notes[] = {{"item_type", Required, TextLength<1, 50>}};
  // Described without ANALYTICS_RECORD because an item is no event of its own: it has no virtual
  // Write and is written as a part of BundleJoinData.
  BOOST_DESCRIBE_CLASS(IAPItemData, (), (item_amount, item_id, item_type), (), ())
};

// The event for an offer bundle that was shown or joined.
struct BundleJoinData : EventRecord {
  BundleJoinData(std::string bundleId, std::string bundleType, std::string bundleName, std::string screenName,
                 std::optional<std::vector<IAPItemData>> items, OptionalText bundleBackendUuid)
      : EventRecord("bundle_join", Dependency::Full),
        bundle_id(std::move(bundleId)),
        bundle_type(std::move(bundleType)),
        bundle_name(std::move(bundleName)),
        screen_name(std::move(screenName)),
        items(std::move(items)),
        bundle_backend_uuid(std::move(bundleBackendUuid)) {}

  std::string bundle_id;
  std::string bundle_type;
  std::string bundle_name;
  // Has no Note, so it is always written and its length is not checked, unlike the screen_name of
  // IAPData.
  std::string screen_name;
  // Unset leaves the key out. An empty list is not null, so OmitIfNull does not apply to it.
  std::optional<std::vector<IAPItemData>> items;
  OptionalText bundle_backend_uuid;

  static constexpr Note Notes[] = {{"bundle_id", Required, TextLength<0, 128>},
                                   {"bundle_type", Required, TextLength<1, 50>},
                                   {"bundle_name", Required, TextLength<1, 200>},
                                   {"items", OmitIfNull},
                                   {"bundle_backend_uuid", OmitIfNull}};
  ANALYTICS_RECORD(BundleJoinData, (EventRecord),
                   (bundle_id, bundle_type, bundle_name, screen_name, items, bundle_backend_uuid))
};

// The event for one ad impression and its value.
struct AdImpressionData : EventRecord {
  // Depends on the Lite user data, so DependencyTypes names UserDataLite here, where the other
  // events in these records name UserData.
  AdImpressionData(std::string adName, AdType adType, double cpm, std::string cpmCurrency, std::string network,
                   OptionalText placementId, OptionalText screenName)
      : EventRecord("ad_impression", Dependency::Lite),
        ad_name(std::move(adName)),
        ad_type(adType),
        cpm(cpm),
        cpm_currency(std::move(cpmCurrency)),
        network(std::move(network)),
        placement_id(std::move(placementId)),
        screen_name(std::move(screenName)) {}

  std::string ad_name;
  Word<AdType> ad_type;
  double cpm;
  std::string cpm_currency;
  std::string network;
  // The type allows an unset value and the constructor accepts one, but the Note says Required, so
  // writing fails unless it is set. The same holds for screen_name, which is optional in IAPData.
  OptionalText placement_id;
  OptionalText screen_name;

  static constexpr Note Notes[] = {{"ad_name", Required, TextLength<1, 100>},
                                   {"cpm", Required, NonNegativeNumber},
                                   {"cpm_currency", Required, TextLength<3>},
                                   {"network", Required, TextLength<1, 256>},
                                   {"placement_id", Required},
                                   {"screen_name", Required}};
  ANALYTICS_RECORD(AdImpressionData, (EventRecord),
                   (ad_name, ad_type, cpm, cpm_currency, network, placement_id, screen_name))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
