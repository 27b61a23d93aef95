#pragma once
#include <stdexcept>
#include <string>
#include <string_view>

namespace Server {

// Thrown when a request is not answered. The client gets both texts; the type tells it the reason, such as "1061".
class Refusal : public std::runtime_error {
 public:
  explicit Refusal(const std::string& message, std::string type = "BadRequest")
      : std::runtime_error(message), Type(std::move(type)) {}
  std::string Type;
};

// Throws Refusal if a JSON text has more values than any of the game. Many small ones take much longer to read than a
// long text.
void CheckValueCount(std::string_view json);

}  // namespace Server
