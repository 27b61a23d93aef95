#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "foundation/records/SerializedDictionary.h"

namespace Game::Common {

// The frames around profile pictures, and their backgrounds for players without a team.
struct ProfileFrameConstants {
  IntSpriteDictionary profileFrameBorderSpritesDictionary;
  std::vector<Engine::Color> profileFrameNoTeamInnerSpriteColors;
  std::vector<Engine::Sprite> profileFrameNoTeamInnerSpriteBackgrounds;

  BOOST_DESCRIBE_CLASS(ProfileFrameConstants, (),
                       (profileFrameBorderSpritesDictionary, profileFrameNoTeamInnerSpriteColors,
                        profileFrameNoTeamInnerSpriteBackgrounds),
                       (), ())
};

}  // namespace Game::Common
