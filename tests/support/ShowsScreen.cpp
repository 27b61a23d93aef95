/*
 * Compares the screens that a test declares with those that opened, and collects the declarations
 * from the test sources. ShowsScreen only notes an id; CheckShownScreens gives the verdict and
 * must run before ScreenAudit::BeginTest forgets the opened screens.
 */
#include "support/ShowsScreen.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <utility>
#include <vector>

#include "support/ScreenAudit.h"

namespace {

std::vector<std::string> expectedScreens;

}  // namespace

void ShowsScreen(const std::string& screenId) { expectedScreens.push_back(screenId); }

void CheckShownScreens() {
  // The exchange empties the list even when a check fails, so no id leaks into the next test.
  for (const std::string& id : std::exchange(expectedScreens, {}))
    EXPECT_TRUE(ScreenAudit::OpenedScreens().contains(id)) << "This test says that it shows " << id;
}

std::map<std::string, std::string> ScreensShownByTests() {
  // The line must be indented by exactly two spaces, so an example in a comment does not match.
  static const std::regex line(R"re(\n  ShowsScreen\("(\w+)"\);)re");
  std::map<std::string, std::string> screens;
  for (const auto& file : std::filesystem::recursive_directory_iterator(KNOTWELL_SOURCE "/tests")) {
    if (file.path().extension() != ".cpp") continue;
    std::ifstream stream(file.path());
    const std::string source(std::istreambuf_iterator<char>(stream), {});
    for (std::sregex_iterator match(source.begin(), source.end(), line), end; match != end; ++match)
      screens[(*match)[1]] = file.path().filename();
  }
  return screens;
}
