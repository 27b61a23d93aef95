#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "engine/tween/TweenKind.h"

namespace Engine {

BOOST_DESCRIBE_ENUM(LoopType, Restart, Yoyo, Incremental)

// A tween that a template describes. It plays while the component is enabled; switched off it puts its target back to
// the start. If nothing else is said it pulses for ever.
//
//   {"type": "TweenPlayer", "on": false, "fields": {"kind": "Scale", "to": 1.12, "seconds": 0.44}}
class TweenPlayer : public Component {
 public:
  void OnEnabled() override;
  void OnDisabled() override;
  Tween GetTween() const { return _tween; }

  Ref<Object> target;  // none: its own object
  TweenKind kind = TweenKind::Find("Scale");
  TweenValue to = 1;
  std::optional<TweenValue> from;  // none: what it finds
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
