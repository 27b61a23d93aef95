// The boards of players and of teams, of the world and of the player's country.
#include <algorithm>
#include <map>

#include "engine/data/Record.h"
#include "server/core/Operation.h"
#include "server/leaderboards/Rows.h"

namespace Server {

namespace {

constexpr int PageSize = 500;

struct RankAnswer : Status {
  int rank = 0;
  BOOST_DESCRIBE_CLASS(RankAnswer, (Status), (rank), (), ())
};

struct PageAnswer {
  int currentPage = 1, totalPage = 1;
  BOOST_DESCRIBE_CLASS(PageAnswer, (), (currentPage, totalPage), (), ())
};
struct PlayersAnswer : PageAnswer {
  std::vector<PlayerRow> players;
  BOOST_DESCRIBE_CLASS(PlayersAnswer, (PageAnswer), (players), (), ())
};
struct TeamsAnswer : PageAnswer {
  std::vector<TeamRow> teams;
  BOOST_DESCRIBE_CLASS(TeamsAnswer, (PageAnswer), (teams), (), ())
};

// Keeps the rows of the page that the request names.
template <class Row>
PageAnswer CutToPage(const Call& call, std::vector<Row>& rows) {
  const int count = static_cast<int>(rows.size()), pages = std::max((count + PageSize - 1) / PageSize, 1);
  const int page = std::clamp(call.Argument<int>("page", 1), 1, pages);
  const auto begin = rows.begin() + (page - 1) * PageSize;
  rows = std::vector<Row>(begin, begin + std::min(PageSize, count - (page - 1) * PageSize));
  return {page, pages};
}

PlayersAnswer AnswerPlayers(Call& call, bool onlyOwnCountry) {
  PlayersAnswer answer{{}, AllPlayers(call, onlyOwnCountry)};
  static_cast<PageAnswer&>(answer) = CutToPage(call, answer.players);
  return answer;
}

TeamsAnswer AnswerTeams(Call& call, bool onlyOwnCountry) {
  TeamsAnswer answer{{}, AllTeams(call, onlyOwnCountry)};
  static_cast<PageAnswer&>(answer) = CutToPage(call, answer.teams);
  return answer;
}

const Operation WorldPlayers("leaderboardAction", "playerLeaderboardWorld",
                             [](Call& call) { return AnswerPlayers(call, false); });
const Operation LocalPlayers("leaderboardAction", "playerLeaderboardLocal",
                             [](Call& call) { return AnswerPlayers(call, true); });
const Operation WorldTeams("leaderboardAction", "teamLeaderboardWorld",
                           [](Call& call) { return AnswerTeams(call, false); });
const Operation LocalTeams("leaderboardAction", "teamLeaderboardLocal",
                           [](Call& call) { return AnswerTeams(call, true); });

const Operation WorldRank("leaderboardAction", "playerLeaderboardRank", [](Call& call) {
  const std::vector<PlayerRow> rows = AllPlayers(call, false);
  const auto own =
      std::find_if(rows.begin(), rows.end(), [&](const PlayerRow& row) { return row.uID == call.PlayerId; });
  return RankAnswer{{}, static_cast<int>(own - rows.begin()) + 1};
});

}  // namespace

}  // namespace Server
