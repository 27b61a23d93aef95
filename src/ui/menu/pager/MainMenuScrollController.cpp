/*
 * Turns named requests to block or free the main menu into one answer for the pager. Requests
 * reach the controller by signal, and a ScrollBlock sends that signal when its own state changes.
 */
#include "ui/menu/pager/MainMenuScrollController.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/utils/Lists.h"
#include "ui/menu/pager/MainMenuScrollLayer.h"

ENGINE_COMPONENT(MainMenuScrollController);

void MainMenuScrollController::OnCreated() {
  Signals::Get<MainMenuChangeScrollableStateRequest>().AddListener(this,
                                                                   &MainMenuScrollController::OnChangeScrollableState);
}

// Names are listed, not counted: after two blocks under one name, a single release frees it.
void MainMenuScrollController::OnChangeScrollableState(const std::string& requester, bool scrollable) {
  const bool isListed = Game::Common::Contains(_scrollBlockers, requester);
  const bool isAll = requester == MainMenuScrollBlockReasons::RemoveAllReasons;
  if (scrollable && isAll)
    _scrollBlockers.clear();
  else if (scrollable && isListed)
    std::erase(_scrollBlockers, requester);
  else if (scrollable)
    Log::Warning("Scroll blocker does not exist: {}", requester);
  else if (!isListed)
    _scrollBlockers.push_back(requester);
  else if (!isAll)
    Log::Warning("Scroll blocker already exists: {}", requester);
  // The pager layer must be on the same object. It gets the result even after a request that
  // changed nothing.
  GetObject().Get<MainMenuScrollLayer>()->ChangeScrollable(_scrollBlockers.empty());
}

void ScrollBlock::Set(bool blocks) {
  // Without this test, destroying a block that was never set would release the same name held by
  // another one.
  if (std::exchange(_blocks, blocks) == blocks) return;
  Engine::Guarded([&] { Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(_requester, !blocks); });
}
