/*
 * Shows a written chat message as a bubble whose sprite, side and size depend on the sender and
 * the text. UpdateView stores the message and fills the labels, ArrangeBubble then measures the
 * text to lay out the row, and the age of the message can be refreshed on its own later.
 */
#include "social/teams/ui/TeamChatMessageUIItem.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/DisplayTexts.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "social/teams/TeamManager.h"

ENGINE_COMPONENT(TeamChatMessageUIItem);

void TeamChatMessageUIItem::UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool /*isUpdating*/,
                                       bool playStartScaleAnimation) {
  _teamChatMessage = std::static_pointer_cast<TeamChatMessage>(message);
  const bool isAdmin = message->teamChatMessageType == TeamChatMessageType::AdminMessage;
  // An admin message counts as someone else's even if its user id is the player's, so it stays on
  // the left.
  const bool isMine = !isAdmin && message->userId == UserUtils::UserId();
  backgroundImage->sprite = isAdmin  ? gameAdminBackgroundSprite
                            : isMine ? myPlayerBackgroundSprite
                                     : otherPlayerBackgroundSprite;
  nameText->text = isAdmin ? adminNameLocalizedString.Text() : message->username;
  messageText->text = _teamChatMessage->message;
  // Must follow the message text, which it measures.
  ArrangeBubble(isMine);
  UpdateMessageTimeDisplay();
  const auto sender = isAdmin ? nullptr : TeamManager::GetTeamPlayerDataFromId(message->userId);
  _nameLook.Apply(*nameText, sender ? GetPremiumCosmeticKey(sender->playerId, sender->logoFrameID) : "");
  if (playStartScaleAnimation) ScaleIn();
}

void TeamChatMessageUIItem::ArrangeBubble(bool isMine) {
  constexpr float SmallestTextHeight = 40;
  constexpr float NearTail = 60, AwayFromTail = 22, OthersNearTail = 46, OthersAwayFromTail = 36;
  const Vec2 text = messageText->PreferredSize(maxPreferredWidth);
  // With limits of 100 and 400 and a padding of 50, text 60 wide counts as 100, so the bubble is
  // 150 wide and its anchored position is 75, or -75 on the player's side.
  const float width = std::clamp(text.x, minPreferredWidth, maxPreferredWidth);

  Engine::RectTransform& row = rectTransform->GetRect();
  // Text 20 high still counts as 40, so a short message keeps a full bubble.
  row.SetHeight(heightPaddingFromText + std::max(SmallestTextHeight, text.y));
  row.SetPivot({isMine ? 1.0f : 0.0f, 0});

  const float side = isMine ? 1 : 0, bubbleWidth = width + widthPaddingFromText;
  Engine::RectTransform& bubble = backgroundImage->GetRect();
  // Anchored from bottom to top with no extra height, the bubble follows the height of the row.
  bubble.SetAnchors({side, 0}, {side, 1});
  bubble.SetSizeDelta({bubbleWidth, 0});
  bubble.SetAnchoredPosition({isMine ? -bubbleWidth / 2 : bubbleWidth / 2, 0});

  Engine::RectTransform& field = messageFieldContainer->GetRect();
  field.SetLeft(isMine ? AwayFromTail : OthersNearTail);
  field.SetRight(isMine ? NearTail : OthersAwayFromTail);
}

void TeamChatMessageUIItem::UpdateMessageTimeDisplay() {
  if (!_teamChatMessage) return;
  // A message stamped ahead of the current time counts as just sent instead of having a negative
  // age.
  const auto age = std::max(TimeManager::GetUtcTime() - _teamChatMessage->dateTime, std::chrono::microseconds(0));
  dateText->text = Game::Common::ToDisplayTimeWithDay(age, 2) + " " + timeAgoLocalizedString.Text();
}
