/*
 * Runs the chat of the player's team on signals and on a pool of reusable rows. Signals bring
 * pages, single messages, changes and deletions; those to be added go through
 * HandleTeamChatMessage, which takes a free row of the right type, fills it and puts it at the
 * newest or the oldest end. Writing goes the other way: OnFrame polls the open keyboard, and a
 * finished text is sent and remembered until it is answered. The panel also refreshes the times,
 * the help button and the gold widget.
 */
#include "social/teams/ui/TeamMyTeamPanel.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/Characters.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamUtils.h"
#include "social/teams/ui/TeamChatMessageUIItem.h"

ENGINE_COMPONENT(TeamMyTeamPanel);

namespace {

constexpr int MostChatRows = 100;  // older messages are not loaded beyond

void SendMyTeamClick(const char* button) { TallymetricEventHelper::SendClickEvent(GameScreenNames::MyTeam, button); }

// True for a request for lives from somebody else that the player has not helped with yet. Other
// kinds of message fail the cast and give false.
bool CanBeHelped(const ATeamChatMessage& message) {
  const auto* request = dynamic_cast<const TeamChatRequestHelpMessage*>(&message);
  return request && !request->IsRequestSentByMe() && !request->IsHelpedByMeAlready();
}

}  // namespace

void TeamMyTeamPanel::OnCreated() {
  const Engine::RectTransform& frame = teamChatScrollRect->GetObject().GetRect();
  // ResetScrollView puts this frame back later.
  _teamChatScrollRectOriginal = {frame.AnchoredY(), frame.Height()};
  currencyHudWidget->ChangeGoldVisibility(false);
  ListenToChat();
  ListenToButtons();
}

void TeamMyTeamPanel::ListenToChat() {
  Signals::Get<TeamChatMessagesLoaded>().AddListener(this, &TeamMyTeamPanel::ShowFirstPage);
  // Older messages go to the oldest end one by one, so the first in the list lands nearest to the
  // rows already there. They neither animate nor scroll.
  Signals::Get<TeamPreviousChatMessagesLoaded>().AddListener(this, [this](const Messages& messages) {
    for (const Message& message : messages) HandleTeamChatMessage(message, false, false, false, false);
  });
  Signals::Get<TeamChatMessageReceived>().AddListener(this, [this](const Message& message) {
    const auto* written = dynamic_cast<const TeamChatMessage*>(message.get());
    if (written && written->userId == UserUtils::UserId()) {  // if it has failed, only its answer was lost
      // The text has arrived, so a failure reported later finds no entry and cannot bring it back
      // as unsent.
      _textsOnTheirWay.erase(written->message);
      if (written->message == _unsentText) _unsentText.clear();
    }
    HideRowsOf(message);  // a request for lives from an older page that has changed
    HandleTeamChatMessage(message, false, true, true, true);
  });
  Signals::Get<TeamChatMessageUpdated>().AddListener(this, &TeamMyTeamPanel::UpdateRows);
  Signals::Get<TeamChatMessageDeleted>().AddListener(this, &TeamMyTeamPanel::HideRowsOf);
  Signals::Get<TeamChatMessagesCleared>().AddListener(this, [this] {
    HideRows();
    HideKeyboard();
    _textsOnTheirWay.clear();  // they were written for that team
    _unsentText.clear();
  });
  Signals::Get<TeamRequestPlayGoldEarnAnimationFromHelp>().AddListener(this, &TeamMyTeamPanel::PlayGoldEarnAnimation);
  teamChatScrollRect->Scrolled.Add(this, &TeamMyTeamPanel::CheckForOlderMessages);
}

void TeamMyTeamPanel::ListenToButtons() {
  messageButton->Clicked.Add(this, &TeamMyTeamPanel::OpenKeyboard);
  requestHelpButton->Clicked.Add(this, [] {
    TeamManager::Instance()->SendRequestHelpMessage();
    SendMyTeamClick(ClickButtonNames::RequestHealthButton);
  });
  requestHelpInActiveButton->Clicked.Add(this, [this] { ShowInfoDialog(requestHelpInActiveWarningLocalizedString); });
  for (const auto& button : {teamInfoButton, teamLogoButton}) button->Clicked.Add(this, &TeamMyTeamPanel::OpenTeamInfo);
}

