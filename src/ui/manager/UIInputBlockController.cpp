/*
 * Keeps a list of reasons to block input, and asks the UI frame to block while it has entries and
 * to unblock once it is empty. An InputBlock is the sending side: it dispatches its requester name
 * in a signal, and the controller's listener edits the list. Two blocks with the same name share
 * one entry, so the first release ends both.
 */
#include "ui/manager/UIInputBlockController.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/Lists.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(UIInputBlockController);

void UIInputBlockController::OnCreated() {
  Signals::Get<UIManagerChangeUserInputBlocking>().AddListener(this,
                                                               &UIInputBlockController::ChangeUserInputBlockingState);
}

void UIInputBlockController::ChangeUserInputBlockingState(const std::string& requester, bool request) {
  const bool isKnown = Game::Common::Contains(_inputBlockers, requester);
  if (requester == RemoveAllReasons)
    _inputBlockers.clear();
  else if (request && isKnown)
    Log::Warning("Input blocker already exists: {}", requester);
  else if (request)
    _inputBlockers.push_back(requester);
  else if (isKnown)
    _inputBlockers.erase(std::find(_inputBlockers.begin(), _inputBlockers.end(), requester));
  else
    Log::Warning("Input blocker does not exist: {}", requester);

  // Without a frame the list is still kept, and the next change sends the state that results from
  // all of it.
  if (!UIFrameHelper::UIFrame) return;
  if (_inputBlockers.empty())
    UIFrameHelper::UIFrame->OnRequestScreenUnblock();
  else
    UIFrameHelper::UIFrame->OnRequestScreenBlock();
}

std::shared_ptr<InputBlock> InputBlock::Begin(std::string requester, Action<bool> onChanged) {
  auto block = std::make_shared<InputBlock>(std::move(requester), std::move(onChanged));
  block->Set(true);
  return block;
}

void InputBlock::Set(bool blocks) {
  // A repeated value stops here, so the destructor sends nothing more after an explicit
  // Set(false).
  if (std::exchange(_blocks, blocks) == blocks) return;
  Engine::Guarded([&] { Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(_requester, blocks); });
  Engine::Guarded([&] { _onChanged(blocks); });
}
