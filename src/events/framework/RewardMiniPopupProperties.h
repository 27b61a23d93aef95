/*
 * Carries what a tooltip with a list of rewards needs when it opens: the point it belongs to, the
 * rewards, the flip, the item scale and the text. The long constructor also fills the requesting
 * button and the two callbacks that the base class holds.
 */
#pragma once
#include <string>
#include <vector>

#include "foundation/economy/EventTypeAmount.h"
#include "ui/popups/BaseTooltipProperties.h"

// What the tooltip that lists the contents of a reward bundle is opened with.
class RewardMiniPopupProperties : public BaseTooltipProperties {
 public:
  RewardMiniPopupProperties() = default;
  RewardMiniPopupProperties(Ref<GenericButton> button, float pointerX, float pointerY,
                            std::vector<Game::MenuRewards::EventTypeAmount> rewards, bool isFlipped,
                            std::string explanation, float itemScale, Action<> onOpen = {}, Action<> onClose = {})
      : pointerPosition(pointerX, pointerY),
        eventTypeAmounts(std::move(rewards)),
        isFlipped(isFlipped),
        itemScale(itemScale),
        explanation(std::move(explanation)) {
    // These three are inherited, and an initializer list can name only a class's own members and
    // its bases.
    requestingButton = button;
    OnOpen = std::move(onOpen);
    OnClose = std::move(onClose);
  }

  Vec2 pointerPosition;                                              // in the world
  std::vector<Game::MenuRewards::EventTypeAmount> eventTypeAmounts;  // timed rewards carry seconds
  bool isFlipped = false;
  float itemScale = 0.8f;
  std::string explanation;
};
