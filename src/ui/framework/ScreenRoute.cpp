#include "ui/framework/ScreenRoute.h"

#include <algorithm>

ScreenRoute::ScreenRoute(const char* screenId, bool isStandIn, Subscribe subscribe)
    : _screenId(screenId), _isStandIn(isStandIn), _subscribe(std::move(subscribe)) {
  Registered().push_back(this);
}

std::vector<const ScreenRoute*>& ScreenRoute::Registered() {
  static std::vector<const ScreenRoute*> routes;
  return routes;
}

bool ScreenRoute::HasStandIn(std::string_view screenId) {
  return std::any_of(All().begin(), All().end(),
                     [&](const ScreenRoute* route) { return route->_isStandIn && route->_screenId == screenId; });
}

void ScreenRoute::SubscribeAll(UIFrame& frame) {
  for (const ScreenRoute* route : All())
    if (route->_subscribe) route->_subscribe(frame);
}
