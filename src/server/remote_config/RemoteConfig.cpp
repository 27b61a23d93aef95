// Remote config: values that replace the game's own settings at its next start.
#include "engine/data/Record.h"
#include "server/core/Operation.h"

namespace Server {

namespace {

struct RemoteSetting {  // by the name of the setting
  static constexpr auto Table = "remote_settings";
  std::string Text;
  BOOST_DESCRIBE_CLASS(RemoteSetting, (), (Text), (), ())
};

const Endpoint RemoteConfig("GET", "/remote-config", [](Call& call, const Engine::HttpRequest&) {
  Engine::JsonValue::Members values;
  for (const auto& [name, setting] : call.Records.List<RemoteSetting>()) values.push_back({name, setting.Text});
  return JsonAnswer(200, std::move(values));
});

const DebugCommand SetRemote("remote", "remote SETTING [VALUE]", [](Backend&, Call& call, const std::string& text) {
  const std::size_t space = text.find(' ');
  if (space == text.npos)
    call.Records.Remove<RemoteSetting>(text);
  else
    call.Records.Put(text.substr(0, space), RemoteSetting{text.substr(space + 1)});
});

}  // namespace

}  // namespace Server
