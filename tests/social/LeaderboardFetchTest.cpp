/*
 * Fetches a leaderboard of three pages whose answers arrive at chosen times or fail, and checks
 * the one report that comes out. Each PageCase sets the delays, the handler of the FakeBackend
 * turns them into latency and answers, and the callback collects what the game is told.
 */
#include "social/leaderboards/LeaderboardBackendPlatform.h"
#include "support/FakeBackend.h"
#include "support/GameTest.h"

using testing::ElementsAre;

namespace {

// A board of three pages with one player each. A negative delay fails the page.
struct PageCase {
  const char* Name;
  double Delays[3];
  std::vector<std::string> Players;  // empty: the fetch fails
};
// Also Tracked, so that the test itself can be the owner of the callback.
class BoardPagesTest : public GameTest, public Tracked, public testing::WithParamInterface<PageCase> {};

TEST_P(BoardPagesTest, ArePutTogetherInTheirOrderAndReportedOnce) {
  FakeBackend backend;
  backend.Handle("leaderboardAction", [&](const Engine::JsonValue& variables) -> Engine::JsonValue {
    const auto page = *variables["page"].AsWhole();
    const double delay = GetParam().Delays[page - 1];
    // Set while the request is being handled, so each page gets its own delay. The sign just marks
    // a failure, hence the absolute value.
    backend.Latency = std::abs(delay);
    if (delay < 0) return {};
    return Format(R"({"currentPage": {0}, "totalPage": 3, "players": [{"u": "page{0}"}]})", page);
  });
  // One entry per report, not per page: a second report would add an entry and fail the
  // comparison, even if it held the same players.
  std::vector<std::vector<std::string>> answers;
  LeaderboardBackendPlatform::GetLeaderboardPlayers(LeaderboardMode::Global,
                                                    {this, [&](bool isRead, const LeaderboardPlayerData& data) {
                                                       EXPECT_EQ(isRead, !data.players.empty());
                                                       answers.emplace_back();
                                                       for (const LeaderboardPlayer& player : data.players)
                                                         answers.back().push_back(player.u);
                                                     }});
  // Longer than all the delays of any row together, so late answers are included too.
  World->Run(3);
  EXPECT_THAT(answers, ElementsAre(GetParam().Players));
}

// In LastFirst the third page is quicker than the second. In OneFails the third arrives after the
// second has failed, and must not cause another report.
INSTANTIATE_TEST_SUITE_P(Orders, BoardPagesTest,
                         testing::Values(PageCase{"InOrder", {0.1, 0.1, 0.2}, {"page1", "page2", "page3"}},
                                         PageCase{"LastFirst", {0.1, 0.9, 0.1}, {"page1", "page2", "page3"}},
                                         PageCase{"FirstFails", {-0.1, 0.1, 0.1}, {}},
                                         PageCase{"OneFails", {0.1, -0.1, 0.5}, {}}),
                         [](const auto& info) { return info.param.Name; });

}  // namespace
