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

  const JourneyPassEventMetaInformationContainer& MetaInformation() const { return _metaInformation; }

 private:
  JourneyPassEventMetaInformationContainer _metaInformation;
};
