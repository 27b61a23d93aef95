/*
 * Declares the chat row for a season pass gift, which switches between a container with a collect
 * button and one with only the explanation. Both are driven by the one message the row holds.
 */
#pragma once
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/ui/ATeamChatUIItem.h"
#include "ui/widgets/controls/GenericButton.h"

// A season pass owner's gift to the team: to collect, or given or collected already.
class TeamChatJourneyGiftUIItem : public ATeamChatUIItem {
 public:
  // Exactly one of the two is active after ShowState.
  Ref<Object> receiverContainerGo, senderContainerGo;
  Ref<Engine::Label> explanationTextForReceiverContainer, explanationTextForSenderContainer;
  // Holds the placeholders for the event name and the sender; despite its name it fills both
  // explanation texts.
  Engine::LocalisedText senderLocalizedString;
  Ref<GenericButton> collectButton;
  // The gold text rises from this object, and the coin signal carries it.
  Ref<Object> collectButtonRT;
  Ref<Engine::Label> giftAmountText, rewardAmountText;

  void UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                  bool playStartScaleAnimation) override;
  std::shared_ptr<ATeamChatMessage> GetTeamChatMessage() const override { return _teamChatJourneyGiftMessage; }
  void OnCreated() override;

 private:
  void ShowState();
  void Collect();

  // Null until the first UpdateView; ShowState and Collect need it set.
  std::shared_ptr<TeamChatJourneyGiftMessage> _teamChatJourneyGiftMessage;

  BOOST_DESCRIBE_CLASS(TeamChatJourneyGiftUIItem, (ATeamChatUIItem),
                       (receiverContainerGo, senderContainerGo, explanationTextForReceiverContainer,
                        explanationTextForSenderContainer, senderLocalizedString, collectButton, collectButtonRT,
                        giftAmountText, rewardAmountText),
                       (), ())
};
