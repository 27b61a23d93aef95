#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Action.h"
#include "engine/frame/Loop.h"

namespace Engine {

// A message with buttons that DeviceOverlay shows above the whole game, for problems that leave no game to show them.
class Alert : public Service {
 public:
  struct Choice {
    std::string label;
    Action<> onChosen;
  };
  struct Content {
    std::string title, text;
    std::vector<Choice> choices;  // one to three
  };

  using Service::Service;
  static Alert& Current() { return Loop::Of<Alert>(); }

  void Show(Content content) { _content = std::move(content); }  // replaces the last one
  const Content* Shown() const { return _content ? &*_content : nullptr; }
  void Choose(std::size_t index) {
    if (!_content || index >= _content->choices.size()) return;  // a second finger was faster
    const Content answered = *std::exchange(_content, std::nullopt);
    answered.choices[index].onChosen();
  }

 private:
  std::optional<Content> _content;
};

}  // namespace Engine
