// Checks that the server reads any text that a client sends as a query, or refuses it.
#include "server/core/QueryField.h"
#include "server/core/Refusal.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  const Engine::JsonValue result = Engine::JsonValue::Members{{"a", Engine::JsonValue::List{1, "b"}}};
  try {
    Server::ReadQuery(text, result).Select(result);
  } catch (const Server::Refusal&) {
    return -1;
  }
  return 0;
}
