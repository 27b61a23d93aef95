#pragma once
#include <stdexcept>
#include <string>

namespace Server {

// Thrown when a request is not answered. The client gets both texts; the type tells it the reason, such as "1061".
class Refusal : public std::runtime_error {
 public:
  explicit Refusal(const std::string& message, std::string type = "BadRequest")
      : std::runtime_error(message), Type(std::move(type)) {}
  std::string Type;
};

}  // namespace Server
