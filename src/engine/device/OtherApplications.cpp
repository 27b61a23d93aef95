/*
 * Checks a web address, records the request and passes the address on unchanged through
 * AddressOpened.
 */
#include "engine/device/OtherApplications.h"

#include "engine/base/Log.h"
#include "engine/device/Calls.h"
#include "engine/text/Characters.h"

namespace Engine {

bool OtherApplications::OpenAddress(const std::string& address) {
  // Without a colon this is the whole address, and the "://" test fails. Capitals as in "HTTPS"
  // are accepted.
  const std::string start = ToLower(address.substr(0, address.find(':')));
  const bool isPlain = address.find_first_of(" \t\r\n") == address.npos;
  if ((start != "http" && start != "https") || address.substr(start.size(), 3) != "://" || !isPlain) {
    Log::Warning("Refusing to open an invalid web address: {}", address);
    return false;
  }
  Calls::Note("OpenAddress", address);
  AddressOpened.Raise(address);
  return true;
}

void OtherApplications::AskForReview() { Calls::Note("AskForReview"); }

}  // namespace Engine
