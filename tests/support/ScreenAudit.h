#pragma once

// Inspects every screen that opens in a test, and fails the test for
//  - a reference that its template leaves unbound (unless the component notes it as Engine::MayBeUnbound),
//  - a term without a text, also on objects that are switched off,
//  - a text that overflows its box,
//  - a button that is smaller than 80 units or lies outside the screen.
// With KNOTWELL_SCREEN_PICTURES=FOLDER and KNOTWELL_SCREEN_WINDOW=WIDTHxHEIGHT it also writes a picture of each screen;
// tools/screens makes contact sheets of them.
namespace ScreenAudit {

void Install();
void BeginTest();  // once the test's loop exists

}  // namespace ScreenAudit
