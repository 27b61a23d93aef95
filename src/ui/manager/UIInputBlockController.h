#pragma once
#include <string>
#include <vector>

#include "foundation/Names.h"

// Keeps the player from touching anything while somebody holds a reason.
class UIInputBlockController : public Component {
 public:
  static constexpr const char* RemoveAllReasons = "RemoveAllReasons";

  void ChangeUserInputBlockingState(const std::string& requester, bool request);

  void OnCreated() override;

 private:
  std::vector<std::string> _inputBlockers;
  BOOST_DESCRIBE_CLASS(UIInputBlockController, (Component), (), (), ())
};

// A reason of a component. It ends with the component, so that nobody stays locked in.
class InputBlock {
 public:
  explicit InputBlock(std::string requester) : _requester(std::move(requester)) {}
  ~InputBlock() { Set(false); }
  InputBlock(const InputBlock&) = delete;
  InputBlock& operator=(const InputBlock&) = delete;

  void Set(bool blocks);

 private:
  std::string _requester;
  bool _blocks = false;
};
