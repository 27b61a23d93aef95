/*
 * Plays a social network from a file of people and a folder of pictures. The user's id lies in the
 * preferences, and together with a secret it forms the token. The secret is this device's own, or
 * that of another device whose code was typed in: UseDeviceCode holds it in memory, KeepTypedCode
 * saves it once the log-in has succeeded, and LogOut drops both.
 */
#include "social/network/LocalSocialNetwork.h"

#include <algorithm>

#include "engine/assets/AssetFile.h"
#include "engine/base/Folders.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/net/NetHost.h"
#include "engine/objects/Routine.h"
#include "engine/storage/Preferences.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
#include "social/network/SocialLoginPopup.h"

using Engine::Preferences;

namespace {

constexpr const char* UserKey = "SocialNetworkUser";
constexpr const char* PictureAddress = "https://people.knotwell.local/";
std::filesystem::path SocialFile(const std::string& name) { return Engine::AssetRoot() / "social" / name; }

// Proves who has logged in, as the password of a real social network would. Whoever runs a server knows the one that is
// used there.
struct SocialNetworkSave {
  static inline std::string Secret;
  static inline std::string TypedSecret;  // in its place until the log-out: that of another device's code
  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "*"}};
  BOOST_DESCRIBE_CLASS(SocialNetworkSave, (), (Secret, TypedSecret), (), ())
};
const SaveDefinitionClass<SocialNetworkSave> socialNetworkSaved(SaveFieldType::OfServer);

// Saves only when the text has changed, so callers may set the same value freely.
void SetSecret(std::string& secret, const std::string& text) {
  if (std::exchange(secret, text) != text) SaveManager::SaveClassAtFrameEnd<SocialNetworkSave>();
}

// A device code is the symbol of the person, the secret and a symbol that reveals typing errors.
constexpr std::string_view Symbols = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // none that looks like another
constexpr std::size_t SecretLength = 10;

std::string NewSecret() {
  std::string secret = Engine::RandomBytes(SecretLength);
  // A byte has 256 values and there are 32 symbols, so the remainder makes each symbol equally
  // likely.
  for (char& symbol : secret) symbol = Symbols[static_cast<unsigned char>(symbol) % Symbols.size()];
  return secret;
}

// Weighs the symbols' positions with 1, 3, 5 and so on: "AB" gives 0*1 + 1*3 = 3, which is D. Odd
// weights share no factor with 32, so one wrong symbol always changes the result. Expects symbols
// from Symbols only.
char CheckSymbol(std::string_view symbols) {
  std::size_t sum = 0, weight = 1;
  for (const char symbol : symbols) sum += std::exchange(weight, weight + 2) * Symbols.find(symbol);
  return Symbols[sum % Symbols.size()];
}

