/*
 * Passes the static calls of SaveManager on to the SaveStores of the running loop, which do the
 * loading and writing. Start adds a component that saves when the game is left, then opens the
 * stores, and turns a failure into an alert with a way to try again. SaveTransaction is
 * implemented here too, since it works on the same stores.
 */
#include "sdk/core/save/SaveManager.h"

#include <limits>

#include "engine/objects/Objects.h"
#include "sdk/core/save/SaveAlerts.h"
#include "sdk/core/save/SaveStores.h"
#include "sdk/core/save/SaveTransaction.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/TimeManager.h"

namespace {

// Saves on pause, focus loss and quit. It runs last, so that other components' final changes are saved too.
class SaverOnLeaving : public Engine::Component {
 public:
  static constexpr int Order = std::numeric_limits<int>::max();

  void OnPaused(bool isPaused) override {
    if (isPaused) Leave();
  }
  void OnFocusChanged(bool hasFocus) override {
    // One departure can bring several of these calls, for example loss of focus and then quitting,
    // so Leave has to bear being repeated.
    if (!hasFocus) Leave();
  }
  void OnQuit() override { Leave(); }

 private:
  static void Leave() {
    // Comes before saving, so that whatever it changes in a save class is still written.
    TimeManager::NoteLeaving();
    SaveManager::SaveAll();
  }
};

SaveStores& Current() { return Engine::Loop::Of<SaveStores>(); }

struct Saver : Engine::Service {
  explicit Saver(Engine::Loop& loop) : Service(loop) {
    Engine::Object::New("SaveManager", &Engine::Objects::Current().Root()).Add<SaverOnLeaving>();
  }
};

}  // namespace

bool SaveManager::Start(const Engine::Action<>& tryAgain) {
  // Called for the constructor of Saver, which adds the component; the result is not needed.
  Engine::Loop::Of<Saver>();
  try {
    Current().Open();
    return true;
  } catch (const std::exception& error) {
    SDKLog::Error(Engine::Format("The saves cannot be opened: {0}", error.what()));
    // The default retry calls Start without an argument, so a further failure shows the alert
    // again with the same default.
    SaveAlerts::StartFails(error, tryAgain ? tryAgain : Engine::Action<>([] { Start(); }));
    return false;
  }
}

const std::string& SaveManager::Player() { return Current().Player(); }

// The player must be chosen before Start, which opens the stores for him. If that fails, Start
// itself shows the alert.
void SaveManager::SwitchPlayer(const std::string& id) {
  Current().ChoosePlayer(id);
  Start();
}

void SaveManager::EnterServer(const std::string& address) { Current().EnterServer(address); }

const std::string& SaveManager::Server() { return Current().Server(); }

void SaveManager::Import(std::type_index type, const Engine::JsonValue& fields) {
  Current().Import(SaveClasses::Of(type), fields);
}

// The class first joins those waiting for the end of the frame, then all of them are written at
// once.
void SaveManager::SaveClass(std::type_index type) {
  Current().SaveLater(type, {});
  Current().SaveWaiting();
}

void SaveManager::SaveClassAtFrameEnd(std::type_index type, const Engine::Action<>& done) {
  Current().SaveLater(type, done);
}

void SaveManager::SaveField(std::type_index type, const std::vector<std::string>& names) {
  const SaveClassRecord& record = SaveClasses::Of(type);
  // Without a save there is no log line either.
  if (!Current().SaveFields(record, names)) return;
  std::string list;
  for (const std::string& name : names) list += (list.empty() ? "" : ", ") + name;
  SDKLog::Info(Engine::Format("Saved field at {0}. Field names : {1}", record.Name, list));
}

void SaveManager::SaveAll() { Current().SaveAll(); }

bool SaveManager::IsSafe() {
  // The wait must come first, because the outcome of writes still under way is not known. Stores
  // that are not open count as unsafe.
  Current().WaitForSaves();
  return Current().IsOpen() && !Current().HasFailed();
}

void SaveManager::Restore(const Engine::Action<bool>& done, const std::function<bool()>& isWelcome) {
  Current().Restore(done, isWelcome);
}

void SaveManager::CheckElsewhere() { Current().CheckElsewhere(); }

bool SaveManager::IsCheckingElsewhere() { return Current().IsCheckingElsewhere(); }

// The transaction lasts as long as the object, from this call to the destructor.
SaveTransaction::SaveTransaction() { Current().BeginTransaction(); }

SaveTransaction::~SaveTransaction() {
  // An exception that left a destructor would end the program, so the call is wrapped.
  Engine::Guarded([] { Current().EndTransaction(); });
}
