#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "ui/framework/WindowProperties.h"

// Remote settings of the way to a newer version. RemoteConfigs::MinimumVersion forces it.
struct UpdateRemoteSettings {
  static inline std::string UpdateAddress;  // the web page that has the newest version
  BOOST_DESCRIBE_CLASS(UpdateRemoteSettings, (), (UpdateAddress), (), ())
};

enum class NoNewLevelMessageTypes {
  AllLevelsAreCompletedShouldUpdate,
  ConnectionCheck,
  CannotJoinDueToWaitingForResults,
  ForceUpdate,
  UnknownError
};

// The properties of the popup that explains why no level can be played.
class NoNewLevelsYetPopupProperties : public WindowProperties {
 public:
  explicit NoNewLevelsYetPopupProperties(NoNewLevelMessageTypes messageType = {}) : MessageType(messageType) {}

  NoNewLevelMessageTypes MessageType;
};
