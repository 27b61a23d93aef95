// The boards of players and of teams, of the world and of the player's country.
#include <algorithm>
#include <map>
#include <memory>
#include <optional>

#include "engine/data/Record.h"
#include "engine/frame/FrameMeter.h"
#include "server/core/Operation.h"
#include "server/leaderboards/Rows.h"
#include "server/players/Player.h"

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

// One board as a player sees it. With thousands of players it takes long to make, so it is made for everybody and lasts
// for a while. Only the player's own row is always new.
template <class Row>
class Board {
 public:
  Board(Call& call, const std::optional<std::string>& country, AddRows<Row> addRows, std::optional<Row> own)
      : _own(std::move(own)) {
    constexpr std::chrono::seconds lifetime(30);
    auto& boards = call.Records.Memory<std::map<std::optional<std::string>, MadeBoard>>();
    const auto isOld = [&](const MadeBoard& board) { return call.Now < board.At || call.Now - board.At >= lifetime; };
    std::erase_if(boards, [&](const auto& board) { return !board.second.Unfinished && isOld(board.second); });
    MadeBoard& made = boards[country];
    if (!made.Rows) Make(call, country, addRows, made);
    _rows = made.Rows;
    if (!_own) return;
    const std::vector<const Row*>& rows = _rows->Places;
    const auto older = std::ranges::find(rows, IdOf(*_own), [](const Row* row) { return IdOf(*row); });
    const auto place = std::ranges::partition_point(rows, [&](const Row* row) { return IsBetter(*row, *_own); });
    _older = static_cast<int>(older - rows.begin());
    _ownPlace = static_cast<int>(place - rows.begin()) - (older < place);
  }

  int Size() const { return static_cast<int>(_rows->Places.size()) + (_own && _older == std::ssize(_rows->Places)); }
  int OwnPlace() const { return _ownPlace; }
  const Row& At(int place) const {
    if (!_own) return *_rows->Places[place];
    if (place == _ownPlace) return *_own;
    if (place > _ownPlace) --place;
    return *_rows->Places[place + (place >= _older)];
  }

  // The rows of the page that the request names.
  PageAnswer CutPage(const Call& call, std::vector<Row>& rows) const {
    const int pages = std::max((Size() + PageSize - 1) / PageSize, 1);
    const int page = std::clamp(call.Argument<int>("page", 1), 1, pages);
    for (int place = (page - 1) * PageSize; place < std::min(page * PageSize, Size()); ++place)
      rows.push_back(At(place));
    return {page, pages};
  }

 private:
  struct SortedRows {
    SetOfRows<Row> Rows;
    std::vector<const Row*> Places;  // all of them, the best first
  };
  struct MadeBoard {
    Engine::DateTime At;
    std::shared_ptr<const SortedRows> Rows;  // null until all are there
    std::shared_ptr<SortedRows> Unfinished;
    std::string Last;  // the key of the last record among the unfinished rows
  };

  // All who ask for the board make it together, in steps between which others get their answers.
  static void Make(Call& call, const std::optional<std::string>& country, AddRows<Row> addRows, MadeBoard& made) {
    constexpr double longestStep = 3;  // milliseconds
    const double end = Engine::ThreadMilliseconds() + longestStep;
    if (!made.Unfinished) made.Unfinished = std::make_shared<SortedRows>();
    while (addRows(call, country, made.Last, made.Unfinished->Rows))
      if (Engine::ThreadMilliseconds() > end) call.Pause();
    for (const Row& row : made.Unfinished->Rows) made.Unfinished->Places.push_back(&row);
    made = {call.Now, std::exchange(made.Unfinished, nullptr), nullptr, {}};
  }

  const std::optional<Row> _own;
  std::shared_ptr<const SortedRows> _rows;
  int _older = 0;     // where the player's row was when they were made; their number if it is new
  int _ownPlace = 0;  // where it is now
};

std::optional<std::string> CountryOf(Call& call, bool onlyOwnCountry) {
  return onlyOwnCountry ? std::optional(call.Records.Get<Player>(call.PlayerId).Country) : std::nullopt;
}

Board<PlayerRow> PlayersFor(Call& call, bool onlyOwnCountry) {
  return {call, CountryOf(call, onlyOwnCountry), &AddPlayers, DescribePlayer(call, call.PlayerId)};
}

PlayersAnswer AnswerPlayers(Call& call, bool onlyOwnCountry) {
  PlayersAnswer answer;
  static_cast<PageAnswer&>(answer) = PlayersFor(call, onlyOwnCountry).CutPage(call, answer.players);
  return answer;
}

TeamsAnswer AnswerTeams(Call& call, bool onlyOwnCountry) {
  const std::optional<std::string> country = CountryOf(call, onlyOwnCountry);
  TeamsAnswer answer;
  static_cast<PageAnswer&>(answer) =
      Board<TeamRow>(call, country, &AddTeams, DescribeOwnTeam(call, country)).CutPage(call, answer.teams);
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
  return RankAnswer{{}, PlayersFor(call, false).OwnPlace() + 1};
});

}  // namespace

}  // namespace Server
