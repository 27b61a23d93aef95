/*
 * Serves avatar sprites from a list that a loop service copies out of the avatar database when it
 * is constructed. The static methods keep no state of their own and reach that list through
 * Avatars(). A missing database leaves the list empty, and the two sprite getters then log an
 * error and return a default sprite.
 */
#include "foundation/profiles/AvatarManager.h"

#include "engine/assets/Resources.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/Record.h"

namespace Brivanta::Utility::GenericUtilities {

namespace {

struct LoadedAvatars : Engine::Service {
  explicit LoadedAvatars(Engine::Loop& loop) : Service(loop) {
    std::string error;
    if (const auto database = Engine::Resources::Load<AvatarDatabase>(AvatarManager::AvatarDatabaseFileName, error))
      Sprites = database->avatarSprites;
    else
      Engine::Log::Warning(
          "File not found at : Assets/Resources/AvatarDatabase.asset - Please create Avatar Database from top menu "
          "(Brivanta -> Generic Utilities -> Create Avatar Database).");
  }
  std::vector<Engine::Sprite> Sprites;
};

const std::vector<Engine::Sprite>& Avatars() { return Engine::Loop::Of<LoadedAvatars>().Sprites; }

}  // namespace

int AvatarManager::GetAvatarSpriteCount() { return static_cast<int>(Avatars().size()); }

Engine::Sprite AvatarManager::GetRandomAvatarSprite() {
  // A count of zero skips the draw, because an empty list has no valid index. The upper bound is
  // exclusive: with 5 sprites the index is 0 to 4.
  if (const int count = GetAvatarSpriteCount()) return Avatars()[Engine::Random().Range(0, count)];
  Engine::Log::Error("\"avatarSprites\" is empty. Please add sprite at Assets/Resources/AvatarDatabase.asset.");
  return {};
}

Engine::Sprite AvatarManager::GetAvatarSprite(int index) {
  if (index >= 0 && index < GetAvatarSpriteCount()) return Avatars()[index];
  Engine::Log::Error("\"{0}\" is outside the \"{1}\" length.", index, "avatarSprites");
  return {};
}

}  // namespace Brivanta::Utility::GenericUtilities