void TeamMyTeamPanel::Show() {
  UpdateView();
  GetObject().SetActive(true);
}

void TeamMyTeamPanel::UpdateView() {
  const auto team = TeamManager::MyPlayerTeamData();
  // Without a team only the chat rows are hidden; the logo and the name keep their last state.
  if (!team) return HideRows();
  TeamManager::ShowTeamLogo(*teamLogoImage, team->teamLogoSpriteIndex);
  teamNameText->text = team->teamName;
  CheckForRequestHelpAvailability();
}

// Seven types share the notification template, but the pool is kept by type, so a row made for
// Join is not reused for Kick. A type outside the switch is logged and gives null, and its message
// is then skipped.
Object* TeamMyTeamPanel::TemplateOf(TeamChatMessageType type) const {
  switch (type) {
    using enum TeamChatMessageType;
    case Standard: return messageTemplate.Get();
    case AdminMessage: return adminMessageTemplate.Get();
    case HealthRequest: return requestHelpTemplate.Get();
    case TeamGift: return journeyGiftTemplate.Get();
    case Join:
    case Kick:
    case Upgrade:
    case Downgrade:
    case Leave:
    case Apply:
    case TeamInfoUpdated: return notificationTemplate.Get();
  }
  Log::Error("Unhandled case for : {}", Engine::EnumName(type));
  return nullptr;
}

ATeamChatUIItem* TeamMyTeamPanel::GetOrCreateForTeamChatUiiTem(TeamChatMessageType type) {
  const Object* rowTemplate = TemplateOf(type);
  if (!rowTemplate) return nullptr;
  auto& rows = _teamChatUIITemPool[type];
  // An inactive row counts as free, so the caller must activate the row it gets before it asks for
  // another.
  for (const auto& row : rows)
    if (!row->GetObject().IsSetActive()) return row.Get();
  ++_teamChatUICount;
  return rows.emplace_back(rowTemplate->Copy(teamChatUIItemParent.Get()).Get<ATeamChatUIItem>()).Get();
}

void TeamMyTeamPanel::HandleTeamChatMessage(const Message& message, bool isUpdating, bool playStartAnimation,
                                            bool forceScrollToBottom, bool shouldInsertAsFirst) {
  if (!message->ShowInView()) return;
  ATeamChatUIItem* row = GetOrCreateForTeamChatUiiTem(message->teamChatMessageType);
  if (!row) return;
  row->GetObject().SetActive(true);
  row->UpdateView(message, isUpdating, playStartAnimation);
  // A reused row still has its old place among the children, so it is moved each time: to 0, the
  // newest end, or to the last index.
  row->GetObject().SetSiblingIndex(shouldInsertAsFirst ? 0 : teamChatUIItemParent->ChildCount() - 1);
  if (forceScrollToBottom) {
    // Stops the tween before, so that no two move the list at once. Position 0 is the bottom.
    _scrollTween.Kill();
    _scrollTween = Engine::Tweens::To(teamChatScrollRect.Get(), &Engine::ScrollView::VerticalPosition,
                                      &Engine::ScrollView::SetVerticalPosition, 0, 0.1f);
  }
  RefreshTimes();
}

void TeamMyTeamPanel::ShowFirstPage(const Messages& messages) {
  HideRows();
  // Requests that the player can help end up beside the newest message.
  Messages sorted = messages;
  // For A, H, B, where only H can be helped, the order becomes A, B, H. Each is then inserted as
  // the first child, which leaves H, B, A.
  std::ranges::stable_partition(sorted, [](const Message& message) { return !CanBeHelped(*message); });
  for (const Message& message : sorted) HandleTeamChatMessage(message, false, false, false, true);
  Game::Common::Utils::DelayedCall(0.01f, {this, [this] { teamChatScrollRect->SetVerticalPosition(0); }});
}

