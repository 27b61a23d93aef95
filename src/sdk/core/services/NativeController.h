#pragma once
#include "engine/device/OtherApplications.h"

// Shows the platform's native dialogs.
class NativeController {
 public:
  static void ShowRateUsPopup() { Engine::OtherApplications::Current().AskForReview(); }
};
