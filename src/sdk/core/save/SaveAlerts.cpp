/*
 * Shows the alerts for saves that cannot be opened or written. StartFails offers another try or
 * quitting and, if the key is lost, a new game, for which SetSavesAside first moves the old files
 * away. All choices but quitting lead back to the caller through `tryAgain`.
 */
#include "sdk/core/save/SaveAlerts.h"

#include "engine/base/Log.h"
#include "engine/device/Alert.h"
#include "engine/device/Application.h"
#include "engine/storage/Files.h"
#include "engine/storage/RecordStoreFile.h"

using Engine::Alert;
using Engine::Format;

namespace {

// Moves saves that no key decrypts into a new folder, where they stay untouched in case their key is found.
std::filesystem::path SetSavesAside() {
  const std::filesystem::path root = Engine::DataRoot();
  std::filesystem::path folder;
  // Finds the first free number: if unreadable-1 exists, the folder becomes unreadable-2, so saves
  // set aside earlier are not mixed with these.
  for (int number = 1; folder.empty() || exists(folder); ++number) folder = root / Format("unreadable-{}", number);
  create_directory(folder);
  const std::filesystem::directory_iterator entries(root);
  // The entries are copied to a vector first, because renaming files while the iterator runs could
  // make it skip or repeat some.
  for (const std::filesystem::path& path : std::vector<std::filesystem::path>(begin(entries), end(entries))) {
    const std::string name = path.filename().string();
    // Other entries stay where they are, among them the new folder itself, which lies in the same
    // root.
    if (name == "players" || name.starts_with("saves.")) rename(path, folder / name);
  }
  return folder;
}

// The system's words and the file, without the name of the exception.
std::string Describe(const std::exception& reason) {
  // Exceptions of other types are described by their own text.
  const auto* error = dynamic_cast<const std::filesystem::filesystem_error*>(&reason);
  return error ? Format("{}: {}", error->code().message(), error->path1().string()) : reason.what();
}

}  // namespace

void SaveAlerts::StartFails(const std::exception& reason, const Engine::Action<>& tryAgain) {
  const std::string folder = Engine::DataRoot().string();
  std::vector<Alert::Choice> choices{{"Try again", tryAgain}, {"Quit", [] { Engine::Application::Current().Quit(); }}};
  std::string text =
      Format("{}\n\nFree some disk space, or make sure that you may write to the folder {}.", Describe(reason), folder);
  // A lost key is not mended by free space, so this case gets its own text and a third choice.
  if (dynamic_cast<const Engine::LostKeyError*>(&reason)) {
    text = Format(
        "The file saves.key in the folder {} is missing or damaged. Put it back from a backup.\n\n"
        "Or start a new game. Your old progress then stays in a folder of its own.",
        folder);
    // Captures `tryAgain` by value, since the player chooses after this function has returned. The
    // old saves must be moved before the new try, which would otherwise meet the same unreadable
    // files.
    choices.push_back({"New game", Engine::Action<>(&Alert::Current(), [tryAgain] {
                         Engine::Guarded(
                             [] { Engine::Log::Info("The old saves are in {}", SetSavesAside().string()); });
                         tryAgain();
                       })});
  }
  Alert::Current().Show({"Your progress cannot be opened", std::move(text), std::move(choices)});
}

void SaveAlerts::SavingFails() {
  Alert::Current().Show({"Your progress cannot be saved",
                         Format("Please free some disk space, or make sure that you may write to the folder {}.\n\n"
                                "The game keeps trying. If you quit before it succeeds, you lose what you play now.",
                                Engine::DataRoot().string()),
                         {{"OK", {}}}});
}
