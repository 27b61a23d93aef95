#pragma once
#include <memory>
#include <string>

#include "engine/text/TextBody.h"
#include "engine/text/Typing.h"
#include "engine/tween/Tweens.h"

namespace Engine::Tweens {

// Types a text letter by letter, keeping markup tags whole. With `isScrambled` the text has its full length from the
// start, and the letters not yet reached are random capitals.
template <class Body>
requires std::is_base_of_v<TextBody, Body> Tween Type(Body& body, std::string text, float seconds,
                                                      bool isScrambled = false) {
  const auto whole = std::make_shared<const std::string>(std::move(text));
  const auto write = [&body, whole, isScrambled](float part) {
    body.text =
        isScrambled && part < 1 ? ScrambledText(*whole, part, body.hasMarkup) : TypedText(*whole, part, body.hasMarkup);
  };
  return To(
             &body, [] { return 0.0f; }, write, 1, seconds)
      .SetEase(Ease::Linear);
}

}  // namespace Engine::Tweens
