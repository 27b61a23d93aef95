/*
 * Declares the row for written messages, including those of the game's admin. Its layout comes
 * from the serialized paddings and width limits together with the measured text, so a change to
 * these fields reshapes each bubble at its next UpdateView.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/ui/ATeamChatUIItem.h"
#include "social/teams/ui/TeamNameLook.h"

// A written message as a speech bubble: the player's own on the right, those of others on the left.
class TeamChatMessageUIItem : public ATeamChatUIItem {
 public:
  Ref<Object> rectTransform;  // the row
  Ref<Engine::Image> backgroundImage;
  Engine::Sprite otherPlayerBackgroundSprite, myPlayerBackgroundSprite, gameAdminBackgroundSprite;
  // Inset within the bubble, with more room on the side of the tail.
  Ref<Object> messageFieldContainer;
  Ref<Engine::Label> nameText, messageText, dateText;
  Engine::LocalisedText timeAgoLocalizedString, adminNameLocalizedString;
  // Added to the measured text to get the row's height and the bubble's width.
  float heightPaddingFromText = 0, widthPaddingFromText = 0;
  // The minimum must not exceed the maximum, since std::clamp is undefined otherwise. Padding is
  // not included.
  float minPreferredWidth = 0, maxPreferredWidth = 0;  // of the text

  void UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                  bool playStartScaleAnimation) override;
  std::shared_ptr<ATeamChatMessage> GetTeamChatMessage() const override { return _teamChatMessage; }
  // Public because the age grows while the message stays the same; does nothing before the first
  // UpdateView.
  void UpdateMessageTimeDisplay();

 private:
  void ArrangeBubble(bool isMine);

  std::shared_ptr<TeamChatMessage> _teamChatMessage;
  TeamNameLook _nameLook;

  BOOST_DESCRIBE_CLASS(TeamChatMessageUIItem, (ATeamChatUIItem),
                       (rectTransform, backgroundImage, otherPlayerBackgroundSprite, myPlayerBackgroundSprite,
                        gameAdminBackgroundSprite, messageFieldContainer, nameText, messageText, dateText,
                        timeAgoLocalizedString, adminNameLocalizedString, heightPaddingFromText, widthPaddingFromText,
                        minPreferredWidth, maxPreferredWidth),
                       (), ())
};
