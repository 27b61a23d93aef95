#pragma once
#include <vector>

#include "engine/draw/Sprite.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

// A mission that counts a whole family of items.
struct MissionMeta {
  CustomMissionType missionType = {};
  std::vector<int> missionTargetIds;
  Engine::Sprite missionSprite;

  BOOST_DESCRIBE_CLASS(MissionMeta, (), (missionType, missionTargetIds, missionSprite), (), ())
};
