#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Math.h"
#include "guidance/tutorials/TutorialBase.h"

namespace Game::LevelElement {

// Changes the look of a level's new-element tutorial, which needs no step otherwise.
struct LevelElementTM : TutorialBase::Meta {
  bool highlightAllBoard = false;
  bool highlightBgTiles = false;
  Engine::Vec2Int descPos{-1, -1};

  BOOST_DESCRIBE_CLASS(LevelElementTM, (), (highlightAllBoard, highlightBgTiles, descPos), (), ())
};

}  // namespace Game::LevelElement
