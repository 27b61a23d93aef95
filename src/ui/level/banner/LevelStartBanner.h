/*
 * Declares the banner, which owns the choice between three panels while the leaderboard and join
 * panels fill themselves. Its owner calls UpdateView with the difficulty, listens to Changed and
 * asks IsEmpty whether there is anything to show. The sprites and colours come in sets of three,
 * one for each level skin.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/EventTypes.h"
#include "foundation/enums/LevelDifficulty.h"
#include "ui/level/banner/BannerJoinEventPanel.h"
#include "ui/level/banner/BannerLeaderboardPanel.h"
#include "ui/widgets/controls/GenericButton.h"

// The strip above the play button of the level start popup. It shows an event's leaderboard, an offer to join an event,
// an invitation to the social network, or nothing.
class LevelStartBanner : public Component {
 public:
  Ref<Object> facebookLoginPanel;
  Ref<BannerLeaderboardPanel> leaderboardPanel;
  Ref<BannerJoinEventPanel> bannerJoinEventPanel;
  // The first two are also switched on and off, because they contain the login and invite buttons;
  // the third is only recoloured by its sprite.
  Ref<Engine::Image> facebookLoginButtonContainerImage, inviteFriendsButtonContainerImage, joinButtonOuterImage;
  Ref<GenericButton> facebookLoginButton, inviteFriendsButton;
  Ref<Engine::Image> facebookBackgroundImage, facebookCheckerImage, facebookHighlightImage;
  Ref<Engine::Image> leaderboardBackgroundImage, leaderboardPlatformImage;
  Ref<Engine::Image> joinEventBackgroundImage, joinEventChecker, joinEventHighlightImage;
  Color normalLevelCheckerColor, hardLevelCheckerColor, veryHardLevelCheckerColor;
  Engine::Sprite normalHighlight, hardHighlight, veryHardHighlight;
  Engine::Sprite normalLevelBg, hardLevelBg, veryHardLevelBg;
  Engine::Sprite normalPlatformBg, hardPlatformBg, veryHardPlatformBg;
  // Used for the button frames: blue for normal, red for hard and purple for very hard levels.
  Engine::Sprite frame64RedSprite, frame64BlueSprite, frame64PurpleSprite;
  // 1 to 4 are the win streak, level race, rush and badge race leaderboards, 5 is the social
  // panel, and 6 to 8 are the offers for rush, level race and win streak. 0 leaves the choice to
  // the usual rules.
  int tempForcePanel = 0;  // for development: 1 to 8 force a panel

  // Raised at each UpdateView, even if the same panel comes up again, and once more when a login
  // empties the banner.
  Event<> Changed;  // another panel, or none, is shown

  void UpdateView(LevelDifficulty difficulty);
  bool IsEmpty() const;

  void OnCreated() override;

 private:
  void ApplySkin(LevelDifficulty difficulty);
  void HideAllPanels();
  void ChoosePanel();
  void ShowForcedPanel();
  void ShowSocialPanel();
  void ShowLeaderboard(BannerLeaderboardPanelType type);
  // Unlike ShowLeaderboard, it first asks whether the event exists and agrees to be shown.
  bool TryShowLeaderboard(BannerLeaderboardPanelType type);
  static KnotwellEventType GetShowableEventTypeInBanner();
  void OnInviteFriendsButtonClicked();
  void OnFacebookLoginButtonClicked();
  // This and OnFriendsFetched are steps of one chain: each removes itself when it runs, and the
  // first registers the second.
  void OnLoginSuccessfully();
  void OnFriendsFetched();

  BOOST_DESCRIBE_CLASS(LevelStartBanner, (Component),
                       (facebookLoginPanel, leaderboardPanel, bannerJoinEventPanel, facebookLoginButtonContainerImage,
                        inviteFriendsButtonContainerImage, joinButtonOuterImage, facebookLoginButton,
                        inviteFriendsButton, facebookBackgroundImage, facebookCheckerImage, facebookHighlightImage,
                        leaderboardBackgroundImage, leaderboardPlatformImage, joinEventBackgroundImage,
                        joinEventChecker, joinEventHighlightImage, normalLevelCheckerColor, hardLevelCheckerColor,
                        veryHardLevelCheckerColor, normalHighlight, hardHighlight, veryHardHighlight, normalLevelBg,
                        hardLevelBg, veryHardLevelBg, normalPlatformBg, hardPlatformBg, veryHardPlatformBg,
                        frame64RedSprite, frame64BlueSprite, frame64PurpleSprite, tempForcePanel),
                       (), ())
};
