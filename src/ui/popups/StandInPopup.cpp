#include "engine/data/RegisterComponent.h"
#include "ui/popups/ANoticePopup.h"

namespace {

// The "coming soon" popup that opens in place of a screen declared with ScreenRoute::StandIn.
class StandInPopup : public ANoticePopup {
  BOOST_DESCRIBE_CLASS(StandInPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(StandInPopup);

}  // namespace
