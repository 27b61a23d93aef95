// What a client may ask before it signs in: whether the server can be reached, and whose privacy law holds.
#include <algorithm>

#include "engine/device/Locale.h"
#include "server/core/Operation.h"

namespace Server {

namespace {

// The European Economic Area and the United Kingdom.
constexpr std::string_view GdprCountries[] = {"AT", "BE", "BG", "CY", "CZ", "DE", "DK", "EE", "ES", "FI", "FR",
                                              "GB", "GR", "HR", "HU", "IE", "IS", "IT", "LI", "LT", "LU", "LV",
                                              "MT", "NL", "NO", "PL", "PT", "RO", "SE", "SI", "SK"};

const Endpoint Ping("GET", "/ping",
                    [](Call&, const Engine::HttpRequest&) { return Engine::HttpAnswer{.Status = 204}; });

// The players are taken to be where the server is.
const Endpoint Gdpr("GET", "/gdpr", [](Call&, const Engine::HttpRequest&) {
  const std::string country = Engine::DeviceCountry();
  const bool applies =
      std::find(std::begin(GdprCountries), std::end(GdprCountries), country) != std::end(GdprCountries);
  return JsonAnswer(200, Engine::JsonValue::Members{{"countryCode", country}, {"gdprApplies", applies}});
});

}  // namespace

}  // namespace Server
