#pragma once
#include "ui/framework/WindowProperties.h"

enum class InternetNeededPopupButtonEnumType { Basic, EndlessLeagueInternetNeeded };

// The properties of the popup that asks for an internet connection.
class InternetNeededPopupProperties : public WindowProperties {
 public:
  explicit InternetNeededPopupProperties(InternetNeededPopupButtonEnumType type = {})
      : internetNeededPopupButtonEnumType(type) {}

  InternetNeededPopupButtonEnumType internetNeededPopupButtonEnumType;
};

void ShowInternetNeededPopup(InternetNeededPopupButtonEnumType type = {});
