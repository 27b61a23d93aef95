#pragma once
#include <memory>
#include <string>
#include <utility>
#include <vector>

class WindowProperties;

// Knows every live event. There are none yet.
class EventSystemController {
 public:
  using Popup = std::pair<std::string, std::shared_ptr<WindowProperties>>;  // its screen, and what it is shown with

  static void Initialize() {}
  // What the events want to say between a lost level and the menu.
  static std::vector<Popup> IsAnyEventWillShowUIAfterGameFailPanelAndBeforeMenuShown() { return {}; }
};
