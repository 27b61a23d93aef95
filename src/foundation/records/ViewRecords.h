#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "engine/draw/Renderer.h"
#include "foundation/Names.h"
#include "foundation/enums/RewardTypes.h"

namespace Game::Common {

// A reward type and amount in an asset or template.
struct RewardContainer {
  EventSystem::ProgressiveEvent::EventRewardType eventRewardType = {};
  int amount = 0;

  BOOST_DESCRIBE_CLASS(RewardContainer, (), (eventRewardType, amount), (), ())
};

// The horizontal position and width of a part of a tooltip.
struct TooltipPositionInformation {
  float xPos = 0;
  float width = 0;
};

// A renderer's original state, saved while a tutorial shows its item above the board.
struct RendererInformationForTutorial {
  Ref<Engine::Renderer> Renderer;
  Vec3 OriginalScale;
  Engine::SortingLayer OriginalSortingLayer = {};
  Vec3 ItemRendererOriginalWorldPositionBeforeTutorial;
  int OriginalLayer = 0;
};

}  // namespace Game::Common

// Overrides for one emission of particles.
struct ChangeableVariables {
  std::optional<float> StartSize;
};
