#include "social/teams/ui/TeamChatRequestHelpUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/ScreenSignals.h"
#include "social/teams/TeamManager.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(TeamChatRequestHelpUIItem);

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
  _fillTween.Kill();
  if (!isUpdating || count < 1 || count <= before) return ShowHelpCount(count);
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

bool TeamChatRequestHelpUIItem::IsHelped() const {
  const auto help = _helps.find(_teamChatRequestHelpMessage->messageId);
  return _teamChatRequestHelpMessage->IsHelpedByMeAlready() ||
         (help != _helps.end() && (help->second.IsPending || help->second.IsGiven));
}

void TeamChatRequestHelpUIItem::ShowState() {
  const bool isMine = _teamChatRequestHelpMessage->IsRequestSentByMe();
  helpButton->GetObject().Parent()->SetActive(!isMine);
  nameText->GetObject().SetActive(!isMine);
  playerNameText->GetObject().SetActive(isMine);
  const auto help = _helps.find(_teamChatRequestHelpMessage->messageId);
  helpButton->interactable = help == _helps.end() || !help->second.IsPending;
  ChangeVisual(isMine, IsHelped());
}

void TeamChatRequestHelpUIItem::ChangeVisual(bool isMine, bool isHelped) {
  playerBackgroundImage->SetActive(isMine);
  backgroundImage->SetActive(!isMine);
  if (isMine) return;
  helpButtonInnerImage->sprite = isHelped ? helpButtonInnerDisabledSprite : helpButtonInnerEnabledSprite;
  helpButtonOuterImage->sprite = isHelped ? helpButtonOuterDisabledSprite : helpButtonOuterEnabledSprite;
  helpButtonText->material = isHelped ? helpButtonTextDisabledMaterial : helpButtonTextEnabledMaterial;
}

void TeamChatRequestHelpUIItem::Help() {
  if (IsHelped()) return Signals::Get<RequestDialogPanel>().Dispatch(teamAlreadyHelpedWarningLocalizedString);
  const std::string id = _teamChatRequestHelpMessage->messageId;
  if (_helps[id].IsBlocked) return;
  _helps[id] = {.IsPending = true, .IsBlocked = true};
  ShowState();
  Game::Common::Utils::DelayedCall(helpSendTimeInterval, {this, [id] { _helps[id].IsBlocked = false; }});
  TeamManager::Instance()->HelpUser(id, {this, [this, id](bool success) { OnHelped(id, success); }});
  TallymetricEventHelper::SendClickEvent(GameScreenNames::MyTeam, ClickButtonNames::HelpHealthButton);
}

void TeamChatRequestHelpUIItem::OnHelped(const std::string& messageId, bool success) {
  _helps[messageId].IsPending = false;
  _helps[messageId].IsGiven = success;
  if (success) PlayHealthRewardAndTextAnimation(messageId);
  for (auto* row : GetObject().Parent()->GetAllInChildren<TeamChatRequestHelpUIItem>(true))
    if (row->GetTeamChatMessage()) row->ShowState();
}

void TeamChatRequestHelpUIItem::PlayHealthRewardAndTextAnimation(const std::string& messageId) {
  GrantGold(TeamManager::Instance()->TeamConfig().HealthHelpCoin, DiffReasonAction::team_help_user, messageId,
            helpButton->GetObject(), *rewardAmountText);
}
