/*
 * Sets the direction keywords of dissolve materials, for the real take-over as well as for a
 * preview. In the preview, each frame raises the amount for a set flag and writes it to the
 * material.
 */
#include "board/obstacles/invader/InvaderDissolve.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(InvaderDissolve);

void InvaderDissolve::SetKeywords(Engine::Material& material, std::optional<Direction> direction) {
  // An empty optional equals no direction, so it turns all six keywords off. Left turns on the
  // horizontal axis and the left keyword and clears the other four.
  material.SetKeyword("_AXIS_HORIZONTAL", direction == Direction::Left || direction == Direction::Right);
  material.SetKeyword("_AXIS_VERTICAL", direction == Direction::Top || direction == Direction::Down);
  material.SetKeyword("_HORIZONTALDIRECTION_LEFT", direction == Direction::Left);
  material.SetKeyword("_HORIZONTALDIRECTION_RIGHT", direction == Direction::Right);
  material.SetKeyword("_VERTICALDIRECTION_UP", direction == Direction::Top);
  material.SetKeyword("_VERTICALDIRECTION_DOWN", direction == Direction::Down);
}

void InvaderDissolve::Reset() {
  _dissolveAmount = 0;
  _isInvadingUp = _isInvadingDown = _isInvadingLeft = _isInvadingRight = false;
  if (invaderMaterial) invaderMaterial->SetFloat(InvadeAmount, 0);
}

void InvaderDissolve::OnFrame() {
  const std::pair<bool, Direction> flags[] = {{_isInvadingUp, Direction::Top},
                                              {_isInvadingDown, Direction::Down},
                                              {_isInvadingRight, Direction::Right},
                                              {_isInvadingLeft, Direction::Left}};
  for (const auto& [isSet, direction] : flags) {
    if (!isSet || !invaderMaterial) continue;
    // Stops at 1. With frames of 0.02 seconds, one flag takes about 50 frames; two flags advance
    // it twice per frame, and the later one in the list sets the keywords.
    _dissolveAmount = std::min(_dissolveAmount + Time::Delta(), 1.0f);
    SetKeywords(*invaderMaterial, direction);
    invaderMaterial->SetFloat(InvadeAmount, _dissolveAmount);
  }
}
