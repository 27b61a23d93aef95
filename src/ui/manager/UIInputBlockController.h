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
  explicit InputBlock(std::string requester) : _requester(std::move(requester)) {}
  ~InputBlock() { Set(false); }
  InputBlock(const InputBlock&) = delete;
  InputBlock& operator=(const InputBlock&) = delete;

  void Set(bool blocks);

  // Blocks input until the last copy is gone. A delayed callback that owns one cannot leave input blocked when it is
  // dropped.
  static std::shared_ptr<InputBlock> Begin(std::string requester);

 private:
  std::string _requester;
  bool _blocks = false;
};
