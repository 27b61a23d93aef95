/*
 * Checks which help answers are open when the help is reached from the menu, through a contact
 * topic or through the help desk calls, and then how consent to data sharing is asked for and
 * changed. The help test reads the rows of the live popup, and each step starts from what the
 * previous one left. The consent test launches the whole game twice, with the saved answer as the
 * only link between the launches that it relies on.
 */
#include <cstdlib>

#include "engine/device/DeviceOverlay.h"
#include "engine/objects/Scenes.h"
#include "foundation/managers/GameStatus.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "support/LiveServer.h"
#include "support/ShowsScreen.h"
#include "ui/MenuFixture.h"
#include "ui/popups/HelpDeskContact.h"

namespace {

class HelpPopupTest : public MenuFixture {
 protected:
  // The names of the questions whose answers are open and can be seen.
  static std::string Answered() {
    const Object& rows = *UIFrameHelper::UIFrame->FindScreen("HelpPopup")->GetObject().Find("popup/content/view/rows");
    const Rect view = rows.Parent()->GetRect().WorldBounds();
    std::string names;
    // Names come in row order, each followed by a space, so tapping "moves" and then "clear" still
    // gives "clear moves ". An open answer counts only if its centre lies above view.y; one
    // scrolled out past the other edge would still be listed.
    for (int i = 0; i < rows.ChildCount(); ++i)
      if (const Object* answer = rows.Child(i).Find("answer"); answer && answer->IsActive())
        if (answer->GetRect().WorldBounds().Center().y > view.y) names += rows.Child(i).Name() + " ";
    return names;
  }
};

TEST_F(HelpPopupTest, TheHelpOpensTheAnswerThatIsAskedFor) {
  ShowsScreen("HelpPopup");
  Do("tap MenuPanel/options");
  ASSERT_TRUE(WaitFor("MainMenuOptionsPopup"));
  Do("tap links/support");
  ASSERT_TRUE(WaitFor("HelpPopup"));
  EXPECT_EQ(Answered(), "");
  Do("tap moves/head");
  Do("tap clear/head");
  EXPECT_EQ(Answered(), "clear moves ");
  Do("tap moves/head");
  EXPECT_EQ(Answered(), "clear ");

  // Expects the popup to be open or on its way, and leaves it closed, so each later call needs a
  // new request before it. The half second gives the popup time to close.
  const auto opens = [this](const std::string& answers) {
    EXPECT_TRUE(WaitFor("HelpPopup"));
    EXPECT_EQ(Answered(), answers);
    Do("tap HelpPopup/close");
    World->Run(0.5);
    EXPECT_FALSE(IsOpen("HelpPopup"));
  };
  opens("clear ");
  // Asking for one topic must also fold up "clear", which was still open when the popup was last
  // closed.
  ContactHelpDesk("endless-league-waiting-for-results");
  opens("league ");
  MarketingSDK::HelpDesk().ShowSingleFAQ("privacy");  // the last one
  opens("privacy ");
  MarketingSDK::HelpDesk().ShowFAQSection("game");
  opens("");
}

// A player in a country where the GDPR applies.
class ConsentFlowTest : public WholeGameTest {
 protected:
  // The base class is already built when this runs, so the locale counts for the game that Launch
  // starts afterwards. The destructor sets it back to "C", since the environment outlives the
  // test.
  ConsentFlowTest() { setenv("LC_ALL", "fr_FR.UTF-8", 1); }
  ~ConsentFlowTest() override { setenv("LC_ALL", "C", 1); }

  // Starts the game afresh at the loading scene. The server is made anew because it is tied to the
  // World handed to it. The caller still has to run the world to get any further.
  void Launch() {
    Kill();
    _server.emplace(*World);
    World->Get<Engine::DeviceOverlay>();
    Engine::Scenes::Load(Engine::Scenes::Loading);
  }

 private:
  std::optional<LiveServer> _server;
};

TEST_F(ConsentFlowTest, ThePlayerIsAskedOnceAndCanChangeTheAnswer) {
  Launch();
  World->Run(30);
  EXPECT_NE(GameStatus::CurrentGameState, GameState::Menu) << "the game waits for the answer";
  Do("tap choice2");
  ASSERT_TRUE(WaitFor(GameState::Menu));
  // Without saving first, the second launch would have no answer to find and would ask again.
  SaveManager::SaveAll();
  Launch();
  ASSERT_TRUE(WaitFor(GameState::Menu)) << "without a question";
  EXPECT_FALSE(DataCollectionManager::IsDataSharable());

  ASSERT_TRUE(WaitFor("MenuPanel"));
  MarketingSDK::HelpDesk().ShowSingleFAQ("privacy");
  ASSERT_TRUE(WaitFor("HelpPopup"));
  Do("tap privacy/answer/choice");
  World->Run(0.5);
  Do("tap choice1");
  EXPECT_TRUE(DataCollectionManager::IsDataSharable());
}

}  // namespace
