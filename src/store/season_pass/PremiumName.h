#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/text/Label.h"

namespace Game::Common::Utils {

// Styles a player's name with the colours of a premium season pass.
void MakeTextForPremiumUser(Engine::Label& text, const std::string& cosmeticKey);

}  // namespace Game::Common::Utils

// The look in which a player's name is written: the profile frame's id when it belongs to the premium season pass, the
// first look for the player's own row once the pass is bought, else empty.
std::string GetPremiumCosmeticKey(const std::string& userId, const std::string& frameId);

// Writes the names of many players on one label in turn, each in its premium look or in the label's own.
class PlayerNameStyle {
 public:
  void Apply(Engine::Label& text, const std::string& cosmeticKey);  // an empty key: the label's own look

 private:
  struct OwnLook {
    Engine::Color color;
    std::shared_ptr<Engine::Material> material;
    float characterSpacing;
  };
  std::optional<OwnLook> _own;
};
