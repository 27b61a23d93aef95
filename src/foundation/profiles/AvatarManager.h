#pragma once
#include <vector>

#include "engine/draw/Sprite.h"

namespace Brivanta::Utility::GenericUtilities {

// The asset that lists the avatar sprites.
struct AvatarDatabase {
  std::vector<Engine::Sprite> avatarSprites;

  BOOST_DESCRIBE_CLASS(AvatarDatabase, (), (avatarSprites), (), ())
};

// Provides avatar sprites for players without a profile picture.
class AvatarManager {
 public:
  static constexpr const char* AvatarDatabaseFileName = "AvatarDatabase";

  static int GetAvatarSpriteCount();
  static Engine::Sprite GetRandomAvatarSprite();
  static Engine::Sprite GetAvatarSprite(int index);
};

}  // namespace Brivanta::Utility::GenericUtilities
