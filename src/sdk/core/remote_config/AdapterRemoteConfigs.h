#pragma once
#include <string>

#include "engine/base/Describe.h"

// The A/B tests that this player is in, each as JSON or empty.
struct ABRemoteConfigs {
  static inline std::string ABTestConfig1, ABTestConfig2, ABTestConfig3, ABTestConfig4, ABTestConfig5, ABTestConfig6,
      ABTestConfig7, ABTestConfig8, ABTestConfig9, ABTestConfig10;
  BOOST_DESCRIBE_CLASS(ABRemoteConfigs, (),
                       (ABTestConfig1, ABTestConfig2, ABTestConfig3, ABTestConfig4, ABTestConfig5, ABTestConfig6,
                        ABTestConfig7, ABTestConfig8, ABTestConfig9, ABTestConfig10),
                       (), ())
};

// The catalogue of in-app purchases, as JSON or empty.
struct StoreRemoteConfigs {
  static inline std::string IAPInfoConfig;
  BOOST_DESCRIBE_CLASS(StoreRemoteConfigs, (), (IAPInfoConfig), (), ())
};
