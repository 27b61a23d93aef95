/*
 * Reveals a text character by character: each visible one fades in while it grows, then shrinks to
 * normal size. Both AnimateText overloads place characters along the curves right away and collect
 * the pops in one sequence, which they return. The first bends each line by itself and has fixed
 * timings; the second treats the text as a single run and takes its timings from the caller. The
 * tweens write to the text's per-character looks, so the text must outlive them.
 */
#include "foundation/utils/TextReveal.h"

#include "engine/text/Characters.h"
#include "engine/text/TextBody.h"
#include "engine/tween/Tweens.h"
#include "foundation/Names.h"

namespace Game::Common::inline Extensions {

using Engine::Curve;
using Engine::Ease;
using Engine::Sequence;
using Engine::TextBody;

namespace {

constexpr float FadeDuration = 0.1f;

// One character's pop: it grows to EndScale, then shrinks to 1.
struct Pop {
  float EndScale, GrowDuration;
  Ease GrowEase;
  float ShrinkDuration;
  Ease ShrinkEase;
};

// Throws std::bad_cast if the text is not also a Tracked.
Tracked& OwnerOf(TextBody& text) { return dynamic_cast<Tracked&>(text); }

void SetPose(TextBody& text, int character, CharacterPose pose) {
  text.Look(character).offset = {0, pose.Offset};
  text.Look(character).angle = pose.Angle;
}

void AddPop(const Sequence& sequence, TextBody& text, int character, float start, const Pop& pop) {
  Tracked* owner = &OwnerOf(text);
  const auto scaleTo = [&](float end, float seconds) {
    // The inner functions copy the character index because they run after AddPop has returned.
    return Engine::Tweens::To(
        owner, [&text, character] { return text.Look(character).scale; },
        [&text, character](float scale) { text.Look(character).scale = scale; }, end, seconds);
  };
  sequence.Insert(start, scaleTo(pop.EndScale, pop.GrowDuration).SetEase(pop.GrowEase));
  // Starts together with the growth, not after it.
  sequence.Insert(start, Engine::Tweens::To(
                             owner, [&text, character] { return text.Look(character).alpha; },
                             [&text, character](float alpha) { text.Look(character).alpha = alpha; }, 1, FadeDuration)
                             .From(0));
  // Begins exactly when the growth ends, so the two scale tweens do not compete.
  sequence.Insert(start + pop.GrowDuration, scaleTo(1, pop.ShrinkDuration).SetEase(pop.ShrinkEase));
}

}  // namespace

CharacterPose PoseInLine(int character, int count, int mostInALine, const Curve& skew, const Curve& rotation) {
  // A single character has no place along the curve, and count - 1 would be a zero divisor.
  if (count <= 1) return {};
  const float part = static_cast<float>(character) / static_cast<float>(count - 1);
  // Shorter lines bend less: with 5 characters where the longest line has 10, offset and angle are
  // halved.
  const float bend = static_cast<float>(count) / static_cast<float>(mostInALine);
  return {bend * skew.At(part) * 20, bend * rotation.At(part)};
}

CharacterPose PoseInText(int character, int count, float skewOffset, const Curve& skew, const Curve& rotation) {
  const float part = count > 1 ? static_cast<float>(character) / static_cast<float>(count - 1) : 0;
  // The first and last characters stay on the baseline whatever the skew curve says, but they
  // still get their rotation.
  const bool isAtEnd = character == 0 || character == count - 1;
  return {isAtEnd ? 0 : skew.At(part) * skewOffset, rotation.At(part)};
}

Sequence AnimateText(TextBody& text, const Curve& skewCurve, const Curve& rotationCurve, bool withSkew,
                     bool forceToLower) {
  // Must come before the lines are read, since positions and visibility are taken from the final
  // text.
  if (forceToLower) text.text = Engine::ToLower(text.text);
  const Sequence sequence = Engine::Tweens::NewSequence();
  int most = 0;
  // The longest line sets the full bend for PoseInLine.
  for (const auto& line : text.Lines()) most = std::max(most, line.visibleCount);
  for (const auto& line : text.Lines()) {
    int visible = 0;
    for (int k = line.first; k < line.first + line.count; ++k) {
      if (!text.IsVisible(k)) continue;
      if (withSkew && line.visibleCount > 1)
        SetPose(text, k, PoseInLine(visible, line.visibleCount, most, skewCurve, rotationCurve));
      // Counts visible characters, so spaces do not take up room on the curve. The delay uses k
      // instead, so a space still leaves a pause.
      ++visible;
      // Character 10 starts at 0.5 seconds, reaches scale 2.2 at 0.7 and is back at 1 at 1.2.
      AddPop(sequence, text, k, static_cast<float>(k) * 0.05f, {2.2f, 0.2f, Ease::InSine, 0.5f, Ease::OutBack});
    }
  }
  return sequence;
}

Sequence AnimateText(TextBody& text, const Curve& skewCurve, const Curve& rotationCurve, float skewOffset,
                     float endScale, float charScaleDuration, Ease scaleEase, float descaleDuration, Ease descaleEase,
                     float joinDelay) {
  text.text = Engine::ToLower(text.text);
  const Sequence sequence = Engine::Tweens::NewSequence();
  const int count = text.CharacterCount();
  for (int k = 0; k < count; ++k) {
    // Here invisible characters count towards the position on the curve and get a pose too, but no
    // pop.
    SetPose(text, k, PoseInText(k, count, skewOffset, skewCurve, rotationCurve));
    if (text.IsVisible(k))
      AddPop(sequence, text, k, static_cast<float>(k) * joinDelay,
             {endScale, charScaleDuration, scaleEase, descaleDuration, descaleEase});
  }
  return sequence;
}

}  // namespace Game::Common::inline Extensions
