#pragma once
#include <string>

#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"

// The summary of a scene that the diary shows.
// STAND-IN: not read from assets.
struct MetaSceneMinifiedInformation {
  std::string id;
  Engine::LocalisedText metaSceneName;
  Engine::Sprite minifiedSprite;
  float metaDiaryYOffset = 0;
};
