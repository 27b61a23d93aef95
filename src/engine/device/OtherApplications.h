#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/frame/Loop.h"

namespace Engine {

// Opens web pages and asks for reviews. With a desktop window web pages really open; otherwise calls are only recorded.
class OtherApplications : public Service {
 public:
  using Service::Service;
  static OtherApplications& Current() { return Loop::Of<OtherApplications>(); }

  // Returns false for anything but an http or https URL.
  bool OpenAddress(const std::string& address);
  void AskForReview();  // the result is not reported

  Event<std::string> AddressOpened;
};

}  // namespace Engine
