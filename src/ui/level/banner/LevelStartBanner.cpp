/*
 * Decides which single panel the banner shows and dresses it for the level's difficulty.
 * UpdateView hides everything, applies the skin, lets ChoosePanel go down its list of rules and
 * then raises Changed. The same path runs again when an event has handled a join, and when the
 * friends have been fetched after a login. Between that login and the fetch the banner is left
 * empty.
 */
#include "ui/level/banner/LevelStartBanner.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemSaveData.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/network/FacebookConnectionManager.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(LevelStartBanner);

void LevelStartBanner::OnCreated() {
  facebookLoginButton->Clicked.Add(this, &LevelStartBanner::OnFacebookLoginButtonClicked);
  inviteFriendsButton->Clicked.Add(this, &LevelStartBanner::OnInviteFriendsButtonClicked);
  // After joining, the offer may no longer apply, and the event's leaderboard may take its place.
  bannerJoinEventPanel->JoinButtonClickCompleted.Add(this, [this] { UpdateView(CurrentDifficulty()); });
}

void LevelStartBanner::UpdateView(LevelDifficulty difficulty) {
  // ChoosePanel switches panels on but never off, so without this step an earlier panel would stay
  // beside the new one.
  HideAllPanels();
  ApplySkin(difficulty);
  ChoosePanel();
  // Comes last, so that listeners find the final state when they ask IsEmpty.
  Changed.Raise();
}

bool LevelStartBanner::IsEmpty() const {
  return !facebookLoginPanel->IsSetActive() && !leaderboardPanel->GetObject().IsSetActive() &&
         !bannerJoinEventPanel->GetObject().IsSetActive();
}

void LevelStartBanner::HideAllPanels() {
  facebookLoginPanel->SetActive(false);
  leaderboardPanel->GetObject().SetActive(false);
  bannerJoinEventPanel->GetObject().SetActive(false);
}

void LevelStartBanner::ApplySkin(LevelDifficulty difficulty) {
  // The sprites and colours go to ForSkin in the order normal, hard, very hard. All three panels
  // are dressed, because the choice between them is made afterwards.
  const LevelSkin skin = SkinOf(difficulty);
  facebookBackgroundImage->sprite = joinEventBackgroundImage->sprite = leaderboardBackgroundImage->sprite =
      ForSkin(skin, normalLevelBg, hardLevelBg, veryHardLevelBg);
  facebookCheckerImage->color = joinEventChecker->color =
      ForSkin(skin, normalLevelCheckerColor, hardLevelCheckerColor, veryHardLevelCheckerColor);
  facebookHighlightImage->sprite = joinEventHighlightImage->sprite =
      ForSkin(skin, normalHighlight, hardHighlight, veryHardHighlight);
  leaderboardPlatformImage->sprite = ForSkin(skin, normalPlatformBg, hardPlatformBg, veryHardPlatformBg);
  // The order of difficulty here is blue, red, purple, which differs from the order of the fields
  // in the header.
  joinButtonOuterImage->sprite = facebookLoginButtonContainerImage->sprite = inviteFriendsButtonContainerImage->sprite =
      ForSkin(skin, frame64BlueSprite, frame64RedSprite, frame64PurpleSprite);
}

// The first rule that holds decides.
void LevelStartBanner::ChoosePanel() {
  using enum BannerLeaderboardPanelType;
  const bool isLoggedIn = MarketingSDK::Authentication().IsLoggedIn();
  // The minimum level itself counts: with a minimum of 20, level 20 is asked to log in and level
  // 19 is not.
  const bool asksToLogIn = !isLoggedIn && GlobalSaveData::Level() >= RemoteConfigs::FbLoginBannerMinLevel;
  const bool showsFriends = isLoggedIn && LeaderboardRemoteConfigs::FriendsLeaderboardActive;
  if (asksToLogIn && RemoteConfigs::FbLoginBannerForceShow) return ShowSocialPanel();
  // A forced login comes before this, so it wins over the development setting.
  if (tempForcePanel != 0) return ShowForcedPanel();

  if (showsFriends && RemoteConfigs::FbFriendsBannerForceShow) {
    // The result is ignored on purpose of the rule: when friends are forced but cannot be shown,
    // the banner stays empty and no later rule is tried.
    TryShowLeaderboard(FacebookFriends);
    return;
  }
  // Leaderboards of these events come before offers to join one; the order in the list settles
  // which wins if several can be shown.
  for (const BannerLeaderboardPanelType race : {WinStreakEvent, LevelRaceEvent, RushEvent})
    if (TryShowLeaderboard(race)) return;
  if (const KnotwellEventType offer = GetShowableEventTypeInBanner(); offer != KnotwellEventType::None)
    return bannerJoinEventPanel->ShowEventJoinContainer(offer);
  if (TryShowLeaderboard(BadgeRaceEvent)) return;
  if (asksToLogIn) return ShowSocialPanel();
  // The last resort; if it fails too, no panel is active and IsEmpty returns true.
  if (showsFriends) TryShowLeaderboard(FacebookFriends);
}

