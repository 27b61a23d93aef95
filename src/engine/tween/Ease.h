#pragma once
#include <cstdint>
#include <string_view>

#include "engine/base/Curve.h"

namespace Engine {

// An easing function, given by name or as a curve.
class Ease {
 public:
  // clang-format off
  enum Name : std::uint8_t {
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
    InBounce, OutBounce, InOutBounce,
    OutFlash,  // runs like OutQuad
    Curved
  };
  // clang-format on
  static constexpr Name Default = OutQuad;

  Ease(Name name = Default) : _name(name) {}
  Ease(Curve curve) : _name(Curved), _curve(std::move(curve)) {}

  float At(float part) const;
  Name GetName() const { return _name; }
  const Curve& GetCurve() const { return _curve; }
  bool operator==(const Ease&) const = default;

  // Reads "OutBack", "outBack" or "out-back"; false when there is no such ease.
  static bool Read(std::string_view text, Ease& ease);
  static std::string_view NameOf(Name name);

 private:
  Name _name;
  Curve _curve;
};

}  // namespace Engine
