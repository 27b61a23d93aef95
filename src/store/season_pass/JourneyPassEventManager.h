#pragma once
#include "foundation/managers/Singleton.h"
#include "store/season_pass/JourneyPassEventMetaInformationContainer.h"

// The season pass.
// STAND-IN: the season pass needs the backend; this manager is never created.
class JourneyPassEventManager : public Singleton<JourneyPassEventManager> {
 public:
  const JourneyPassEventMetaInformationContainer& MetaInformation() const { return _metaInformation; }

 private:
  JourneyPassEventMetaInformationContainer _metaInformation;
};
