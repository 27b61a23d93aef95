#pragma once
#include <memory>
#include <string>

#include "engine/base/Describe.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"
#include "foundation/records/SerializedDictionary.h"

// How the names of players with the premium pass are written.
struct JourneyPassEventMetaCosmeticInfo {
  Engine::Color premiumTextFirstColor, premiumTextSecondColor;  // above and below
  std::shared_ptr<Engine::Material> premiumTextFontMaterial;
  float characterSpacing = 0;

  BOOST_DESCRIBE_CLASS(JourneyPassEventMetaCosmeticInfo, (),
                       (premiumTextFirstColor, premiumTextSecondColor, premiumTextFontMaterial, characterSpacing), (),
                       ())
};

// The theme of a season.
struct JourneyPassEventMetaInformation {
  Engine::LocalisedText journeyPassEventName;
  Engine::Sprite eventIconSprite;  // the thing that won levels bring
  Engine::LocalisedText eventTutorialIconExplanation;
  Engine::LocalisedText eventItemName;
  // The popup's header picture and the colours of its two sides.
  Engine::Sprite headerSprite;
  Engine::Color backgroundColor, freeColor, premiumColor;

  BOOST_DESCRIBE_CLASS(JourneyPassEventMetaInformation, (),
                       (journeyPassEventName, eventIconSprite, eventTutorialIconExplanation, eventItemName,
                        headerSprite, backgroundColor, freeColor, premiumColor),
                       (), ())
};

// The looks of the season pass. The first entry of each dictionary stands in for keys that are not known.
struct JourneyPassEventMetaInformationContainer {
  SerializedDictionary<std::string, JourneyPassEventMetaInformation> JourneyPassEventMetaInformationDictionary;
  SerializedDictionary<std::string, JourneyPassEventMetaCosmeticInfo> journeyPassEventMetaCosmeticInfoDictionary;

  bool IsCosmeticIdExists(const std::string& key) const {
    return !key.empty() && journeyPassEventMetaCosmeticInfoDictionary.contains(key);
  }
  const JourneyPassEventMetaCosmeticInfo* GetCosmeticInfo(const std::string& key) const {
    return FindOrFirst(journeyPassEventMetaCosmeticInfoDictionary, key);
  }
  std::string GetDefaultCosmeticKey() const {
    const auto& looks = journeyPassEventMetaCosmeticInfoDictionary;
    return looks.empty() ? std::string() : looks.begin()->first;
  }
  const JourneyPassEventMetaInformation* GetTheme(const std::string& metaId) const {
    return FindOrFirst(JourneyPassEventMetaInformationDictionary, metaId);
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventMetaInformationContainer, (),
                       (JourneyPassEventMetaInformationDictionary, journeyPassEventMetaCosmeticInfoDictionary), (), ())

 private:
  template <class T>
  static const T* FindOrFirst(const SerializedDictionary<std::string, T>& entries, const std::string& key) {
    if (entries.empty()) return nullptr;
    const auto found = entries.find(key);
    return found != entries.end() ? &found->second : &entries.begin()->second;
  }
};
