/*
 * Turns a team event into one line of chat text on a red or green background. The type of the
 * message picks both the localized template and the sprite, then the names from its content
 * replace the placeholders.
 */
#include "social/teams/ui/TeamChatNotificationUIItem.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(TeamChatNotificationUIItem);

const Engine::LocalisedText& TeamChatNotificationUIItem::TextOf(TeamChatMessageType type) const {
  switch (type) {
    using enum TeamChatMessageType;
    case Kick: return chatKickLocalizedString;
    case Upgrade: return chatUpgradeLocalizedString;
    case Downgrade: return chatDowngradeLocalizedString;
    case Leave: return chatLeaveLocalizedString;
    case Apply: return chatApplyLocalizedString;
    case TeamInfoUpdated: return chatTeamInfoUpdatedLocalizedString;
    // Any type not listed above gets the join text as well.
    default: return chatJoinLocalizedString;
  }
}

void TeamChatNotificationUIItem::UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool /*isUpdating*/,
                                            bool playStartScaleAnimation) {
  using enum TeamChatMessageType;
  _teamChatNotificationMessage = std::static_pointer_cast<TeamChatNotificationMessage>(message);
  const TeamChatMessageType type = message->teamChatMessageType;
  // Losing a member or a rank is red; the other types are green.
  const bool isRed = type == Kick || type == Downgrade || type == Leave;
  backgroundImage->sprite = isRed ? redNotificationSprite : greenNotificationSprite;

  const TeamChatNotificationContent& content = _teamChatNotificationMessage->teamChatNotificationContent;
  // The affected player comes first: a name could hold the other placeholder.
  std::string text = TextOf(type);
  // Replaces the first occurrence only and leaves a template without the placeholder as it is.
  // "{[Effector]} removed {[Affected]}" with Ann and Bob becomes "Ann removed Bob".
  const auto fill = [&text](std::string_view placeholder, const std::string& name) {
    if (const auto at = text.find(placeholder); at != std::string::npos) text.replace(at, placeholder.size(), name);
  };
  fill("{[Affected]}", content.affectedUsername);
  fill("{[Effector]}", content.effectorUsername);
  messageText->text = text;
  if (playStartScaleAnimation) ScaleIn();
}
