/*
 * Maps the progress of a tween to eased progress, through a curve or through a formula picked by
 * name. Ease::At settles the special cases first, then reduces the remaining names to an In
 * formula by arithmetic on the enum. The order of Ease::Name is therefore part of the algorithm:
 * between Linear and OutFlash the names come in groups of In, Out and InOut. The name table keeps
 * the same order, because Read and NameOf use its index as the enum value.
 */
#include "engine/tween/Ease.h"

#include <cmath>
#include <iterator>

#include "engine/base/Math.h"

namespace Engine {

namespace {

constexpr float Overshoot = 1.70158f;
constexpr float Period = 0.3f;

constexpr std::string_view names[] = {
    "Linear",    "InSine",     "OutSine",    "InOutSine",    "InQuad",     "OutQuad",   "InOutQuad",   "InCubic",
    "OutCubic",  "InOutCubic", "InQuart",    "OutQuart",     "InOutQuart", "InQuint",   "OutQuint",    "InOutQuint",
    "InExpo",    "OutExpo",    "InOutExpo",  "InCirc",       "OutCirc",    "InOutCirc", "InBack",      "OutBack",
    "InOutBack", "InElastic",  "OutElastic", "InOutElastic", "InBounce",   "OutBounce", "InOutBounce", "OutFlash",
};
static_assert(std::size(names) == Ease::Curved);

// Only the In variant of each family is written out. Out mirrors it, and InOut is half of each.
float EaseIn(Ease::Name family, float t, float overshoot) {
  switch (family) {
    case Ease::InSine: return 1 - std::cos(t * Pi / 2);
    case Ease::InQuad: return t * t;
    case Ease::InCubic: return t * t * t;
    case Ease::InQuart: return t * t * t * t;
    case Ease::InQuint: return t * t * t * t * t;
    case Ease::InExpo: return t <= 0 ? 0 : std::exp2(10 * (t - 1));
    case Ease::InCirc: return 1 - std::sqrt(1 - t * t);
    case Ease::InBack: return t * t * ((overshoot + 1) * t - overshoot);
    case Ease::InElastic:
      if (t <= 0) return 0;
      // The shift by a quarter period makes the sine -1 at t = 1, so the growing wave arrives at
      // 1.
      return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - Period / 4) * 2 * Pi / Period);
    case Ease::InBounce: {
      // Four arcs, each half as long as the one before.
      float out = 1 - t, middle = 0, lift = 0;
      if (out >= 2.5f / 2.75f)
        middle = 2.625f / 2.75f, lift = 0.984375f;
      else if (out >= 2 / 2.75f)
        middle = 2.25f / 2.75f, lift = 0.9375f;
      else if (out >= 1 / 2.75f)
        middle = 1.5f / 2.75f, lift = 0.75f;
      out -= middle;
      return 1 - (7.5625f * out * out + lift);
    }
    default: return t;
  }
}

}  // namespace

float Ease::At(float t) const {
  if (_name == Curved) return _curve.At(t);
  // Pins both ends to exact values, whatever the rounding in the formulas; ValueMotion::Apply
  // tests for exactly 1. A curve is asked before this and gets t unclamped.
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  if (_name == OutQuad || _name == OutFlash) return t * (2 - t);
  if (_name == Linear) return t;
  // OutBack has the value 23, so way is 22 % 3 = 1 and family is 22, which is InBack.
  const int way = (_name - InSine) % 3;
  const auto family = static_cast<Name>(_name - way);
  if (way == 0) return EaseIn(family, t, Overshoot);
  if (way == 1) return 1 - EaseIn(family, 1 - t, Overshoot);
  constexpr float wider = Overshoot * 1.525f;  // half the time needs more overshoot to look the same
  return t < 0.5f ? EaseIn(family, 2 * t, wider) / 2 : 1 - EaseIn(family, 2 - 2 * t, wider) / 2;
}

bool Ease::Read(std::string_view text, Ease& ease) {
  const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
  for (std::size_t i = 0; i < std::size(names); ++i) {
    std::size_t at = 0;
    for (const char c : text) {
      if (c == '-') continue;
      if (at >= names[i].size() || lower(names[i][at]) != lower(c)) {
        at = std::string_view::npos;
        break;
      }
      ++at;
    }
    // A mismatch has left npos here, and a mere prefix such as "Out" has stopped at 3, short of
    // any full name.
    if (at != names[i].size()) continue;
    ease = static_cast<Name>(i);
    return true;
  }
  return false;
}

std::string_view Ease::NameOf(Name name) { return name < std::size(names) ? names[name] : "Curved"; }

}  // namespace Engine
