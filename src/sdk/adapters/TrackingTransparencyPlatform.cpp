#include "engine/data/Record.h"
#include "sdk/core/consent/ConsentPlatforms.h"

namespace {

// This operating system has no dialog about tracking, so the player's answer is not available.
class TrackingTransparencyPlatform : public ATTPlatformBase {
 public:
  ATTStatus GetATTStatus() const override { return ATTStatus::NotAvailable; }
  void ShowATTDialogOrGetStatus(const Engine::Action<ATTStatus>& onComplete) override { onComplete(GetATTStatus()); }
};

const Engine::RegisterKind<ATTPlatformBase, TrackingTransparencyPlatform> trackingTransparency("TrackingTransparency");

}  // namespace