void TeamMyTeamPanel::UpdateRows(const Message& message) {
  for (const auto& row : _teamChatUIITemPool[message->teamChatMessageType]) {
    // Hidden rows are free and may still carry the id of an old message, so they are passed over.
    if (!row->GetObject().IsSetActive() || row->GetTeamChatMessageId() != message->messageId) continue;
    if (message->ShowInView())
      row->UpdateView(message, true, false);
    else
      row->GetObject().SetActive(false);
  }
}

// Calls f for each row of each type, hidden ones included.
template <class F>
void TeamMyTeamPanel::ForEachRow(F f) const {
  for (const auto& [type, rows] : _teamChatUIITemPool)
    for (const auto& row : rows) f(*row);
}

void TeamMyTeamPanel::HideRows() {
  ForEachRow([](ATeamChatUIItem& row) { row.GetObject().SetActive(false); });
}

void TeamMyTeamPanel::HideRowsOf(const Message& message) {
  ForEachRow([&](ATeamChatUIItem& row) {
    if (row.GetTeamChatMessageId() == message->messageId) row.GetObject().SetActive(false);
  });
}

void TeamMyTeamPanel::RefreshTimes() const {
  ForEachRow([](ATeamChatUIItem& row) {
    if (auto* message = dynamic_cast<TeamChatMessageUIItem*>(&row)) message->UpdateMessageTimeDisplay();
  });
}

void TeamMyTeamPanel::CheckForOlderMessages() {
  // Position 1 is the top, where the oldest messages are. The limit counts the rows made: with 99
  // another page is still asked for, with 100 none.
  if (!_canRequestPreviousMessages || _teamChatUICount >= MostChatRows || teamChatScrollRect->VerticalPosition() < 1)
    return;
  // The flag keeps further scrolling at the top from sending more requests until the interval has
  // passed.
  _canRequestPreviousMessages = false;
  TeamManager::Instance()->LoadPreviousMessage();
  teamChatScrollRect->Stop();
  Game::Common::Utils::DelayedCall(previousMessageRequestTimeInterval,
                                   {this, [this] { _canRequestPreviousMessages = true; }});
}

void TeamMyTeamPanel::OnFrame() {
  _chatDateTimeUpdateTimer -= Time::Delta();
  if (_chatDateTimeUpdateTimer < 0) {
    _chatDateTimeUpdateTimer = RefreshInterval;
    // The age of a message changes even when no new one comes.
    RefreshTimes();
    CheckForRequestHelpAvailability();
  }
  if (_keyboard) ReadKeyboard();
}

void TeamMyTeamPanel::OpenKeyboard() {
  if (!GlobalSaveData::IsChatMessagesEnabled()) return ShowInfoDialog(chatMessagesAreDisabledLocalizedString);
  // Closes an earlier keyboard and resets the warning flag before the new one opens.
  HideKeyboard();
  _keyboard = Engine::Keyboard::Current().Open(_unsentText, TeamConstants::MessageMaxCharacterLimit);
  SendMyTeamClick(ClickButtonNames::StartMessageButton);
}

void TeamMyTeamPanel::ReadKeyboard() {
  if (_keyboard->IsVisible()) {
    // The flag follows isFull, so the warning comes once on reaching the limit, and again only
    // after the text has been shortened and filled up again.
    const bool isFull = Engine::CountUnits(_keyboard->text) >= TeamConstants::MessageMaxCharacterLimit;
    if (isFull && !_isMaxTextReachedWarningShowed)
      ShowInfoDialog(Engine::Replace(teamMaxTextLimitReachedLocalizedString.Text(), "{[limit]}",
                                     Engine::ToText(TeamConstants::MessageMaxCharacterLimit)));
    _isMaxTextReachedWarningShowed = isFull;
    return;
  }
  // Only Done sends; a keyboard that was closed in another way loses its text.
  if (_keyboard->state == Engine::KeyboardState::Done) {
    SendMessage(_keyboard->text);
    SendMyTeamClick(ClickButtonNames::SendMessageButton);
  }
  HideKeyboard();
}

