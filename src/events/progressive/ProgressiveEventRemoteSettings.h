#pragma once
#include <string>

#include "engine/base/Describe.h"

// Remote settings of the progressive event.
struct ProgressiveEventRemoteSettings {
  static std::string ProgressiveEventConfig;  // an EventHolder as JSON
  static inline int ProgressiveEventStartLevel = 28;
  static inline std::string ProgressiveEventOrder = R"({"idOrder":[201,203,202,203]})";
  static inline std::string ProgressiveEventsStartDate = "11/09/2023";  // day/month/year of the first cycle

  BOOST_DESCRIBE_CLASS(ProgressiveEventRemoteSettings, (),
                       (ProgressiveEventConfig, ProgressiveEventStartLevel, ProgressiveEventOrder,
                        ProgressiveEventsStartDate),
                       (), ())
};
