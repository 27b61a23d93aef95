/*
 * Checks which panel the banner of the level start popup shows and what a tap on it does. Fake
 * events take the place of the game's own, so a test decides by a flag whether the player has
 * joined and sees the clicks that arrive. The popup has to be opened from the menu first; after
 * that Shown() refreshes the banner and names the panel in view. Leaderboards depend on the flag
 * in the fake event, join offers on the saved joined state, and the first test changes the two
 * separately.
 */
#include <string>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "events/framework/BannerEvents.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/EventTypes.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/enums/LevelDifficulty.h"
#include "ui/LevelFlowFixture.h"
#include "ui/level/banner/LevelStartBanner.h"

namespace {

// Plays both roles an event can have in the banner: offering to join and showing a leaderboard.
struct FakeBannerEvent : Tracked, IBannerJoinEvent, IBannerLeaderboardEvent {
  FakeBannerEvent(BannerLeaderboardPanelType type, KnotwellEventType joinType) : Type(type), JoinType(joinType) {}
  void Register() {
    BannerEvents::RegisterLeaderboard(*this);
    // An event with type None has a leaderboard but no join offer, as Badges below.
    if (JoinType != KnotwellEventType::None) BannerEvents::RegisterJoinEvent(JoinType, *this);
  }
  bool ShouldCloseLevelStartPopupAfterJoinClickAtBannerJoin() override { return false; }
  bool CanShowInBannerJoinEventPanel() override { return true; }
  void OnJoinButtonClicked(const Action<>& onComplete) override {
    // Joined is set before the callback, because the callback may refresh the banner, which then
    // asks whether the leaderboard can be shown.
    IsJoined = true;
    onComplete();
  }
  bool CanShowInBannerLeaderboardPanel() override { return IsJoined; }
  void OnBannerClicked() override { ++Clicks; }
  BannerLeaderboardPanelType GetBannerLeaderboardPanelType() override { return Type; }
  std::vector<BannerLeaderboardPlayerData> GetPlayerDatas() override { return Rows; }
  // The title is the name of the type, so the text on the panel tells which event was chosen.
  std::string GetTitle() override { return std::string(Engine::EnumName(Type)); }

  BannerLeaderboardPanelType Type;
  KnotwellEventType JoinType;
  bool IsJoined = true;
  int Clicks = 0;
  // Four rows leave the fifth place of the board empty. The last value of the second row marks the
  // player's own.
  std::vector<BannerLeaderboardPlayerData> Rows{
      {"Mathild", 120, 1}, {"Müllerin", 80, 2, true}, {"Bo", 7, 3}, {"Wilhelmina", 5, 4}};
};

class LevelStartBannerTest : public LevelFlowFixture {
 protected:
  void SetUp() override {
    LevelFlowFixture::SetUp();
    // They take the places of the game's own events, which have registered by now.
    for (FakeBannerEvent* event : {&Voyage, &Race, &Badges}) event->Register();
  }

  // The view is updated first, so a changed flag or config takes effect. The popup must exist by
  // then.
  static std::string Shown() {
    Part(StartPopup, "popup/content/banner").Get<LevelStartBanner>()->UpdateView(LevelDifficulty::N);
    if (Shows(StartPopup, "banner/panels/social")) return "social";
    if (Shows(StartPopup, "banner/panels/join")) return "join " + TextOf(StartPopup, "banner/panels/join/title");
    return Shows(StartPopup, "banner/panels/leaderboard") ? TextOf(StartPopup, "banner/panels/leaderboard/title")
                                                          : "nothing";
  }

  FakeBannerEvent Voyage{BannerLeaderboardPanelType::WinStreakEvent, KnotwellEventType::WinStreakEvent};
  FakeBannerEvent Race{BannerLeaderboardPanelType::LevelRaceEvent, KnotwellEventType::LevelRaceEvent};
  FakeBannerEvent Badges{BannerLeaderboardPanelType::BadgeRaceEvent, KnotwellEventType::None};
};

// Each step removes the reason for the panel before, so the order of the rules is checked too.
TEST_F(LevelStartBannerTest, TheFirstMatchingRuleChoosesThePanel) {
  // Registered last, yet it comes before the join offers and after the other two leaderboards: the
  // rules set the order, not the registration.
  FakeBannerEvent rush(BannerLeaderboardPanelType::RushEvent, KnotwellEventType::RushEvent);
  rush.Register();
  // Ends the join offer of an event. The fakes are willing to offer it at any time, so the saved
  // state alone takes it away.
  const auto joinedToday = [](KnotwellEventType type) { EventSystemSaveData::SetHasJoined(type, true); };
  RemoteConfigs::FbLoginBannerForceShow = true;
  Tap("MenuPanel/play");
  EXPECT_EQ(Shown(), "social");
  RemoteConfigs::FbLoginBannerForceShow = false;
  EXPECT_EQ(Shown(), "WinStreakEvent");
  Voyage.IsJoined = false;
  EXPECT_EQ(Shown(), "LevelRaceEvent");
  Race.IsJoined = false;
  EXPECT_EQ(Shown(), "RushEvent");
  rush.IsJoined = false;
  EXPECT_EQ(Shown(), "join Blaster Rush");
  Look("banner-join", 0);
  joinedToday(KnotwellEventType::RushEvent);
  EXPECT_EQ(Shown(), "join Streak Voyage");
  joinedToday(KnotwellEventType::WinStreakEvent);
  EXPECT_EQ(Shown(), "join Level Race");
  joinedToday(KnotwellEventType::LevelRaceEvent);
  EXPECT_EQ(Shown(), "BadgeRaceEvent");
  // The login panel appears a second time, now as the last choice instead of the forced first one.
  Badges.IsJoined = false;
  EXPECT_EQ(Shown(), "social");
  // Measured while a panel is still shown, to compare with the popup without one.
  const float height = Part(StartPopup, "popup").GetRect().Height();
  RemoteConfigs::FbLoginBannerMinLevel = 14;
  EXPECT_EQ(Shown(), "nothing");
  EXPECT_LT(Part(StartPopup, "popup").GetRect().Height(), height) << "an empty banner leaves no gap";
}

TEST_F(LevelStartBannerTest, JoiningShowsTheLeaderboardWhichHandsOverToItsEvent) {
  // With both unjoined the offer is for Voyage, and Badges has to wait although its board is
  // ready, since join offers come first.
  Voyage.IsJoined = Race.IsJoined = false;
  Tap("MenuPanel/play");
  Tap("join/frame/button");
  Look("banner-board", 0);
  const std::string players = "banner/panels/leaderboard/players/";
  EXPECT_EQ(TextOf(StartPopup, players + "1/name"), "Mathild");
  // Names are cut after seven letters, so Mathild stays whole. Letters are counted, not bytes: the
  // ü takes two in UTF-8, and seven bytes would end at Müller.
  EXPECT_EQ(TextOf(StartPopup, players + "2/name"), "Mülleri...");
  EXPECT_TRUE(Shows(StartPopup, players + "2/own"));
  EXPECT_FALSE(Shows(StartPopup, players + "5"));
  // A tap on any row counts as a tap on the banner: the event is told once and the popup makes
  // room for it.
  Tap("players/3");
  EXPECT_EQ(Voyage.Clicks, 1);
  EXPECT_FALSE(IsOpen(StartPopup));
}

}  // namespace
