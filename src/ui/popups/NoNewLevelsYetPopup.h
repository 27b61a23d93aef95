#pragma once
#include "ui/framework/WindowProperties.h"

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
