#pragma once
#include <memory>
#include <string>

// Somebody with another game on the server of the running one. He joins the player's team and acts there.
class OtherPlayer {
 public:
  static constexpr int ActionCount = 8;
  void Act(int action);

 private:
  void Post(const std::string& path, const std::string& body, std::function<void(const std::string& answer)> done);

  const std::shared_ptr<std::string> _token = std::make_shared<std::string>();  // empty before the first answer
};
