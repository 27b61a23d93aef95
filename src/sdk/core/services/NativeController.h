#pragma once
#include "engine/device/OtherApplications.h"

// What only the platform can show.
class NativeController {
 public:
  static void ShowRateUsPopup() { Engine::OtherApplications::Current().AskForReview(); }
};
