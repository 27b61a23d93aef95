#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// Leads the player out of the game. The window of a desktop opens what is asked for; in a script it is only noted.
class OtherApplications : public Service {
 public:
  using Service::Service;
  static OtherApplications& Current() { return Loop::Of<OtherApplications>(); }

  // False for anything but http and https.
  bool OpenAddress(const std::string& address);
  void OpenStorePage();  // where this game can be got anew
  void AskForReview();   // nobody learns what came of it

  Event<std::string> AddressOpened;
};

}  // namespace Engine
