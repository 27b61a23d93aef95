#pragma once
#include <algorithm>
#include <string>
#include <vector>

#include "engine/base/Action.h"
#include "engine/frame/Loop.h"

namespace Engine {

// A message with buttons that DeviceOverlay shows above the whole game, for what cannot wait until there is a
// game to show it.
class Alert : public Service {
 public:
  struct Choice {
    std::string label;
    Action<> onChosen;
  };
  struct Content {
    std::string title, text;
    std::vector<Choice> choices;  // one to three
    int backKeyChoice = -1;       // the one that the back key takes, or none
  };

  using Service::Service;
  static Alert& Current() { return Loop::Of<Alert>(); }

  // Replaces a message with the same title. Otherwise the new one waits until the others have been answered.
  void Show(Content content) { Show(std::move(content), _contents.end()); }
  // The same, but the new one comes before the others: the player has just asked for it.
  void ShowFirst(Content content) { Show(std::move(content), _contents.begin()); }
  const Content* Shown() const { return _contents.empty() ? nullptr : &_contents.front(); }
  void Choose(std::size_t index) {
    if (_contents.empty() || index >= _contents.front().choices.size()) return;  // a second finger was faster
    const Content answered = std::move(_contents.front());
    _contents.erase(_contents.begin());
    answered.choices[index].onChosen();
  }

 private:
  void Show(Content content, std::vector<Content>::iterator place) {
    const auto same = std::find_if(_contents.begin(), _contents.end(),
                                   [&](const Content& each) { return each.title == content.title; });
    if (same == _contents.end())
      _contents.insert(place, std::move(content));
    else
      *same = std::move(content);
  }

  std::vector<Content> _contents;
};

}  // namespace Engine
