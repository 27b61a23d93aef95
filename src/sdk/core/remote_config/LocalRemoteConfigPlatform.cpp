/*
 * Supplies remote config from a local JSON file, with overrides that win over it. Each JSON value
 * becomes text, the form in which remote fields are read. `Initialize` sets the values at once but
 * posts the announcements to the main loop. `ReadFile` and `Parse` throw on bad input, whereas
 * `Read` logs the error and carries on.
 */
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"

#include "engine/objects/Routine.h"
#include "engine/storage/Files.h"
#include "sdk/core/util/SDKLog.h"

using Engine::Format;
using Engine::JsonValue;

// Converts a JSON value to remote config text. Settings that hold JSON may be written unquoted in the file.
std::string LocalRemoteConfigPlatform::TextOf(const JsonValue& value) {
  if (const std::string* text = value.AsText()) return *text;
  const auto isPlain = [](const JsonValue& item) { return !item.IsObject() && !item.IsList(); };
  // Only a list of plain items becomes comma-separated text: [2, 3] gives "2,3". An object, or a
  // list that contains objects or lists, stays JSON.
  if (!value.IsList() || !std::all_of(value.Items().begin(), value.Items().end(), isPlain)) return ToText(value);
  std::string list;
  for (const JsonValue& item : value.Items()) {
    // Compares addresses, not values, so that [2, 2] still gets its comma.
    if (&item != &value.Items().front()) list += ',';
    // Booleans in a list become digits: [true, 2] gives "1,2". The recursion ends here, because
    // the items are known to be plain.
    list += item.AsBool() ? (*item.AsBool() ? "1" : "0") : TextOf(item);
  }
  return list;
}

void LocalRemoteConfigPlatform::Initialize(const UnifiedConsentStatus&) {
  SetValues(Read());
  // Listeners are not yet registered while the managers are being created.
  Engine::PostToMain([platform = Engine::Ref<LocalRemoteConfigPlatform>(this)] {
    // The platform may have been destroyed before the posted action runs.
    if (!platform) return;
    platform->InitializeFinished();
    platform->UpdateIAPInfo();
    platform->RemoteFetched();
  });
}

RemoteConfigPlatformBase::Values LocalRemoteConfigPlatform::ReadFile(const std::filesystem::path& path) {
  const std::optional<std::string> text = Engine::Files::Read(path);
  if (!text) throw std::runtime_error("the file is missing");
  return Parse(*text);
}

RemoteConfigPlatformBase::Values LocalRemoteConfigPlatform::Parse(std::string_view json) {
  JsonValue object;
  std::string error;
  if (!Engine::ParseJson(json, object, error)) throw std::runtime_error(error);
  if (!object.IsObject()) throw std::runtime_error("it holds no object");
  Values values;
  // If a key occurs twice, the later value wins.
  for (const Engine::JsonMember& member : object.Object()) values.insert_or_assign(member.Name, TextOf(member.Value));
  return values;
}

RemoteConfigPlatformBase::Values LocalRemoteConfigPlatform::Read() const {
  Values values;
  try {
    // A missing file is normal and must not be logged as an error, so it is ruled out before
    // `ReadFile`, which would throw. If reading fails, `values` stays empty.
    if (std::filesystem::exists(_file)) values = ReadFile(_file);
  } catch (const std::exception& error) {
    SDKLog::Error(Format("The remote values in {0} are unreadable: {1}", _file.string(), error.what()));
  }
  // Outside the `try`, so the overrides apply even when the file is unreadable.
  for (const auto& [key, text] : Overrides) values.insert_or_assign(key, text);
  // An unknown key only causes a warning and stays in the result.
  for (const auto& [key, text] : values) {
    const auto isKnown = [&key = key](const RemoteField& field) { return key == field.Name; };
    if (std::none_of(PublicStaticFieldInfos.begin(), PublicStaticFieldInfos.end(), isKnown))
      SDKLog::Warning(Format("No remote setting is named {0}", key));
  }
  return values;
}
