#pragma once
#include <string>

namespace Engine {

// Shows a notification through the desktop's notification service. Without one, nothing happens.
void ShowDesktopNotification(const std::string& title, const std::string& body);

}  // namespace Engine
