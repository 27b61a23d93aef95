#pragma once
#include "events/framework/EventTypes.h"

// What the main menu and the event registry know of an event or offer.
// STAND-IN: only what the floating buttons use; the automatic popup sequence is missing.
class IBaseEventManager {
 public:
  virtual ~IBaseEventManager() = default;
  virtual bool CanShowInMainMenu(EventButtonShowType eventButtonShowType) = 0;
  virtual ManagerIdentifierName GetManagerIdentifierName() const = 0;

  Event<> OnDataUpdated;
};
