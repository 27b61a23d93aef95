#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "engine/tween/TweenKind.h"

namespace Engine {

BOOST_DESCRIBE_ENUM(LoopType, Restart, Yoyo, Incremental)

// Plays a tween that a template describes, while the component is enabled. Disabling it resets the target to the start
// value. By default it loops back and forth for ever.
//
//   {"type": "TweenPlayer", "on": false, "fields": {"kind": "Scale", "to": 1.12, "seconds": 0.44}}
class TweenPlayer : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;

  Ref<Object> target;  // null: its own object
  TweenKind kind = TweenKind::Find("Scale");
  TweenValue to = 1;
  std::optional<TweenValue> from;  // unset: the current value
  float seconds = 1;
  float delay = 0;
  Ease ease;
  int loops = -1;
  LoopType loopType = LoopType::Yoyo;
  bool isRelative = false;
  bool isUnscaled = false;

 private:
  Tween _tween;

  BOOST_DESCRIBE_CLASS(TweenPlayer, (Component),
                       (target, kind, to, from, seconds, delay, ease, loops, loopType, isRelative, isUnscaled), (), ())
};

}  // namespace Engine
