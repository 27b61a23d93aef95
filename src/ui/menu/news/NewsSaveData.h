#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"

// The ids of the announcements that the player has opened.
struct NewsSaveData {
  static inline std::vector<std::string> _readMessageIds;

  static int ReadMessageCount() { return static_cast<int>(_readMessageIds.size()); }
  static bool IsMessageReadAlready(const std::string& messageId);
  static void AddToReadMessageIds(const std::string& messageId);

  BOOST_DESCRIBE_CLASS(NewsSaveData, (), (_readMessageIds), (), ())
};
