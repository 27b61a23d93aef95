#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

// Provides the suffixes of time units in the current language. They are empty until the component is enabled.
class LocalizationUtils : public Engine::Component {
 public:
  static inline std::string DaySuffix, HourSuffix, MinuteSuffix, SecondSuffix;

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnLanguageChanged();
  void Translate();

  BOOST_DESCRIBE_CLASS(LocalizationUtils, (Engine::Component), (), (), ())
};
