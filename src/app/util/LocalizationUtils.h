#pragma once
#include <string>

// Short words for units of time in the current language.
struct LocalizationUtils {
  static inline std::string DaySuffix, HourSuffix, MinuteSuffix, SecondSuffix;
};
