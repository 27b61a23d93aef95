#pragma once
#include <string>
#include <string_view>

namespace Engine {

// A persistent key-value store of integers and strings on this device. Each change is on disk when the call returns.
class Preferences {
 public:
  static int GetInt(std::string_view key, int otherwise = 0);
  static std::string GetText(std::string_view key, std::string_view otherwise = "");
  static void SetInt(std::string_view key, int value);
  static void SetText(std::string_view key, std::string_view value);
  static bool Has(std::string_view key);
  static void Delete(std::string_view key);
};

}  // namespace Engine