// Skips the checks of TryShowLeaderboard and GetShowableEventTypeInBanner. A number outside 1 to 8
// shows nothing, as ChoosePanel has already returned to its caller by way of this method.
void LevelStartBanner::ShowForcedPanel() {
  switch (tempForcePanel) {
    case 1: return ShowLeaderboard(BannerLeaderboardPanelType::WinStreakEvent);
    case 2: return ShowLeaderboard(BannerLeaderboardPanelType::LevelRaceEvent);
    case 3: return ShowLeaderboard(BannerLeaderboardPanelType::RushEvent);
    case 4: return ShowLeaderboard(BannerLeaderboardPanelType::BadgeRaceEvent);
    case 5: return ShowSocialPanel();
    case 6: return bannerJoinEventPanel->ShowEventJoinContainer(KnotwellEventType::RushEvent);
    case 7: return bannerJoinEventPanel->ShowEventJoinContainer(KnotwellEventType::LevelRaceEvent);
    case 8: return bannerJoinEventPanel->ShowEventJoinContainer(KnotwellEventType::WinStreakEvent);
  }
}

KnotwellEventType LevelStartBanner::GetShowableEventTypeInBanner() {
  using enum KnotwellEventType;
  // The order is the priority among offers and is not the same as that of the leaderboards in
  // ChoosePanel. An event already joined today is passed over, so the next one gets its turn.
  for (const KnotwellEventType type : {RushEvent, WinStreakEvent, LevelRaceEvent}) {
    IBannerJoinEvent* event = BannerEvents::FindJoinEvent(type);
    if (event && event->CanShowInBannerJoinEventPanel() && !EventSystemSaveData::GetHasJointedToday(type)) return type;
  }
  return None;
}

// Returns false without touching any panel, which lets ChoosePanel go on to its next rule.
bool LevelStartBanner::TryShowLeaderboard(BannerLeaderboardPanelType type) {
  IBannerLeaderboardEvent* event = BannerEvents::FindLeaderboard(type);
  if (!event || !event->CanShowInBannerLeaderboardPanel()) return false;
  ShowLeaderboard(type);
  return true;
}

void LevelStartBanner::ShowLeaderboard(BannerLeaderboardPanelType type) {
  leaderboardPanel->GetObject().SetActive(true);
  leaderboardPanel->UpdateView(type);
}

void LevelStartBanner::ShowSocialPanel() {
  // The setting picks exactly one of the two buttons: login when it is on, invitation when it is
  // off.
  const bool offersLogin = LeaderboardRemoteConfigs::WeeklyLeaderboardFacebookButton;
  facebookLoginButtonContainerImage->GetObject().SetActive(offersLogin);
  inviteFriendsButtonContainerImage->GetObject().SetActive(!offersLogin);
  facebookLoginPanel->SetActive(true);
}

void LevelStartBanner::OnInviteFriendsButtonClicked() {
  Game::Common::Utils::Invite("LevelStartBanner");
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, ClickButtonNames::InviteFriends);
}

void LevelStartBanner::OnFacebookLoginButtonClicked() {
  auto& loggedIn = MarketingSDK::Authentication().OnLoginSuccessfully;
  loggedIn.Remove(this, &LevelStartBanner::OnLoginSuccessfully);  // left from a login that failed
  // Added before Login starts, so that a login that succeeds at once is heard too.
  loggedIn.Add(this, &LevelStartBanner::OnLoginSuccessfully);
  FacebookConnectionManager::Login("level_start_banner");
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelStartPopupBanner, ClickButtonNames::FacebookLogin);
}

void LevelStartBanner::OnLoginSuccessfully() {
  // One login is enough; the next click on the button registers again.
  MarketingSDK::Authentication().OnLoginSuccessfully.Remove(this, &LevelStartBanner::OnLoginSuccessfully);
  // The login panel no longer applies, but the friends are not there yet. The banner empties now
  // and is chosen anew in OnFriendsFetched.
  HideAllPanels();
  Changed.Raise();
  Signals::Get<LeaderboardFriendsFetched>().AddListener(this, &LevelStartBanner::OnFriendsFetched);
}

void LevelStartBanner::OnFriendsFetched() {
  // Removed before the update, so that later fetches do not rebuild the banner.
  Signals::Get<LeaderboardFriendsFetched>().RemoveListener(this, &LevelStartBanner::OnFriendsFetched);
  UpdateView(CurrentDifficulty());
}