// Serves the people's pictures to the game's own HTTP client.
class PictureHost : public Engine::NetHost {
 public:
  void Answer(Engine::HttpRequest request, std::function<void(Engine::HttpAnswer)> answer) override {
    const std::string file = request.Address.substr(std::string_view(PictureAddress).size());
    // Only a bare file name is looked up. Anything with a slash gets the same 404 as a missing
    // picture.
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
  // A missing file counts as an empty list, without an error. Nobody can be found then, and
  // DeviceCode stays empty.
  const std::string text = Engine::ReadAssetFile(SocialFile("People.json")).value_or("[]");
  if (!Engine::ReadJson(text, _people, error)) Log::Error("social/People.json: {}", error);
  Engine::Http::Current().SetHost(PictureAddress, std::make_shared<PictureHost>());
}

void LocalSocialNetwork::LogIn(const Action<bool>& done) {
  // An empty id means that nobody was chosen. Otherwise the id is stored before `done` runs, so
  // the callback can already read UserId.
  const auto onChosen = [done](const std::string& id) {
    if (!id.empty()) Preferences::SetText(UserKey, id);
    done(!id.empty());
  };
  Signals::Get<RequestShowSocialLoginPopup>().Dispatch(
      std::make_shared<SocialLoginPopupProperties>(Action<std::string>(StaticOwner(), onChosen)));
}

// The device's own secret stays, so the same person gets the same token at the next log-in without
// a code.
void LocalSocialNetwork::LogOut() {
  Preferences::Delete(UserKey);
  SetSecret(SocialNetworkSave::TypedSecret, "");
  _typedSecret.clear();
}

// The order matters: a code just typed goes before a saved one, and both before the device's own
// secret, which is made when it is first needed.
const std::string& LocalSocialNetwork::Secret() const {
  if (!_typedSecret.empty()) return _typedSecret;
  if (!SocialNetworkSave::TypedSecret.empty()) return SocialNetworkSave::TypedSecret;
  if (SocialNetworkSave::Secret.empty()) SetSecret(SocialNetworkSave::Secret, NewSecret());
  return SocialNetworkSave::Secret;
}

void LocalSocialNetwork::KeepTypedCode() {
  if (HasTypedCode()) SetSecret(SocialNetworkSave::TypedSecret, std::exchange(_typedSecret, {}));
}

std::string LocalSocialNetwork::UserId() const { return Preferences::GetText(UserKey); }

// Person "7" gets "7_" and the secret. A device that took over a code thus has the same token as
// the device that showed it.
std::string LocalSocialNetwork::Token() const { return IsLoggedIn() ? UserId() + "_" + Secret() : ""; }

bool LocalSocialNetwork::HasOtherDevices() { return SaveManager::Transport != nullptr; }

std::string LocalSocialNetwork::DeviceCode() const {
  const auto person =
      std::find_if(_people.begin(), _people.end(), [this](const Person& each) { return each.id == UserId(); });
  // There is no code without a known user, without a way for saves to reach other devices, or with
  // a secret of another length, which UseDeviceCode could not split.
  if (person == _people.end() || Secret().size() != SecretLength || !HasOtherDevices()) return {};
  std::string code = Symbols[static_cast<std::size_t>(person - _people.begin())] + Secret();
  code += CheckSymbol(code);
  // 1 symbol for the person, 10 of the secret and 1 check symbol make 12, shown as three groups of
  // 4.
  return code.substr(0, 4) + "-" + code.substr(4, 4) + "-" + code.substr(8);
}

// Gives the id of the code's person, or an empty text if the code is not valid, in which case an
// earlier typed secret stays. Lower case is accepted, and dashes, spaces and other foreign
// characters are skipped.
std::string LocalSocialNetwork::UseDeviceCode(std::string_view code) {
  std::string symbols;
  for (const unsigned char typed : code)
    if (const char symbol = static_cast<char>(std::toupper(typed)); Symbols.find(symbol) != Symbols.npos)
      symbols += symbol;
  if (symbols.size() != SecretLength + 2 || CheckSymbol(symbols.substr(0, SecretLength + 1)) != symbols.back())
    return {};
  const std::size_t person = Symbols.find(symbols.front());
  // The check symbol can be right for a person that this game's file does not have.
  if (person >= _people.size()) return {};
  _typedSecret = symbols.substr(1, SecretLength);
  return _people[person].id;
}

void LocalSocialNetwork::Get(const std::string& query, const Action<std::string>& done) const {
  // The answer is worked out now and only handed over later, so a log-out in between does not
  // change it.
  Engine::PostToMain([answer = Answer(query), done] { done(answer); });
}

// "me" or an id gives that person's profile; with "?fields=friends" after it, the friends. An
// unknown person gives an empty text.
std::string LocalSocialNetwork::Answer(const std::string& query) const {
  const std::size_t question = query.find('?');
  const std::string who = query.substr(0, question), id = who == "me" ? UserId() : who;
  const auto person = std::find_if(_people.begin(), _people.end(), [&](const Person& each) { return each.id == id; });
  if (person == _people.end()) return {};
  // Without a question mark `question` is npos, which substr takes as a length but throws on as a
  // start. The minimum turns it into an empty rest.
  if (!query.substr(std::min(question, query.size())).starts_with("?fields=friends"))
    return Engine::WriteJson(DescribePerson(*person));
  FriendsData data{.id = id};
  // Everybody else in the file counts as a friend.
  for (const Person& each : _people)
    if (each.id != id) data.friends.data.push_back(DescribePerson(each));
  return Engine::WriteJson(data);
}
