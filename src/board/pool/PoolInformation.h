#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/base/Format.h"

// The size limits of a pool.
struct PoolInformation {
  int initialGenerationCount = 0;  // created in advance
  int defaultCapacity = 5;
  int maxCapacity = 100;  // the most that are kept

  std::string ToString() const {
    return Engine::Format("{}-{}-{}", initialGenerationCount, defaultCapacity, maxCapacity);
  }

  BOOST_DESCRIBE_CLASS(PoolInformation, (), (initialGenerationCount, defaultCapacity, maxCapacity), (), ())
};
