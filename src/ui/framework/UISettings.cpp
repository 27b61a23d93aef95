/*
 * Copies the frame from its template, registers the Immediate screens before it returns, and
 * leaves the Queued ones to a routine that runs on the frame.
 */
#include "ui/framework/UISettings.h"

#include "engine/assets/Templates.h"
#include "ui/framework/UIFrame.h"

namespace {

// The list and the callback are taken by value, since the coroutine outlives the call that starts
// it.
Engine::Task<> RegisterQueued(UIFrame& frame, std::vector<std::string> screens, Action<> onComplete) {
  co_await Engine::NextFrame();
  for (const std::string& screenId : screens) {
    frame.RegisterScreen(screenId);
    co_await Engine::NextFrame();
  }
  onComplete();
}

}  // namespace

Ref<UIFrame> UISettings::CreateUIInstance(bool instanceAndRegisterScreens, const Action<>& onComplete) const {
  const Ref<Object> made = Engine::Templates::Find(frame);
  if (!made) return nullptr;
  UIFrame& created = *made->Copy().Get<UIFrame>();
  std::vector<std::string> queued;
  if (instanceAndRegisterScreens) {
    for (const std::string& screenId : created.Catalog().Ids(ScreenCreation::Immediate))
      created.RegisterScreen(screenId);
    queued = created.Catalog().Ids(ScreenCreation::Queued);
  }
  // Started with an empty list too, so `onComplete` still runs, one frame later.
  created.StartRoutine(RegisterQueued(created, std::move(queued), onComplete));
  return created;
}
