/*
 * Describes the two kinds of rows for people in a team: members, and players waiting to be let in.
 * Both are scroll view items that can be given new data, so everything they show or act on comes
 * from the member stored last. The member row adds a menu to change a role or to kick, with a
 * confirmation before either.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/LocalisedText.h"
#include "social/teams/TeamData.h"
#include "social/teams/ui/TeamNameLook.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/ProfileFrame.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

// A member on the card of a team. A tap opens a menu for a viewer with a higher role in the same team.
class TeamPlayerUIItem : public OptimizedScrollViewItem {
 public:
  Ref<GenericButton> genericButton;
  Ref<Engine::Label> playerNameText, playerRoleText;
  // The scores of other players, and the same for the viewer's own row.
  Ref<Object> otherPlayerScoreDataContainer, myPlayerScoreDataContainer;
  // Filled for each member, whichever of the two containers is visible.
  Ref<Engine::Label> scoreText, helpCountText, levelText;
  Ref<Engine::Label> myPlayerScoreText, myPlayerHelpCountText, myPlayerLevelText;
  Engine::LocalisedText leaderLocalizedString, coLeaderLocalizedString;
  Ref<Engine::Image> badgeImage;
  // For ranks 1, 2 and 3, in this order.
  Engine::Sprite goldenBadge, silverBadge, bronzeBadge;
  // Empty while a badge stands for the rank.
  Ref<Engine::Label> playerRankText;
  Ref<ProfileFrame> profileFrame;

  // The menu. It is hidden when the row gets a member, and again before OpenMenu checks whether
  // the viewer may use it.
  Ref<Object> leaderOperationContainerGo;
  // The background button does nothing but close the menu.
  Ref<GenericButton> coLeaderRoleChangeButton, kickPlayerButton, leaderOperationBackgroundGenericButton;
  Ref<Engine::Label> coLeaderRoleChangeText;
  // Captions of the role button: the first for a basic member, the second otherwise.
  Engine::LocalisedText makeCoLeaderLocalizedString, removeFromCoLeadersLocalizedString;
  // In the content strings {[Username]} is replaced by the member's name.
  Engine::LocalisedText coLeadershipOperationConfirmationLocalizedTitle, makeCoLeaderConfirmationLocalizedContentString,
      removeFromCoLeadersConfirmationLocalizedContentString, kickPlayerConfirmationLocalizedTitleString,
      kickPlayerConfirmationLocalizedContentString, kickPlayerSecondConfirmationLocalizedContentString;

  void Initialize() override;
  void OnItemChanged(OptimizedScrollViewItemData& data) override;

 private:
  void ShowScores(bool isMyPlayer);
  void ShowRank(int rank);
  void ShowName(bool isMyPlayer, int rank);
  void OpenMenu();
  void CloseMenu() { leaderOperationContainerGo->SetActive(false); }
  void AskForRoleChange();
  void AskForKick();
  // Puts the name of the row's current member into the text and hands yes to the confirmation
  // popup.
  void Ask(const Engine::LocalisedText& title, const Engine::LocalisedText& text, const Action<>& yes);

  // Shared, so that a pending question can hold on to the member after the row has moved on to
  // another.
  std::shared_ptr<TeamPlayerData> _teamPlayerData;
  // The team on the card, which need not be the viewer's; OpenMenu compares the two.
  std::string _teamId;
  // One for each label; both are given the same key.
  TeamNameLook _nameLook, _roleLook;

  BOOST_DESCRIBE_CLASS(TeamPlayerUIItem, (OptimizedScrollViewItem),
                       (genericButton, playerNameText, playerRoleText, otherPlayerScoreDataContainer,
                        myPlayerScoreDataContainer, scoreText, helpCountText, levelText, myPlayerScoreText,
                        myPlayerHelpCountText, myPlayerLevelText, leaderLocalizedString, coLeaderLocalizedString,
                        badgeImage, goldenBadge, silverBadge, bronzeBadge, playerRankText, profileFrame,
                        leaderOperationContainerGo, coLeaderRoleChangeButton, kickPlayerButton,
                        leaderOperationBackgroundGenericButton, coLeaderRoleChangeText, makeCoLeaderLocalizedString,
                        removeFromCoLeadersLocalizedString, coLeadershipOperationConfirmationLocalizedTitle,
                        makeCoLeaderConfirmationLocalizedContentString,
                        removeFromCoLeadersConfirmationLocalizedContentString,
                        kickPlayerConfirmationLocalizedTitleString, kickPlayerConfirmationLocalizedContentString,
                        kickPlayerSecondConfirmationLocalizedContentString),
                       (), ())
};

// A player who asks to join the viewer's team.
class TeamWaitingRequestUIItem : public OptimizedScrollViewItem {
 public:
  Ref<Engine::Label> nameText, endlessLeagueScoreText, levelText;
  Ref<AdvancedImage> profilePicture;
  Ref<GenericButton> yesButton, noButton;

  void Initialize() override;
  void OnItemChanged(OptimizedScrollViewItemData& data) override;

 private:
  // The player shown now, read by both buttons at the tap.
  std::shared_ptr<TeamPlayerData> _teamPlayerData;
  BOOST_DESCRIBE_CLASS(TeamWaitingRequestUIItem, (OptimizedScrollViewItem),
                       (nameText, endlessLeagueScoreText, levelText, profilePicture, yesButton, noButton), (), ())
};
