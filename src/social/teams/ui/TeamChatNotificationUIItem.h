/*
 * Declares the row for team events, which has no button and claims nothing. It keeps one localized
 * template per kind of event and composes the text anew at each UpdateView.
 */
#pragma once
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/ui/ATeamChatUIItem.h"
#include "ui/widgets/images/AdvancedImage.h"

// Tells in the chat who joined, left, was removed, accepted, promoted or demoted, or has edited the team.
class TeamChatNotificationUIItem : public ATeamChatUIItem {
 public:
  Ref<AdvancedImage> backgroundImage;
  Engine::Sprite greenNotificationSprite, redNotificationSprite;
  Ref<Engine::Label> messageText;
  // Each may name the players through {[Affected]} and {[Effector]}; either can be left out.
  Engine::LocalisedText chatJoinLocalizedString, chatKickLocalizedString, chatUpgradeLocalizedString,
      chatDowngradeLocalizedString, chatLeaveLocalizedString, chatApplyLocalizedString,
      chatTeamInfoUpdatedLocalizedString;

  void UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                  bool playStartScaleAnimation) override;
  std::shared_ptr<ATeamChatMessage> GetTeamChatMessage() const override { return _teamChatNotificationMessage; }

 private:
  // Returns a reference to one of the row's own templates, so the caller copies it before filling
  // in names.
  const Engine::LocalisedText& TextOf(TeamChatMessageType type) const;

  std::shared_ptr<TeamChatNotificationMessage> _teamChatNotificationMessage;

  // Boost.Describe exposes just the members listed here, so a new serialized field has to be added
  // to the list.
  BOOST_DESCRIBE_CLASS(TeamChatNotificationUIItem, (ATeamChatUIItem),
                       (backgroundImage, greenNotificationSprite, redNotificationSprite, messageText,
                        chatJoinLocalizedString, chatKickLocalizedString, chatUpgradeLocalizedString,
                        chatDowngradeLocalizedString, chatLeaveLocalizedString, chatApplyLocalizedString,
                        chatTeamInfoUpdatedLocalizedString),
                       (), ())
};
