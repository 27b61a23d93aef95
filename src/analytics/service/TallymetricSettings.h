#pragma once
#include <string>

#include "engine/base/Describe.h"

// The settings of the analytics service, read from the asset "TallymetricSettings". An empty address means the game's
// own server, which answers in place of the service.
struct TallymetricSettings {
  // Of the event cache. Events that wait on a device cannot be read under another one, so it never changes.
  std::string cachePassPhrase;
  // Where the analytics configuration is fetched from, in production and in development.
  std::string configAddress, developmentConfigAddress;
  // The identity pools and the event stream of a region, whose name takes the place of {0}.
  std::string identityAddress, streamAddress;

  static const TallymetricSettings& Current();

  BOOST_DESCRIBE_CLASS(TallymetricSettings, (),
                       (cachePassPhrase, configAddress, developmentConfigAddress, identityAddress, streamAddress), (),
                       ())
};
