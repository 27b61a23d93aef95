/*
 * Turns the stored rows of each board into RankingEntry values and keeps the player's own row up
 * to date between fetches. LeaderboardBoard does the shared work of finding, updating and moving
 * that row, while the derived boards supply the id, the values and the order. UpdatePlayer sets
 * _playerIndex and EntryAt reads it, so UpdatePlayer has to run after the rows change. Replace
 * does this itself, but the rows are held by reference and code elsewhere can change them too.
 */
#include "social/leaderboards/LeaderboardBoards.h"

#include <algorithm>

#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/PlayerTeam.h"
#include "store/season_pass/PremiumName.h"

template <class Row>
RankingEntry LeaderboardBoard<Row>::EntryAt(int index) const {
  // An index outside the board throws here. Ranks count from 1, so index 0 becomes rank 1.
  RankingEntry entry = Describe(_rows.at(static_cast<std::size_t>(index)));
  entry.rank = index + 1;
  entry.isPlayer = index == _playerIndex;
  return entry;
}

template <class Row>
void LeaderboardBoard<Row>::Replace(const std::vector<Row>& rows) {
  _rows = rows;  // into the memory of the old ones, which is much faster for a long board
  UpdatePlayer();
}

template <class Row>
bool LeaderboardBoard<Row>::UpdatePlayer() {
  const int before = _playerIndex;
  // An empty id matches nothing; otherwise a player without a team would be taken for a row whose
  // id is empty.
  const auto isOwn = [this, id = PlayersId()](const Row& row) { return !id.empty() && IdOf(row) == id; };
  // The last known place is tried first, so the whole board is searched only when the row is no
  // longer there.
  if (before < 0 || before >= Count() || !isOwn(_rows[before])) {
    const auto found = std::find_if(_rows.begin(), _rows.end(), isOwn);
    _playerIndex = found == _rows.end() ? -1 : static_cast<int>(found - _rows.begin());
  }
  if (_playerIndex < 0) return before >= 0;
  UpdatePlayersRow(_rows[_playerIndex]);
  // The row only climbs. With levels 20, 12, 11 and an own row that has just reached 12 with the
  // same second score, it passes 11 and stops behind the other 12, so the index goes from 3 to 2.
  for (; _playerIndex > 0 && IsBetter(_rows[_playerIndex], _rows[_playerIndex - 1]); --_playerIndex)
    std::swap(_rows[_playerIndex - 1], _rows[_playerIndex]);
  return before != _playerIndex;
}

// The template's bodies are in this source file, so a board with a new row type needs its own line
// here or it will not link.
template class LeaderboardBoard<LeaderboardPlayer>;
template class LeaderboardBoard<LeaderboardTeam>;
template class LeaderboardBoard<LeaderboardFriend>;

namespace {

// For rows of a person. A team's row must not get these values, because the score and the key are
// the player's own.
void UpdateCommonFields(LeaderboardInfo& row) {
  const PlayerTeam team = GetPlayerTeam();
  row.tID = team.id;
  row.tN = team.name;
  row.tL = team.logo;
  row.eS = EndlessLeagueManager::GetMyScore();
  row.uEID = row.lFID = GetPremiumCosmeticKey(UserUtils::UserId(), {});
}

RankingEntry DescribeCommonFields(const LeaderboardInfo& row) {
  return {.endlessScore = row.eS,
          .teamID = row.tID,
          .teamName = row.tN,
          .teamLogo = row.tL,
          .lFID = row.lFID.empty() ? row.uEID : row.lFID,
          .uEID = row.uEID};
}

}  // namespace

std::string PlayersBoard::PlayersId() const { return UserUtils::UserId(); }

void PlayersBoard::UpdatePlayersRow(LeaderboardPlayer& row) const {
  UpdateCommonFields(row);
  row.u = Game::Common::Utils::ShownUsername();
  row.l = GlobalSaveData::Level();
}

RankingEntry PlayersBoard::Describe(const LeaderboardPlayer& row) const {
  RankingEntry entry = DescribeCommonFields(row);
  entry.userID = row.uID;
  entry.username = row.u;
  entry.score = row.l;
  entry.fbID = row.fbID;
  return entry;
}

std::string TeamsBoard::PlayersId() const { return GetPlayerTeam().id; }

// tID is left alone, because the row was found by it.
void TeamsBoard::UpdatePlayersRow(LeaderboardTeam& row) const {
  const PlayerTeam team = GetPlayerTeam();
  row.tN = team.name;
  row.tL = team.logo;
  row.c = team.members;
  row.mC = team.maxMembers;
  row.tS = team.score;
}

RankingEntry TeamsBoard::Describe(const LeaderboardTeam& row) const {
  RankingEntry entry = DescribeCommonFields(row);
  entry.userID = row.tID;
  entry.username = row.tN;
  entry.score = row.tS;
  entry.capacity = row.c;
  entry.maxCapacity = row.mC;
  return entry;
}

std::string FriendsBoard::PlayersId() const { return UserUtils::UserId(); }

void FriendsBoard::UpdatePlayersRow(LeaderboardFriend& row) const {
  UpdateCommonFields(row);
  row.username = Game::Common::Utils::ShownUsername();
  row.level = GlobalSaveData::Level();
}

RankingEntry FriendsBoard::Describe(const LeaderboardFriend& row) const {
  RankingEntry entry = DescribeCommonFields(row);
  entry.userID = row.userID.empty() ? row.fbID : row.userID;  // a friend whom the backend has not told us about yet
  entry.username = row.username;
  entry.score = row.level;
  entry.fbID = row.fbID;
  return entry;
}

void WeeklyBoard::UpdatePlayersRow(LeaderboardFriend& row) const {
  if (IsFinished) return;
  FriendsBoard::UpdatePlayersRow(row);
  // LeaderboardManager raises this count at each level change, so the row moves on before the
  // backend is asked again.
  row.score = LeaderboardSaveData::PlayerLastSavedWeeklyScore;
}

bool WeeklyBoard::IsBetter(const LeaderboardFriend& row, const LeaderboardFriend& other) const {
  if (IsFinished) return false;  // the backend has paid in its own order
  // With equal scores "Ann" climbs past "Bob". The comparison is by character code, so capitals
  // come before small letters.
  return FriendsBoard::IsBetter(row, other) || (ScoresOf(row) == ScoresOf(other) && row.username < other.username);
}

RankingEntry WeeklyBoard::Describe(const LeaderboardFriend& row) const {
  RankingEntry entry = FriendsBoard::Describe(row);
  // The base class has filled in the level, which this board replaces with the week's score.
  entry.score = row.score;
  entry.endlessScore = 0;  // this board is about the week
  return entry;
}
