#pragma once
#include <string_view>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

// The SDK's log. The tag defaults to the name of the calling function.
class SDKLog {
 public:
  enum class Level { None = 0, Error = 1, Warning = 2, Info = 4, Debug = 8 };
  BOOST_DESCRIBE_NESTED_ENUM(Level, None, Error, Warning, Info, Debug)

  static void Error(std::string_view message, const char* tag = __builtin_FUNCTION());
  static void Warning(std::string_view message, const char* tag = __builtin_FUNCTION());
  static void Info(std::string_view message, const char* tag = __builtin_FUNCTION());
  static void Debug(std::string_view message, const char* tag = __builtin_FUNCTION());

  static inline Level LogLevel = Level::Info;  // more verbose messages are dropped
};
