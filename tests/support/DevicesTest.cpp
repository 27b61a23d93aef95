/*
 * Switches one test between several devices and servers. StartOn closes the running game, moves to
 * the device's data folder and starts the game again there, while SetOnline decides whether a real
 * server on its stored records or one that is down answers an address. The remaining methods go
 * through the social login and its popups as a player would. World must be running before they are
 * used, so a start comes first.
 */
#include "support/DevicesTest.h"

#include "app/game/ChooseServer.h"
#include "engine/text/Label.h"
#include "server/core/Identity.h"
#include "server/core/Store.h"
#include "social/network/FacebookConnectionManager.h"
#include "social/network/LocalSocialNetwork.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/framework/UIScreen.h"

namespace {

// Without a seed of its own, every server of a test would give the same ids to its players.
void SeedServer(const std::filesystem::path& folder, const std::string& name) {
  // An existing folder keeps its identity, so a device that starts again finds the same server.
  if (exists(folder)) return;
  Server::Store records(folder / "server.db");
  Server::Identity identity = IdentityOf(records);
  // Dropping 8 bits of a 64-bit hash leaves a value below 2^56, which fits the signed seed without
  // becoming negative.
  identity.Seed = static_cast<std::int64_t>(std::hash<std::string>()(name) >> 8);
  records.Put("", identity);
}

}  // namespace

std::filesystem::path DevicesTest::FolderOf(const std::string& server) const {
  // Depends on the current data root, so StartOn must set the root before it asks for this folder.
  if (server == Home) return Engine::DataRoot() / "server";
  return _root / (server == Address ? "server" : "server of a friend");
}

bool DevicesTest::StartOn(const std::string& server, const std::string& device, bool isOnline) {
  // The old game is destroyed while its own folder is still the data root.
  World.reset();
  Engine::SetDataRoot(_root / device);
  World.emplace();
  Kill();
  // The server inside a game is seeded by the device's name, as each device has its own.
  if (server == FriendsAddress || server == Home) SeedServer(FolderOf(server), server == Home ? device : server);
  ChooseServer(*World, server);
  if (server == Address || server == FriendsAddress) SetOnline(server, isOnline);
  if (!Begin()) return false;
  Exchange();
  return true;
}

void DevicesTest::SetOnline(const std::string& server, bool isOnline) {
  std::shared_ptr<Engine::NetHost> host;
  if (isOnline) {
    const auto backend = std::make_shared<Server::Host>(FolderOf(server));
    // The exchange empties FirstFault, so only the next server that goes online gets the fault.
    if (!FirstFault.empty()) backend->RunCommand("answer " + std::exchange(FirstFault, {}));
    host = backend;
  } else {
    const auto offline = std::make_shared<FakeServer>();
    offline->IsDown = true;
    host = offline;
  }
  Engine::Http::Current().SetHost(server, host);
}

void DevicesTest::LogIn(const std::string& code) {
  FacebookConnectionManager::Login("test");
  ASSERT_TRUE(WaitFor("SocialLoginPopup"));
  // Codes that begin with "person" name an entry to tap; others are typed into the field for
  // device codes.
  if (code.starts_with("person")) return Do("tap " + code);
  Do("tap device/field");
  Do("type " + code);
  Do("key enter");
  Do("tap device/go");
}

std::string DevicesTest::LogInForCode() {
  LogIn();
  EXPECT_TRUE(WaitFor("ConnectionStatusInformationPopup"));
  Exchange();
  return DeviceCode();
}

std::string DevicesTest::DeviceCode() { return LocalSocialNetwork::Current().DeviceCode(); }

void DevicesTest::LogOut() {
  FacebookConnectionManager::Logout();
  World->Run(1);
}

void DevicesTest::AnswerQuestion(const std::vector<int>& levels, const char* answer, float secondsAfterwards) {
  ASSERT_TRUE(WaitFor("ConfirmationPopup"));
  const Object& popup = Ref<UIScreen>(UIFrameHelper::UIFrame->FindScreen("ConfirmationPopup"))->GetObject();
  const std::string text = Ref<Object>(popup.Find("popup/content/text"))->Get<Engine::Label>()->text;
  for (const int level : levels) EXPECT_THAT(text, testing::HasSubstr(Format("level {}", level)));
  Do(Format("tap ConfirmationPopup/{}", answer));
  World->Run(secondsAfterwards);
}
