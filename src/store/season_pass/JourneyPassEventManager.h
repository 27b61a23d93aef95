#pragma once
#include "foundation/managers/Singleton.h"
#include "store/season_pass/JourneyPassEventMetaInformationContainer.h"

// The season pass.
// STAND-IN: the season pass needs the backend; this manager is never created.
class JourneyPassEventManager : public Singleton<JourneyPassEventManager> {
 public:
  // STAND-IN: there is no season, so nothing is at stake.
  static bool CanInsistOnGameQuit() { return false; }
  static std::pair<int, int> GetCurrentProgressValueTuple() { return {9, 10}; }  // collected, target
  static std::string GetJourneyPassEventName(const std::string& /*metaId*/) { return "Journey Pass"; }
  static bool HasPremium() { return false; }  // STAND-IN: nobody can buy the premium pass.

  // Whether a profile frame or name effect is one of the premium looks.
  static bool IsFrameIdPremium(const std::string& logoFrameIdToCheck) {
    return Instance() &&
           Instance()->MetaInformation().journeyPassEventMetaCosmeticInfoDictionary.contains(logoFrameIdToCheck);
  }
  // The first premium look; empty when there is none.
  static std::string GetDefaultCosmeticKey() {
    if (!Instance()) return {};
    const auto& looks = Instance()->MetaInformation().journeyPassEventMetaCosmeticInfoDictionary;
    return looks.empty() ? std::string() : looks.begin()->first;
  }

  // Claims a gift to the player's team. The caller grants its gold.
  static void CollectTeamGift(const std::string& messageId, const Action<bool>& onComplete);

  const JourneyPassEventMetaInformationContainer& MetaInformation() const { return _metaInformation; }

 private:
  JourneyPassEventMetaInformationContainer _metaInformation;
};
