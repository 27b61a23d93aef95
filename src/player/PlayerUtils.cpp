/*
 * Changes and shows the player's name and sends invitations. A name goes to the save data and to
 * the Tallymetric service together, either at once or when the backend accepts it. An invitation
 * is a translated text with the best way into the game filled in, handed to the device's share
 * sheet.
 */
#include "player/PlayerUtils.h"

#include "engine/base/Text.h"
#include "engine/device/ShareSheet.h"
#include "engine/net/NetAddress.h"
#include "engine/text/Characters.h"
#include "engine/text/Terms.h"
#include "foundation/utils/Lists.h"
#include "foundation/utils/StaticOwner.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/AppTrackingManager.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/util/DeviceUtils.h"

namespace Game::Common::Utils {

namespace {

constexpr const char* BannedWordError = "1061";

// Both places are written here, so that the saved name and the one at Tallymetric stay the same.
void StoreUsername(const std::string& username) {
  GlobalSaveData::SetUsername(username);
  MarketingSDK::Tallymetric().SetUsername(username);
}

// Whether only this machine reaches a server at the address.
bool IsLocalhost(const std::string& address) {
  // An address that cannot be parsed gives the host of an empty NetAddress. Lower case lets
  // "LocalHost" match too.
  const std::string host = Engine::ToLower(Engine::NetAddress::Of(address).value_or(Engine::NetAddress()).Host);
  return host.starts_with("127.") || host == "localhost" || host == "0.0.0.0" || host == "::1" || host == "::";
}

}  // namespace

void SetUsername(const std::string& username, bool waitBackendResult, const Action<bool, bool>& result) {
  // Here the backend is told last and without a callback, so its refusal does not undo the stored
  // name.
  if (!waitBackendResult) {
    StoreUsername(username);
    result(true, false);
    MarketingSDK::BackendServiceManager().SetUsername(username);
    return;
  }
  // Captures copies, because the answer can come after the caller's arguments are gone. The name
  // is stored before `result` runs, so the callback already reads the new one.
  const auto answer = [username, result](bool success, const std::vector<std::string>& errorTypes, const std::string&) {
    if (success) StoreUsername(username);
    result(success, !success && Contains(errorTypes, BannedWordError));
  };
  MarketingSDK::BackendServiceManager().SetUsername(username, {StaticOwner(), answer});
}

std::string ShownUsername() {
  const std::string& name = GlobalSaveData::Username();
  return name.empty() ? Engine::Terms::Current().Text("Name/You") : name;
}

bool IsAppTestFlightOrEditor() { return DeviceUtils::StoreName == "TestFlight"; }

void Invite(const std::string& source) {
  const Engine::Terms& terms = Engine::Terms::Current();
  std::string link = MarketingSDK::AppTracking().GenerateInviteLink(source);
  const std::vector<BackendServer> servers = BackendServers::All();
  // Friends can join this server, but not the one inside the game.
  if (link.empty() && !servers.empty() && servers.front().keepsSaves && !IsLocalhost(servers.front().address))
    link = Engine::Replace(terms.Text("LinkShare/Server"), "{[ADDRESS]}", servers.front().address);
  // Without a link the placeholder becomes empty, and Trim removes the blanks this leaves at the
  // ends.
  const std::string message = Engine::Replace(terms.Text("LinkShare/Message"), "{[SHARE_LINK]}", link);
  Engine::ShareSheet::Current().Show(std::string(Engine::Trim(message)));
}

}  // namespace Game::Common::Utils
