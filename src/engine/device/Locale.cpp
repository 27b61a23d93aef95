#include "engine/device/Locale.h"

#include <cstdlib>
#include <string_view>

#include "engine/text/Characters.h"

namespace Engine {

namespace {
// Returns the locale name, such as "en_GB.UTF-8" or "de", or "C" if none is set.
std::string_view Locale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && *value) return value;
  return "C";
}
}  // namespace

std::string DeviceLanguage() {
  const std::string_view locale = Locale(), code = locale.substr(0, locale.find_first_of("_.@-"));
  return code == "C" || code == "POSIX" ? "en" : ToLower(code);
}

std::string DeviceCountry() {
  const std::string_view locale = Locale();
  const std::size_t place = locale.find('_');
  if (place == std::string_view::npos) return {};
  return std::string(locale.substr(place + 1, locale.find_first_of(".@", place) - place - 1));
}

}  // namespace Engine
