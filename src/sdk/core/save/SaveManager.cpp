#include "sdk/core/save/SaveManager.h"

#include <limits>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/RecordStorePlayer.h"
#include "engine/objects/Objects.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"

namespace {

// Comes after every other component, so that what they do on their way out is saved too.
class SaverOnLeaving : public Engine::Component {
 public:
  static constexpr int Order = std::numeric_limits<int>::max();

  void OnPaused(bool isPaused) override {
    if (isPaused) Leave();
  }
  void OnFocusChanged(bool hasFocus) override {
    if (!hasFocus) Leave();
  }
  void OnQuit() override { Leave(); }

 private:
  static void Leave() {
    TimeManager::NoteLeaving();
    SaveManager::SaveAll();
  }
};

std::string KeyOf(const SaveClassRecord& record, const Engine::RecordMember& field) {
  return Engine::Format("{}.{}", record.Name, field.JsonName);
}

void Read(const SaveClassRecord& record, const Engine::RecordMember& field, const std::string& text) {
  std::string error;
  Engine::JsonValue value;
  if (Engine::ParseJson(text, value, error)) {
    try {
      Engine::JsonReader reader;
      field.Type->Replace(value, field.In(), reader);
      return;
    } catch (const std::exception& wrong) {
      error = wrong.what();
    }
  }
  SDKLog::Error(Engine::Format("The saved {0} is unreadable and begins anew: {1}", KeyOf(record, field), error));
}

// The open stores of one run.
class Stores : public Engine::Service {
 public:
  explicit Stores(Engine::Loop& loop) : Service(loop) {
    loop.In(Engine::Phase::FrameEnd).Add(this, &Stores::SaveWaiting);
  }

  void Open() {
    if (_device) SaveAll();
    _player.reset();
    _device.reset();
    try {
      const std::filesystem::path key = Engine::DataRoot() / "saves.key";
      _device = std::make_unique<Engine::RecordStore>(Engine::DataRoot() / "saves.db", key);
      _player =
          std::make_unique<Engine::PlayerRecordStore>(Engine::DataRoot() / "players", key, UserUtils::ConstantUserId(),
                                                      SaveManager::Transport ? SaveManager::Transport() : nullptr);
      _player->ChangedElsewhere.Add(this, [] { SaveManager::OnChangedElsewhere.Raise(); });
      LoadAll();
    } catch (const std::exception& error) {
      SDKLog::Error(Engine::Format("The saves cannot be opened; this run will not be saved: {0}", error.what()));
      _player.reset();
      _device.reset();
    }
    if (!_saver) _saver = &Engine::Object::New("SaveManager", &Engine::Objects::Current().Root()).Add<SaverOnLeaving>();
  }

  // False when it cannot be written.
  bool Save(const SaveClassRecord& record, const std::vector<std::string>* names = nullptr) {
    if (!_player) return false;
    Engine::StoredRecord local, synced;
    for (const Engine::RecordMember& field : record.Fields().Members) {
      if (names && std::find(names->begin(), names->end(), field.Name) == names->end()) continue;
      (record.IsSynced(field) ? synced : local)[field.JsonName] = ToText(Engine::WriteValue(*field.Type, field.In()));
    }
    if (!local.empty()) _device->Save(record.Key, std::move(local));
    if (!synced.empty()) _player->Save(record.Key, std::move(synced));
    return true;
  }

  void SaveAll() {
    if (!_player) return;
    for (const SaveClassRecord& record : SaveClasses::All()) Engine::Guarded([&] { Save(record); });
    _waiting.clear();
    _device->Flush();
    _player->Flush();
  }

  void SaveLater(std::type_index type) { _waiting.insert(type); }

  void Restore(const Engine::Action<bool>& done) {
    if (!_player) return Engine::PostToMain([done] { done(false); });
    SaveAll();
    _player->Restore({this, [this, done](bool isDifferent) {
                        if (isDifferent) TakeOver();
                        done(isDifferent);
                      }});
  }

 private:
  void LoadAll() {
    for (const SaveClassRecord& record : SaveClasses::All()) {
      record.RestoreDefaults();
      const Engine::StoredRecord local = _device->Load(record.Key), synced = _player->Load(record.Key);
      for (const Engine::RecordMember& field : record.Fields().Members) {
        const Engine::StoredRecord& stored = record.IsSynced(field) ? synced : local;
        if (const auto found = stored.find(field.JsonName); found != stored.end()) Read(record, field, found->second);
      }
    }
  }

  void TakeOver() {
    LoadAll();
    for (const SaveClassRecord& record : SaveClasses::All())
      if (record.OnRestored) Engine::Guarded(record.OnRestored);
  }

  void SaveWaiting() {
    for (const std::type_index type : std::exchange(_waiting, {})) Save(SaveClasses::Of(type));
  }

  std::unique_ptr<Engine::RecordStore> _device;
  std::unique_ptr<Engine::PlayerRecordStore> _player;
  std::set<std::type_index> _waiting;
  Engine::Ref<SaverOnLeaving> _saver;
};

Stores& Current() { return Engine::Loop::Of<Stores>(); }

}  // namespace

void SaveManager::Start() { Current().Open(); }

void SaveManager::SaveClass(std::type_index type) { Current().Save(SaveClasses::Of(type)); }

void SaveManager::SaveClassAtFrameEnd(std::type_index type) { Current().SaveLater(type); }

void SaveManager::SaveField(std::type_index type, const std::vector<std::string>& names) {
  const SaveClassRecord& record = SaveClasses::Of(type);
  if (!Current().Save(record, &names)) return;
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
  SDKLog::Info(Engine::Format("Saved field at {0}. Field names : {1}", record.Name, list));
}

void SaveManager::SaveAll() { Current().SaveAll(); }

void SaveManager::Restore(const Engine::Action<bool>& done) { Current().Restore(done); }
