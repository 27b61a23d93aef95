#include "social/teams/ui/TeamChatJourneyGiftUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/managers/StaticReset.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"

ENGINE_COMPONENT(TeamChatJourneyGiftUIItem);

const StaticReset teamGiftReset(&TeamChatJourneyGiftUIItem::ResetStaticVariables);

void TeamChatJourneyGiftUIItem::OnCreated() { collectButton->Clicked.Add(this, &TeamChatJourneyGiftUIItem::Collect); }

void TeamChatJourneyGiftUIItem::UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool /*isUpdating*/,
                                           bool /*playStartScaleAnimation*/) {
  _teamChatJourneyGiftMessage = std::static_pointer_cast<TeamChatJourneyGiftMessage>(message);
  std::string text = Engine::Replace(senderLocalizedString.Text(), "{[JourneyPassEventName]}",
                                     JourneyPassEventManager::GetJourneyPassEventName(""));
  text =
      Engine::Replace(text, "{[SenderUserName]}", TeamManager::GetUsername(_teamChatJourneyGiftMessage->senderUserId));
  explanationTextForReceiverContainer->text = explanationTextForSenderContainer->text = text;
  giftAmountText->text = Engine::ToText(_teamChatJourneyGiftMessage->eventTypeAmount.Amount);
  ShowState();
}

void TeamChatJourneyGiftUIItem::ShowState() {
  const auto collection = _collections.find(_teamChatJourneyGiftMessage->messageId);
  const bool isPending = collection != _collections.end() && collection->second == Collection::Pending;
  const bool isDone = collection != _collections.end() && collection->second == Collection::Done;
  const bool canCollect = !isDone && _teamChatJourneyGiftMessage->CanBeClaimedByMe();
  receiverContainerGo->SetActive(canCollect);
  senderContainerGo->SetActive(!canCollect);
  collectButton->GetObject().Parent()->SetActive(canCollect);
  collectButton->interactable = !isPending;
}

void TeamChatJourneyGiftUIItem::Collect() {
  const auto gift = _teamChatJourneyGiftMessage;
  _collections[gift->messageId] = Collection::Pending;
  ShowState();
  const auto done = [this, id = gift->messageId, amount = gift->eventTypeAmount.Amount](bool success) {
    if (success) {
      _collections[id] = Collection::Done;
      GrantGold(amount, DiffReasonAction::journeypass_team_gift, id, *collectButtonRT, *rewardAmountText);
    } else {
      _collections.erase(id);
    }
    for (auto* row : GetObject().Parent()->GetAllInChildren<TeamChatJourneyGiftUIItem>(true))
      if (row->GetTeamChatMessage()) row->ShowState();
  };
  JourneyPassEventManager::CollectTeamGift(gift->messageId, {this, done});
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MyTeam, ClickButtonNames::JourneyPassGiftButton);
}
