#pragma once
#include <string_view>

#include "engine/draw/Material.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

// Previews the invader's dissolve effect on a material. A developer tool, driven by the flags in its template.
class InvaderDissolve : public Component {
 public:
  static constexpr std::string_view InvadeAmount = "_InvadeAmount";

  std::shared_ptr<Engine::Material> invaderMaterial;
  bool _isInvadingUp = false, _isInvadingDown = false, _isInvadingLeft = false, _isInvadingRight = false;

  // Sets the axis and direction keywords of a dissolve material. Any other direction clears all of them.
  static void SetKeywords(Engine::Material& material, std::optional<Direction> direction);

  void Reset();
  void OnFrame() override;

 private:
  float _dissolveAmount = 0;

  BOOST_DESCRIBE_CLASS(InvaderDissolve, (Component),
                       (Reset, invaderMaterial, _isInvadingUp, _isInvadingDown, _isInvadingLeft, _isInvadingRight), (),
                       ())
};
