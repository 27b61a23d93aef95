/*
 * Gives enumerations a written form for analytics records. A record holds a Word, which converts
 * to and from its enumeration without a cast. When the record is written, JsonOf looks up the
 * WordList of that enumeration through WordsOf and passes it the value as a number, so the
 * position of a word in its list is what ties it to an enumerator.
 */
#pragma once
#include <array>

#include "engine/device/DeviceState.h"
#include "sdk/core/MarketingSettings.h"
#include "sdk/core/analytics/AdRecords.h"
#include "sdk/core/analytics/records/AnalyticData.h"
#include "sdk/core/consent/UnifiedConsentStatus.h"
#include "sdk/core/util/DeviceUtils.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

using GameType = MarketingSettings::GameKind;

// An enumeration member of a record, written as its word. Saves and assets keep their own form of the same enumeration.
template <class E>
struct Word {
  // Left implicit so that a plain enumeration value can be given where a Word is expected. Without
  // an argument the value is the one numbered 0.
  Word(E value = {}) : Value(value) {}
  operator E() const { return Value; }

  E Value;
};

// The words of an enumeration by number, from 0.
struct WordList {
  const char* Error;  // for a value without a word; the member's path is appended when it ends in ": "
  // Shorter lists leave the remaining slots null, and Write refuses those. DiffType has two words,
  // so number 1 gives "source" and number 2 is an error. A list of more than 8 words needs a
  // larger array.
  std::array<const char*, 8> Words;

  Engine::JsonValue Write(int number, Engine::JsonWriter& writer) const;
};

// Only declared here: an enumeration used in a Word without its own specialization fails to link.
template <class E>
extern const WordList WordsOf;

// The order of the words must follow the numbers of the enumerators. A new enumerator in the
// middle shifts the later ones, and the list has to shift with it.
template <>
inline constexpr WordList WordsOf<AdType>{"Cannot marshal type AdType - path: ",
                                          {"banner", "interstitial", "offerwall", "rewarded", "appopen"}};
template <>
inline constexpr WordList WordsOf<ATTStatus>{"Cannot marshal type AttStatus - path: ",
                                             {"not_determined", "restricted", "denied", "authorized"}};
template <>
inline constexpr WordList WordsOf<DiffType>{"Cannot marshal type DiffType - path: ", {"sink", "source"}};
template <>
inline constexpr WordList WordsOf<GameType>{"Cannot marshal type GameType - path: ", {"hyper_casual", "casual"}};
template <>
inline constexpr WordList WordsOf<MarketName>{"Cannot marshal type MarketName - path: ",
                                              {"app_store", "test_flight", "google_play", "huawei_app_gallery",
                                               "amazon_app_store", "samsung_galaxy_app_store", "unknown"}};
template <>
inline constexpr WordList WordsOf<ProgressType>{"Cannot marshal type ProgressType - path: ",
                                                {"start", "finish", "fail", "skip", "retry", "halt"}};
template <>
inline constexpr WordList WordsOf<UpgradeType>{
    "Cannot marshal type UpgradeType - path: ",
    {"bundle", "career", "collection", "currency", "detected_from_data", "iap"}};
// This text does not end in ": ", so Write throws it as it stands, without a path.
template <>
inline constexpr WordList WordsOf<Engine::Reachability>{"Cannot marshal type NetworkReachability",
                                                        {"not_reachable", "carrier", "wifi"}};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data

template <class E>
struct Engine::JsonOf<TallymetricData::Word<E>> : TallymetricData::WriteOnlyJson<TallymetricData::Word<E>> {
  static JsonValue Write(TallymetricData::Word<E> word, JsonWriter& writer) {
    return TallymetricData::WordsOf<E>.Write(static_cast<int>(word.Value), writer);
  }
};
