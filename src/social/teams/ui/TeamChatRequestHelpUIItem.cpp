/*
 * Shows a request for lives with its progress, and lets a team mate give one for gold. UpdateView
 * stores the message, then draws the progress and the state of the button. A tap goes through
 * Help, which checks for an earlier answer, blocks repeats for a while and opens the claim. Ids of
 * answered and blocked requests are shared by the rows, so the state survives a request's move to
 * another row.
 */
#include "social/teams/ui/TeamChatRequestHelpUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "social/teams/TeamEventData.h"
#include "social/teams/TeamManager.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(TeamChatRequestHelpUIItem);

// The id sets are static and outlive the rows, so they need a reset of their own.
const StaticReset teamHelpReset(&TeamChatRequestHelpUIItem::ResetStaticVariables);

void TeamChatRequestHelpUIItem::OnCreated() { helpButton->Clicked.Add(this, &TeamChatRequestHelpUIItem::Help); }

void TeamChatRequestHelpUIItem::UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                                           bool playStartScaleAnimation) {
  _teamChatRequestHelpMessage = std::static_pointer_cast<TeamChatRequestHelpMessage>(message);
  nameText->text = playerNameText->text = message->username;
  ShowProgress(isUpdating);
  ShowState();
  if (playStartScaleAnimation) ScaleIn();
  const auto sender = TeamManager::GetTeamPlayerDataFromId(message->userId);
  const std::string look = sender ? GetPremiumCosmeticKey(sender->playerId, sender->logoFrameID) : "";
  _nameLook.Apply(*nameText, look);
  _playerNameLook.Apply(*playerNameText, look);
}

void TeamChatRequestHelpUIItem::ShowProgress(bool isUpdating) {
  const int count = _teamChatRequestHelpMessage->teamChatRequestContent.GetCurrentHelpCount(),
            before = _previousHelpCount;
  // Stopped first, or its end would write the count of the earlier update over the new one.
  _fillTween.Kill();
  // Only a rise on a message already shown is animated; a newly bound message is drawn at once.
  if (!isUpdating || count < 1 || count <= before) return ShowHelpCount(count);
  // From 2 to 3 of 5, the bar starts at 0.4 with "2/5", fills to 0.6 in half a second, and only
  // then reads "3/5". If cut short, the stored count is still 2, so the next update starts there.
  ShowHelpCount(before);
  const int largest = _teamChatRequestHelpMessage->teamChatRequestContent.health_max;
  _fillTween =
      Game::Common::DOFillAmount(*progressBarImage, static_cast<float>(count) / static_cast<float>(largest), 0.5f)
          .SetEase(Engine::Ease::Linear)
          .OnComplete(this, [this, count] { ShowHelpCount(count); });
}

void TeamChatRequestHelpUIItem::ShowHelpCount(int count) {
  const int largest = _teamChatRequestHelpMessage->teamChatRequestContent.health_max;
  _previousHelpCount = count;
  progressBarImage->fillAmount = static_cast<float>(count) / static_cast<float>(largest);
  progressBarText->text = Format("{0}/{1}", count, largest);
}

// The message may not yet carry the player's help, so the local ids and an open claim count too.
bool TeamChatRequestHelpUIItem::IsHelped() const {
  return _teamChatRequestHelpMessage->IsHelpedByMeAlready() || _helped.contains(GetTeamChatMessageId()) ||
         IsClaimOpen(TeamManager::GivenLifeClaims.Name, GetTeamChatMessageId());
}

void TeamChatRequestHelpUIItem::ShowState() {
  const bool isMine = _teamChatRequestHelpMessage->IsRequestSentByMe();
  helpButton->GetObject().Parent()->SetActive(!isMine);
  nameText->GetObject().SetActive(!isMine);
  playerNameText->GetObject().SetActive(isMine);
  // Depends on the open claim alone: a request already helped looks disabled but still takes taps,
  // so that Help can show its warning.
  helpButton->interactable = !IsClaimOpen(TeamManager::GivenLifeClaims.Name, GetTeamChatMessageId());
  ChangeVisual(isMine, IsHelped());
}

void TeamChatRequestHelpUIItem::ChangeVisual(bool isMine, bool isHelped) {
  playerBackgroundImage->SetActive(isMine);
  backgroundImage->SetActive(!isMine);
  // The button is hidden on the player's own request, so its look need not change.
  if (isMine) return;
  helpButtonInnerImage->sprite = isHelped ? helpButtonInnerDisabledSprite : helpButtonInnerEnabledSprite;
  helpButtonOuterImage->sprite = isHelped ? helpButtonOuterDisabledSprite : helpButtonOuterEnabledSprite;
  helpButtonText->material = isHelped ? helpButtonTextDisabledMaterial : helpButtonTextEnabledMaterial;
}

void TeamChatRequestHelpUIItem::Help() {
  if (IsHelped()) return ShowInfoDialog(teamAlreadyHelpedWarningLocalizedString);
  const std::string id = GetTeamChatMessageId();
  // The insert fails when the id is already blocked, and the tap is dropped without a message.
  if (!_blocked.insert(id).second) return;
  // Lifted by time alone, whatever becomes of the claim. It captures the id and not the row, which
  // may be gone by then.
  Game::Common::Utils::DelayedCall(helpSendTimeInterval, {StaticOwner(), [id] { _blocked.erase(id); }});
  // Runs once the claim is paid, so a failed one does not mark the request as helped.
  const Action<> onGiven(StaticOwner(), [id] {
    _helped.insert(id);
    SendTeamEvent(TeamEventAction::health, TeamEventReason::send, id);
  });
  // Another row may hold the request by now, so the sibling rows that have a message are refreshed
  // too.
  const Action<> showStates(this, [this] {
    for (auto* row : GetObject().Parent()->GetAllInChildren<TeamChatRequestHelpUIItem>(true))
      if (row->GetTeamChatMessage()) row->ShowState();
  });
  ClaimGold(TeamManager::GivenLifeClaims, TeamManager::Instance()->TeamConfig().HealthHelpCoin,
            DiffReasonAction::team_help_user, helpButton->GetObject(), *rewardAmountText, onGiven, showStates);
  // Shows the button as used right away, while the claim is still open.
  ShowState();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MyTeam, ClickButtonNames::HelpHealthButton);
}
