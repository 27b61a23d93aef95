/*
 * Holds the backend's answer as nested records: a status message around at most one offer, which
 * lists its bundles and their rewards. Each record describes its fields by name, so a field left
 * out of that list is invisible to code that uses the description.
 */
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "foundation/records/BackendRecords.h"

// The backend's answer about the running offer of bundles.

// A text in one language.
struct LangTitleContainer {
  std::string lang, title;

  BOOST_DESCRIBE_CLASS(LangTitleContainer, (), (lang, title), (), ())
};

struct MultiBundleOffer {
  std::vector<Game::Common::BackendRewardData> rewards;
  std::string iapKey;
  // The manager tells bundles apart by the android_key in here; without it a bundle cannot be
  // bought.
  std::optional<Game::Common::IapKey> iapKeyData;

  BOOST_DESCRIBE_CLASS(MultiBundleOffer, (), (rewards, iapKey, iapKeyData), (), ())
};

struct MultiBundleOfferContainer {
  std::string id;
  std::string eventType;  // "type1": one purchase ends the offer
  std::vector<LangTitleContainer> name;
  std::vector<MultiBundleOffer> offerList;
  // Needs both its android_key and its ios_key, or the offer has no bundle of everything.
  std::optional<Game::Common::IapKey> buyAllIAPKey;
  std::vector<LangTitleContainer> buyAllContent;  // the badge
  std::string start_time, end_time;               // "yyyy-MM-dd HH:mm:ss +0000 UTC"

  BOOST_DESCRIBE_CLASS(MultiBundleOfferContainer, (),
                       (id, eventType, name, offerList, buyAllIAPKey, buyAllContent, start_time, end_time), (), ())
};

struct MultiBundleOfferEventBackendData : Game::Common::BackendStatusMessage {
  // Null means that no offer runs, and the saved one is then set aside.
  std::optional<MultiBundleOfferContainer> multiBundleOffer;
  int remainingTime = 0;

  BOOST_DESCRIBE_CLASS(MultiBundleOfferEventBackendData, (Game::Common::BackendStatusMessage),
                       (multiBundleOffer, remainingTime), (), ())
};
