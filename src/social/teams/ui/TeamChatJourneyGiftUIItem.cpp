/*
 * Shows a season pass gift in the chat and lets the player collect its gold. UpdateView stores the
 * message and fills the texts, and ShowState derives the containers and the button from that
 * message and from the open claims. Collect starts the claim through the base class, then the rows
 * are refreshed once more when it is answered.
 */
#include "social/teams/ui/TeamChatJourneyGiftUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "store/season_pass/JourneyPassEventManager.h"

ENGINE_COMPONENT(TeamChatJourneyGiftUIItem);

void TeamChatJourneyGiftUIItem::OnCreated() { collectButton->Clicked.Add(this, &TeamChatJourneyGiftUIItem::Collect); }

void TeamChatJourneyGiftUIItem::UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool /*isUpdating*/,
                                           bool /*playStartScaleAnimation*/) {
  _teamChatJourneyGiftMessage = std::static_pointer_cast<TeamChatJourneyGiftMessage>(message);
  // The sender's name goes in last, so a placeholder typed into a name is not replaced.
  std::string text = Engine::Replace(senderLocalizedString.Text(), "{[JourneyPassEventName]}",
                                     JourneyPassEventManager::GetJourneyPassEventName(""));
  text =
      Engine::Replace(text, "{[SenderUserName]}", TeamManager::GetUsername(_teamChatJourneyGiftMessage->senderUserId));
  explanationTextForReceiverContainer->text = explanationTextForSenderContainer->text = text;
  giftAmountText->text = Engine::ToText(_teamChatJourneyGiftMessage->eventTypeAmount.Amount);
  ShowState();
}

void TeamChatJourneyGiftUIItem::ShowState() {
  const bool canCollect = _teamChatJourneyGiftMessage->CanBeClaimedByMe();
  receiverContainerGo->SetActive(canCollect);
  senderContainerGo->SetActive(!canCollect);
  collectButton->GetObject().Parent()->SetActive(canCollect);
  // Off while a claim for this gift is open, which keeps a second tap from starting another.
  collectButton->interactable = !IsClaimOpen(JourneyPassEventManager::TeamGiftClaims.Name, GetTeamChatMessageId());
}

void TeamChatJourneyGiftUIItem::Collect() {
  const auto gift = _teamChatJourneyGiftMessage;
  // Holds the message itself and not the row, which may show another gift or be gone when the
  // claim is paid.
  const Action<> onPaid(StaticOwner(), [gift] { gift->claimList.push_back(UserUtils::UserId()); });
  // The gift may have moved to another row meanwhile, so its sibling rows are refreshed too. Rows
  // without a message are skipped because ShowState dereferences it.
  const Action<> showStates(this, [this] {
    for (auto* row : GetObject().Parent()->GetAllInChildren<TeamChatJourneyGiftUIItem>(true))
      if (row->GetTeamChatMessage()) row->ShowState();
  });
  ClaimGold(JourneyPassEventManager::TeamGiftClaims, gift->eventTypeAmount.Amount,
            DiffReasonAction::journeypass_team_gift, *collectButtonRT, *rewardAmountText, onPaid, showStates);
  // Comes after ClaimGold, so that the button reflects the claim just opened.
  ShowState();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MyTeam, ClickButtonNames::JourneyPassGiftButton);
}
