#pragma once
#include <string>
#include <vector>

namespace Brivanta::Utility::GenericUtilities {

// Generates bot names of at most ten characters from a list of short names.
class BotManager {
 public:
  static constexpr const char* BotNameDatabaseFileName = "BotNameDatabase";

  static std::string GetRandomBotName();
  static void ReadBotNames();                        // GetRandomBotName calls it on first use
  static std::string Reverse(const std::string& s);  // by whole characters

 private:
  static inline std::vector<std::string> _botNames;
  static inline bool _isRead = false;
};

}  // namespace Brivanta::Utility::GenericUtilities
