#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "meta/rewards/MenuRewardsData.h"

// Base of the components that each animate one kind of reward record. Controllers never change the player's data.
class MenuRewardControllerBase : public Component {
 public:
  Event<MenuRewardControllerBase&, std::shared_ptr<MenuRewardsData>> OnCompleted;  // may be raised inside Show

  bool IsShown() const { return _isShown; }

  void Show(std::shared_ptr<MenuRewardsData> data);
  void Hide();
  // An interrupted controller completes its next Show at once.
  virtual void ToggleInterrupted(bool toggle) { _isInterrupted = toggle; }

  static int GroupIdOf(const Object& object);  // for the delayed calls and particles of that object

 protected:
  virtual void OnShow() = 0;
  // Stops every tween, delayed call, particle and item of this controller, and restores what the animation changed.
  virtual void OnHide() = 0;
  void FinishController();

  // Throws when the record is of another kind.
  template <class T>
  T& DataAs() const {
    return dynamic_cast<T&>(*cachedData);
  }
  int GroupId() const { return GroupIdOf(GetObject()); }
  // A callback that does nothing once the record that is shown now has completed.
  template <class F>
  Action<> WhileShown(F callback) {
    return {this, [this, callback, finishCount = _finishCount] {
              if (finishCount == _finishCount) callback();
            }};
  }

  std::shared_ptr<MenuRewardsData> cachedData;

 private:
  bool _isShown = false, _isInterrupted = false;
  int _finishCount = 0;

  BOOST_DESCRIBE_CLASS(MenuRewardControllerBase, (Component), (), (), ())
};
