#pragma once
#include <string_view>
#include <vector>

#include "events/framework/EventTypes.h"

// The places of the home page that features fill, with the size that each has room for.
enum class HomeSlot {
  LeftColumn,   // an AEventButton, 170 x 190
  RightColumn,  // the same
  TopBar,       // under the currency bar, 1000 x 170
};

// Adds a feature's template to the home page, where its AEventButton says when it is shown. The feature's .cpp says
// once:
//
//   const HomePageElement RushButton({HomeSlot::LeftColumn, "events/rush/Button", KnotwellEventType::RushEvent});
class HomePageElement {
 public:
  struct Description {
    HomeSlot slot;
    std::string_view templatePath;
    // GetEventButton gives the template's AEventButton for this type.
    KnotwellEventType eventType = KnotwellEventType::None;
  };

  explicit HomePageElement(const Description& description);
  static const std::vector<Description>& All();  // by template path, so that link order does not matter
};
