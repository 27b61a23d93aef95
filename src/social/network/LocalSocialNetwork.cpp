#include "social/network/LocalSocialNetwork.h"

#include <algorithm>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/net/NetHost.h"
#include "engine/objects/Routine.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
#include "social/network/SocialLoginPopup.h"

using Engine::Preferences;

namespace {

constexpr const char *UserKey = "SocialNetworkUser", *SecretKey = "SocialNetworkSecret";
constexpr const char* PictureAddress = "https://people.knotwell.local/";
std::filesystem::path SocialFile(const std::string& name) { return Engine::AssetRoot() / "social" / name; }

// Serves the people's pictures to the game's own HTTP client.
class PictureHost : public Engine::NetHost {
 public:
  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
    const std::string file = request.Address.substr(std::string_view(PictureAddress).size());
    const bool isName = file.find_first_of("/\\") == std::string::npos;
    const auto picture = isName ? Engine::ReadAssetFile(SocialFile(file)) : std::nullopt;
    answer({.Status = picture ? 200 : 404, .Body = picture.value_or("")});
  }
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                              std::shared_ptr<Engine::SocketPeer>) override {
    return nullptr;
  }
};

Friend DescribePerson(const LocalSocialNetwork::Person& person) {
  return {person.id, person.name, {{.height = 160, .url = PictureAddress + person.id + ".jpg", .width = 160}}};
}

}  // namespace

LocalSocialNetwork::LocalSocialNetwork(Engine::Loop& loop) : Service(loop) {
  std::string error;
  const std::string text = Engine::ReadAssetFile(SocialFile("People.json")).value_or("[]");
  if (!Engine::ReadJson(text, _people, error)) Log::Error("social/People.json: {}", error);
  Engine::Http::Current().SetHost(PictureAddress, std::make_shared<PictureHost>());
}

void LocalSocialNetwork::LogIn(const Action<bool>& done) {
  const auto onChosen = [done](const std::string& id) {
    if (!id.empty()) Preferences::SetText(UserKey, id);
    if (!id.empty() && !Preferences::Has(SecretKey))
      Preferences::SetText(SecretKey, Engine::ToHex(Engine::RandomBytes(16)));
    done(!id.empty());
  };
  static const Tracked owner;
  Signals::Get<RequestShowSocialLoginPopup>().Dispatch(
      std::make_shared<SocialLoginPopupProperties>(Action<std::string>(&owner, onChosen)));
}

void LocalSocialNetwork::LogOut() { Preferences::Delete(UserKey); }

std::string LocalSocialNetwork::UserId() const { return Preferences::GetText(UserKey); }

std::string LocalSocialNetwork::Token() const {
  return IsLoggedIn() ? UserId() + "_" + Preferences::GetText(SecretKey) : "";
}

void LocalSocialNetwork::Get(const std::string& query, const Action<std::string>& done) const {
  Engine::PostToMain([answer = Answer(query), done] { done(answer); });
}

std::string LocalSocialNetwork::Answer(const std::string& query) const {
  const std::size_t question = query.find('?');
  const std::string who = query.substr(0, question), id = who == "me" ? UserId() : who;
  const auto person = std::find_if(_people.begin(), _people.end(), [&](const Person& each) { return each.id == id; });
  if (person == _people.end()) return {};
  if (!query.substr(std::min(question, query.size())).starts_with("?fields=friends"))
    return Engine::WriteJson(DescribePerson(*person));
  FriendsData data{.id = id};
  for (const Person& each : _people)
    if (each.id != id) data.friends.data.push_back(DescribePerson(each));
  return Engine::WriteJson(data);
}
