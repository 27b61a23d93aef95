#pragma once
#include <set>
#include <string>

#include "engine/base/Event.h"

class UIScreen;

// Inspects every screen that opens in a test, and fails the test for
//  - a reference that its template leaves unbound (unless the component notes it as Engine::MayBeUnbound),
//  - a term without a text, also on objects that are switched off,
//  - a text that overflows its box,
//  - a button that is smaller than 80 units or lies outside the screen.
namespace ScreenAudit {

void Install();
void BeginTest();

const std::set<std::string>& OpenedScreens();  // the ids of those that the running test has opened
inline Engine::Event<UIScreen&> ScreenOpened;

}  // namespace ScreenAudit
