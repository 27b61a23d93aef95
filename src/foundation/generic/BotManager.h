#pragma once
#include <string>
#include <vector>

namespace Brivanta::Utility::GenericUtilities {

// Names for opponents that are played by the game, made of a list of short ones. They have at most ten characters.
class BotManager {
 public:
  static constexpr const char* BotNameDatabaseFileName = "BotNameDatabase";

  static std::string GetRandomBotName();
  static void ReadBotNames();                        // the first name that is asked for does it too
  static std::string Reverse(const std::string& s);  // by whole characters

 private:
  static inline std::vector<std::string> _botNames;
  static inline bool _isRead = false;
};

}  // namespace Brivanta::Utility::GenericUtilities
