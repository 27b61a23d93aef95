#pragma once
#include <memory>
#include <string>
#include <vector>

#include "foundation/Names.h"

// Blocks all screen input while at least one requester holds a reason.
class UIInputBlockController : public Component {
 public:
  static constexpr const char* RemoveAllReasons = "RemoveAllReasons";

  void ChangeUserInputBlockingState(const std::string& requester, bool request);

  void OnCreated() override;

 private:
  std::vector<std::string> _inputBlockers;
  BOOST_DESCRIBE_CLASS(UIInputBlockController, (Component), (), (), ())
};

// An input-block reason that is released with its owner, so that input cannot stay blocked.
class InputBlock {
 public:
  // `onChanged` hears of each change. It can block what has a canvas of its own.
  explicit InputBlock(std::string requester, Action<bool> onChanged = {})
      : _requester(std::move(requester)), _onChanged(std::move(onChanged)) {}
  ~InputBlock() { Set(false); }
  InputBlock(const InputBlock&) = delete;
  InputBlock& operator=(const InputBlock&) = delete;

  void Set(bool blocks);

  // Blocks input until Set(false), or until the last copy is gone. The callback that ends the block should own one:
  // then input does not stay blocked when the callback is dropped, or an exception comes before it.
  static std::shared_ptr<InputBlock> Begin(std::string requester, Action<bool> onChanged = {});

 private:
  std::string _requester;
  Action<bool> _onChanged;
  bool _blocks = false;
};
