/*
 * Collects each route as it is constructed and later runs their subscriptions on a frame.
 */
#include "ui/framework/ScreenRoute.h"

ScreenRoute::ScreenRoute(const char* screenId, Subscribe subscribe)
    : _screenId(screenId), _subscribe(std::move(subscribe)) {
  Registered().push_back(this);
}

std::vector<const ScreenRoute*>& ScreenRoute::Registered() {
  // Created on first call, so routes that are constants in other .cpp files can register in
  // whatever order those are initialized.
  static std::vector<const ScreenRoute*> routes;
  return routes;
}

void ScreenRoute::SubscribeAll(UIFrame& frame) {
  for (const ScreenRoute* route : All()) route->_subscribe(frame);
}
