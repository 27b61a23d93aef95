#pragma once
#include "engine/tween/Tween.h"

namespace Engine {
class TextBody;
}

namespace Game::Common {
inline namespace Extensions {

// How far a character stands above its line, and by how many degrees it is turned.
struct CharacterPose {
  float Offset = 0, Angle = 0;
  bool operator==(const CharacterPose&) const = default;
};

// Of a visible character of a line; lines with fewer characters than the longest are bent less.
CharacterPose PoseInLine(int character, int count, int mostInALine, const Engine::Curve& skew,
                         const Engine::Curve& rotation);
// Of a character of the whole text; the first and the last one stay on the line.
CharacterPose PoseInText(int character, int count, float skewOffset, const Engine::Curve& skew,
                         const Engine::Curve& rotation);

// The characters pop up one after another.
Engine::Sequence AnimateText(Engine::TextBody& text, const Engine::Curve& skewCurve, const Engine::Curve& rotationCurve,
                             bool withSkew = true, bool forceToLower = true);
// The same at another pace, along one bend for the whole text.
Engine::Sequence AnimateText(Engine::TextBody& text, const Engine::Curve& skewCurve, const Engine::Curve& rotationCurve,
                             float skewOffset, float endScale, float charScaleDuration, Engine::Ease scaleEase,
                             float descaleDuration, Engine::Ease descaleEase, float joinDelay);

}  // namespace Extensions
}  // namespace Game::Common
