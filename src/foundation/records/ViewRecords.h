#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "engine/draw/Renderer.h"
#include "foundation/Names.h"
#include "foundation/enums/RewardTypes.h"

namespace Game::Common {

struct RewardContainer {
  EventSystem::ProgressiveEvent::EventRewardType eventRewardType = {};
  int amount = 0;

  BOOST_DESCRIBE_CLASS(RewardContainer, (), (eventRewardType, amount), (), ())
};

struct TooltipPositionInformation {
  float xPos = 0;
  float width = 0;
};

// Where an item was before a tutorial lifted it over the board.
struct RendererInformationForTutorial {
  Ref<Engine::Renderer> Renderer;
  Vec3 OriginalScale;
  Engine::SortingLayer OriginalSortingLayer = {};
  Vec3 ItemRendererOriginalWorldPositionBeforeTutorial;
  int OriginalLayer = 0;
};

}  // namespace Game::Common

// What one emission of particles has of its own.
struct ChangeableVariables {
  std::optional<float> StartSize;

  bool HasStartSize() const { return StartSize.has_value(); }
};
