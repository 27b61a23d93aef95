#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"

// Short words for units of time in the current language; empty until the component is enabled.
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
