#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

// How large a pool is.
struct PoolInformation {
  int initialGenerationCount = 0;  // lie ready
  int defaultCapacity = 5;
  int maxCapacity = 100;  // more are not kept

  std::string ToString() const {
    return Engine::Format("{}-{}-{}", initialGenerationCount, defaultCapacity, maxCapacity);
  }

  BOOST_DESCRIBE_CLASS(PoolInformation, (), (initialGenerationCount, defaultCapacity, maxCapacity), (), ())
};
