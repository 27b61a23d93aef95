/*
 * Checks how random numbers and lists of names become names for bots. Most tests replay chosen
 * draws through the random source, so that each choice on the way to a name can be predicted,
 * while one test uses free draws on the shipped lists and checks only the length. The last test
 * swaps the asset folder for a temporary one and has to put it back, since the names read from it
 * are shared.
 */
#include <fstream>

#include "engine/base/Folders.h"
#include "engine/base/Random.h"
#include "engine/text/Characters.h"
#include "foundation/profiles/BotManager.h"
#include "foundation/profiles/BotName.h"
#include "support/GameTest.h"

using Brivanta::Utility::GenericUtilities::BotManager;
using namespace Game::Common::Utils;

namespace {

class BotNamesTest : public GameTest {
 protected:
  // Turns "value out of count" into the middle of its slice between 0 and 1, away from rounding at
  // the borders: {6, 10} becomes 0.65, which times 10 and cut off gives 6 again.
  static std::vector<double> Draws(std::initializer_list<std::pair<int, int>> drawnOf) {
    std::vector<double> draws;
    for (const auto& [value, count] : drawnOf) draws.push_back((value + 0.5) / count);
    return draws;
  }
};

TEST_F(BotNamesTest, NamesFollowTheRandomNumbers) {
  struct Case {
    std::vector<std::string> Names;
    std::vector<double> Draws;
    std::string Name;
  };
  // The two cases with "eva" differ only in the fifth draw: 4 of 10 keeps the space and the
  // capitals, 5 of 10 joins the names in small letters. In "oAoEO" the first three letters become
  // 0, 4 and 0, and the rest stays.
  for (const Case& each : std::vector<Case>{
           {{"örs"}, Draws({{1, 10}, {0, 1}, {6, 10}, {5, 10}}), "Örs"},
           {{"örs"}, Draws({{0, 10}, {0, 1}, {7, 10}, {5, 10}}), "örs"},
           // Two names, the second one cut to four letters
           {{"eva", "LENNOX"}, Draws({{2, 10}, {0, 2}, {1, 2}, {2, 5}, {4, 10}, {1, 10}}), "eva LENN"},
           {{"eva", "LENNOX"}, Draws({{2, 10}, {0, 2}, {1, 2}, {2, 5}, {5, 10}, {1, 10}}), "evalenn"},
           {{"abcdefghijk"}, Draws({{9, 10}, {0, 1}, {0, 1}, {1, 10}}), "abcdefghijk"},
           // Three letters at most become digits
           {{"oAoEO"}, Draws({{0, 10}, {0, 1}, {9, 10}, {0, 10}, {4, 10}}), "040EO"},
           // Digits fill a short name half way
           {{"anna"},
            Draws({{0, 10}, {0, 1}, {0, 10}, {0, 10}, {5, 10}, {1, 10}, {2, 10}, {3, 10}, {4, 10}, {5, 10}}),
            "Anna12345"},
           {{"abcdefghijkl"}, Draws({{0, 10}, {0, 1}, {9, 10}, {0, 10}, {9, 10}, {7, 10}}), "abcdefghijkl7"}}) {
    Engine::Random().Replay(each.Draws);
    EXPECT_EQ(MakeBotName(each.Names), each.Name);
  }
}

TEST_F(BotNamesTest, TheShippedListsGiveNamesOfValidLength) {
  for (int i = 0; i < 3000; ++i) {
    // Lengths are counted in characters, because a letter such as "ö" takes more than one byte.
    EXPECT_GE(Engine::SplitCharacters(GetBotName()).size(), 2u);
    const std::size_t length = Engine::SplitCharacters(BotManager::GetRandomBotName()).size();
    EXPECT_TRUE(length >= 3 && length <= 10);
  }
}

TEST_F(BotNamesTest, AListWithoutNamesGivesPlayer) {
  const std::filesystem::path shipped = Engine::AssetRoot();
  // The process id keeps test runs at the same time out of each other's folder.
  const auto folder = std::filesystem::temp_directory_path() / ("names" + std::to_string(getpid()));
  std::filesystem::create_directories(folder);
  Engine::UseAssetRoot(folder);
  const auto read = [&](const std::string& text) {
    // The temporary stream closes at the end of this statement, so the text is in the file before
    // it is read. Binary mode keeps the line ends as given.
    std::ofstream(folder / "BotNameDatabase.txt", std::ios::binary) << text;
    BotManager::ReadBotNames();
  };
  read("\r\n\n\r");
  EXPECT_EQ(BotManager::GetRandomBotName(), "Player");
  read("fox\r\n");
  // 0.495 and 0.505 lie on both sides of one half: below it the name is taken from the list, above
  // it a name is put together from pieces.
  Engine::Random().Replay(Draws({{49, 100}, {0, 1}}));
  EXPECT_EQ(BotManager::GetRandomBotName(), "Fox");
  Engine::Random().Replay(Draws({{50, 100}, {0, 1}, {0, 1}, {0, 4}, {0, 5}, {1, 2}, {0, 2}, {20, 100}}));
  EXPECT_EQ(BotManager::GetRandomBotName(), "Xof");  // "fox" reversed and cut to "xo", plus "f"
  Engine::UseAssetRoot(shipped);
  BotManager::ReadBotNames();
  std::filesystem::remove_all(folder);
}

}  // namespace
