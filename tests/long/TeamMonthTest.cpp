// A month in a team of the server that players have.
#include "engine/input/Seen.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/util/TimeManager.h"
#include "social/teams/TeamManager.h"
#include "social/teams/ui/TeamChatRequestHelpUIItem.h"
#include "support/LiveServer.h"
#include "support/WholeGameTest.h"

namespace {

class TeamMonthTest : public WholeGameTest {
 protected:
  // Also called after Kill, when emplace replaces the server of the old World by one for the new.
  // It comes before Begin, so that the game finds it from its start.
  void Start() {
    Server.emplace(*World);
    ASSERT_TRUE(Begin());
    World->Run(2);
  }
  // Popups of the events may cover the page.
  static void Click(const char* button) { Engine::FindActive(button).at(0)->Get<GenericButton>()->Click(); }
  void OpenTeamPage() {
    Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(3, true);
    World->Run(2);
  }
  // Gives a life to everybody who needs one, and returns to how many.
  int Help() {
    int helps = 0;
    for (const auto& row : Engine::FindActive("chat/messages").at(0)->GetAllInChildren<TeamChatRequestHelpUIItem>()) {
      const auto request = std::static_pointer_cast<TeamChatRequestHelpMessage>(row->GetTeamChatMessage());
      if (!row->GetObject().IsActive() || request->IsRequestSentByMe() || request->IsHelpedByMeAlready()) continue;
      // Read again before each click, since each single help has to pay 5 gold.
      const int gold = GlobalSaveData::PlayerGold();
      row->helpButton->Click();
      World->Run(1);
      EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 5);
      ++helps;
    }
    return helps;
  }
  int CollectLives() {
    int lives = 0;
    Do("debug lives 0");
    // Lives are at 0 and the last one counts as gained just now, so that new ones come from the
    // mates and not from the time away.
    PlayerHealthSaveData::PlayerHealthLastGained = TimeManager::GetSystemTime();
    Signals::Get<RequestShowTeamFreeLivesPopup>().Dispatch();
    World->Run(1);
    for (; !Engine::FindActive("FreeLifeRow").empty() && lives < 5; ++lives) {
      Click("FreeLifeRow/add");
      World->Run(0.5);
    }
    // The popup may have closed itself after the last life.
    if (IsOpen("TeamFreeLivesPopup")) Click("TeamFreeLivesPopup/close");
    return lives;
  }

  std::optional<LiveServer> Server;
};

TEST_F(TeamMonthTest, MatesAskAnswerAndHelpEveryDay) {
  Start();
  Do("debug level 99");
  GlobalSaveData::IncrementLevel();  // of which the server hears
  OpenTeamPage();
  Do("tap join/button");
  Do("tap TeamRow/look");
  Do("tap buttons/join/button");
  Do("tap UsernamePopup/confirm");
  World->Run(3);

  std::string teamId;  // from the second day at the latest, if somebody had to let the player in
  int helps = 0, lives = 0, texts = 0, requests = 0;
  for (int day = 1; day <= 30; ++day) {
    Do("away 80000");
    // On days 10, 20 and 30 the game is killed and started anew, and must still know the team.
    if (day % 10 == 0) {
      Kill();
      Start();
    } else {
      World->Run(3);
    }
    OpenTeamPage();
    ASSERT_TRUE(TeamManager::MyPlayerTeamData()) << "day " << day;
    if (teamId.empty()) teamId = TeamManager::MyPlayerTeamData()->teamId;
    EXPECT_EQ(TeamManager::MyPlayerTeamData()->teamId, teamId);
    // Counts what the chat holds on each day, so a message that stays is counted again.
    for (const auto& message : TeamManager::Instance()->TeamChatMessages())
      texts += message->teamChatMessageType == TeamChatMessageType::Standard;
    helps += Help();
    lives += CollectLives();
    // A day without a possible request is skipped here but fails the test in the end, which
    // demands 30 requests in 30 days.
    if (!TeamManager::Instance()->CanRequestHelp()) continue;
    Click("bottom/lives");
    World->Run(1);
    ++requests;
    EXPECT_FALSE(TeamManager::Instance()->CanRequestHelp()) << "day " << day;
  }
  std::cout << Engine::Format("{} helps, {} lives, {} texts, {} requests\n", helps, lives, texts, requests);
  // On average that is one help, one life and two texts a day; single days may bring none.
  EXPECT_GE(helps, 30);
  EXPECT_GE(lives, 30);
  EXPECT_GE(texts, 60);
  EXPECT_EQ(requests, 30);
}

}  // namespace
