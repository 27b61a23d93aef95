#pragma once
#include <memory>
#include <string>

#include "engine/base/Describe.h"
#include "engine/draw/Material.h"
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

// The looks of the season pass.
// STAND-IN: holds only the name colours of the season pass.
struct JourneyPassEventMetaInformationContainer {
  SerializedDictionary<std::string, JourneyPassEventMetaCosmeticInfo> journeyPassEventMetaCosmeticInfoDictionary;

  // The first one for a key that is not known; none while there is no look at all.
  const JourneyPassEventMetaCosmeticInfo* GetCosmeticInfo(const std::string& key) const {
    const auto& infos = journeyPassEventMetaCosmeticInfoDictionary;
    if (infos.empty()) return nullptr;
    const auto found = infos.find(key);
    return found != infos.end() ? &found->second : &infos.begin()->second;
  }

  BOOST_DESCRIBE_CLASS(JourneyPassEventMetaInformationContainer, (), (journeyPassEventMetaCosmeticInfoDictionary), (),
                       ())
};