void TeamMyTeamPanel::SendMessage(const std::string& text) {
  _unsentText.clear();
  _textsOnTheirWay.insert(text);
  // A failed text is kept for another try only if it is still awaited. Once it has come back
  // through the chat, or the chat has been cleared, its entry is gone and the failure is ignored.
  TeamManager::Instance()->SendChatMessage(text, {this, [this, text](bool isSent) {
                                                    if (_textsOnTheirWay.erase(text) > 0 && !isSent) _unsentText = text;
                                                  }});
}

void TeamMyTeamPanel::OnDisabled() { HideKeyboard(); }

void TeamMyTeamPanel::HideKeyboard() {
  _isMaxTextReachedWarningShowed = false;
  // The field is emptied before Close is called, so nothing that runs during the call finds the
  // old keyboard.
  if (_keyboard) Engine::Keyboard::Current().Close(std::exchange(_keyboard, nullptr));
}

void TeamMyTeamPanel::ResetScrollView() {
  // There is nothing to put back before OnCreated has run, or if the recorded height was not
  // positive.
  if (!_teamChatScrollRectOriginal || _teamChatScrollRectOriginal->Height <= 0) return;
  Engine::RectTransform& frame = teamChatScrollRect->GetObject().GetRect();
  frame.SetHeight(_teamChatScrollRectOriginal->Height);
  frame.SetAnchoredY(_teamChatScrollRectOriginal->Y);
}

void TeamMyTeamPanel::OpenTeamInfo() {
  HideKeyboard();
  ResetScrollView();
  const auto team = TeamManager::MyPlayerTeamData();
  // The card opens only when the team's data has been updated successfully. The callback holds the
  // team itself, so it opens the same one even if the player's team has changed meanwhile.
  TeamManager::Instance()->UpdateTeamData(team, true, {this, [team](bool success) {
                                                         if (success)
                                                           Signals::Get<TeamInfoOpenRequested>().Dispatch(team);
                                                       }});
  SendMyTeamClick(ClickButtonNames::TeamInfoButton);
}

void TeamMyTeamPanel::CheckForRequestHelpAvailability() {
  const TeamManager& teams = *TeamManager::Instance();
  const bool canRequest = teams.CanRequestHelp();
  requestHelpButton->GetObject().SetActive(canRequest);
  requestHelpInActiveButton->GetObject().SetActive(!canRequest);
  const auto remaining = teams.GetRemainingTimeSpanForRequestHelp();
  // The largest value stands for an unknown time and leaves the text empty.
  const bool isKnown = remaining != std::chrono::microseconds::max();
  requestHelpInActiveRemainingText->text =
      isKnown ? TeamUtils::GetNextHealthTimeDisplayString(remaining) : std::string();
}

void TeamMyTeamPanel::PlayGoldEarnAnimation(int amount, const Ref<Object>& button) {
  // Cancels the hide of an earlier animation, which would take the widget away in the middle of
  // this one.
  MicroDelayedCall::Kill(_currencyWidgetHideDelayedCallId);
  currencyHudWidget->ChangeGoldVisibility(true);
  ShowGoldAnimation(currencyHudWidget->GetGoldImageTransform(), 1, button->GetTransform().Position());
  // If the change of gold takes 1.5 seconds, the widget is hidden after 2.5.
  _currencyWidgetHideDelayedCallId = Game::Common::Utils::DelayedCall(
      CurrencyHudWidget::GetDurationForGoldChange(amount) + 1, {this, [this] {
                                                                  _currencyWidgetHideDelayedCallId = -1;
                                                                  currencyHudWidget->ChangeGoldVisibility(false);
                                                                }});
}
