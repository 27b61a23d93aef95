#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"

// What the diary and the unlock popup show of a scene without loading it.
struct MetaSceneMinifiedInformation {
  std::string id;
  Engine::LocalisedText metaSceneName;
  Engine::Sprite minifiedSprite;
  float metaDiaryYOffset = 0;
};
BOOST_DESCRIBE_STRUCT(MetaSceneMinifiedInformation, (), (id, metaSceneName, minifiedSprite, metaDiaryYOffset))
