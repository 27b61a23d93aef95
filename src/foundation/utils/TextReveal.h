#pragma once
#include "engine/tween/Tween.h"

namespace Engine {
class TextBody;
}

namespace Game::Common {
inline namespace Extensions {

// A character's vertical offset from its line, and its rotation in degrees.
struct CharacterPose {
  float Offset = 0, Angle = 0;
  bool operator==(const CharacterPose&) const = default;
};

// The pose of a visible character in a line. Lines with fewer characters than the longest are bent less.
CharacterPose PoseInLine(int character, int count, int mostInALine, const Engine::Curve& skew,
                         const Engine::Curve& rotation);
// The pose of a character in the whole text. The first and the last one stay on the line.
CharacterPose PoseInText(int character, int count, float skewOffset, const Engine::Curve& skew,
                         const Engine::Curve& rotation);

// Makes the characters pop up one after another.
Engine::Sequence AnimateText(Engine::TextBody& text, const Engine::Curve& skewCurve, const Engine::Curve& rotationCurve,
                             bool withSkew = true, bool forceToLower = true);
// The same with custom timing, and with one curve across the whole text.
Engine::Sequence AnimateText(Engine::TextBody& text, const Engine::Curve& skewCurve, const Engine::Curve& rotationCurve,
                             float skewOffset, float endScale, float charScaleDuration, Engine::Ease scaleEase,
                             float descaleDuration, Engine::Ease descaleEase, float joinDelay);

}  // namespace Extensions
}  // namespace Game::Common
