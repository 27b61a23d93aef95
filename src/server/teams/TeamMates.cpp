#include "server/teams/TeamMates.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "engine/data/Record.h"
#include "server/season_pass/SeasonPass.h"
#include "server/teams/TeamChat.h"

namespace Server {

namespace {

constexpr std::int64_t SlotSeconds = 300;  // in each slot, the team does one thing at most
constexpr std::int64_t MostSlots = 144;    // after a long absence only the last half day is told
constexpr int WantedMembers = 12;          // a smaller team attracts simulated players,
constexpr int FewMembers = 5;              // and one that is smaller still quickly
constexpr int MostWaiting = 5;             // requests that a real leader finds at most
constexpr int RecentMessages = 40;         // which mates answer and remember
constexpr int UnrepeatedMessages = 12;     // mates write no line that stands among these
constexpr int LowestLevel = 21;            // at which the game opens teams
constexpr std::int64_t Day = 86400;

class TeamMates {
 public:
  TeamMates(Call& call, const std::string& teamId)
      : _call(call), _teams(call), _chat(call), _teamId(teamId), _members(_teams.MembersOf(teamId)) {}

  // What happens in a slot depends on the slot alone, so it does not matter how often somebody asks.
  // With `keepsMembers` nobody comes or goes: a player who has just looked at the team finds the same one.
  void Live(std::int64_t slot, bool keepsMembers) {
    _time = slot * SlotSeconds;
    Engine::RandomSource random = _call.RandomFor(_teamId + " " + std::to_string(slot));
    AnswerRequests();
    if (random.Chance(0.6f) && Help(random, true)) return;
    if (!keepsMembers && random.Chance(0.2f) && _teams.CountMembers(_teamId) < FewMembers) return Arrive(random);
    const int what = random.Range(0, 100);
    if (what < 16) return Write(random);
    if (what < 19) return AskForLives(random);
    if (what < 40) return (void)Help(random, false);
    if (keepsMembers && what < 45) return;
    if (what < 43) return Arrive(random);
    if (what == 43) return Depart(random);
    if (what == 44) return Promote();
    if (what == 45 && random.Chance(0.2f)) return GiveSeasonGift(random);
  }

 private:
  std::vector<std::string> Mates() {
    std::vector<std::string> mates;
    for (const auto& [id, member] : _members)
      if (member.Status == ApprovedStatus && _teams.IsSimulated(id)) mates.push_back(id);
    return mates;
  }

  // Those who have sent no message of this type lately.
  std::vector<std::string> MatesWithout(const char* type) {
    std::vector<std::string> mates = Mates();
    for (const TeamMessage& message : _chat.Page(_teamId, RecentMessages))
      if (message.message_type == type) std::erase(mates, message.user_id);
    return mates;
  }

  std::string LeadingMate() {
    for (const auto& [id, member] : _members)
      if (member.Role == LeaderRole && _teams.IsSimulated(id)) return id;
    return {};
  }

  void Tell(const char* type, const std::string& effector, const std::string& affected = {}) {
    TeamNotice notice{effector, _teams.NameOf(effector), affected, affected.empty() ? "" : _teams.NameOf(affected)};
    _chat.PostNotice(_teamId, type, notice, _time);
  }

  void Write(Engine::RandomSource& random) {
    const std::vector<std::string> mates = Mates();
    std::vector<std::string> lines = Teams::ChatLines();
    for (const TeamMessage& recent : _chat.Page(_teamId, UnrepeatedMessages)) std::erase(lines, recent.message);
    if (mates.empty() || lines.empty()) return;
    TeamMessage message;
    message.user_id = OneOf(mates, random);
    message.message = message.message_content = OneOf(lines, random);
    message.message_type = TeamMessageTypes::Text;
    message.created_at = _time;
    _chat.Post(_teamId, message);
  }

  void AskForLives(Engine::RandomSource& random) {
    const std::vector<std::string> mates = MatesWithout(TeamMessageTypes::Lives);
    if (!mates.empty()) _chat.RequestLives(_teamId, OneOf(mates, random), _time);
  }

  // Gives a life to the latest request that can take one.
  bool Help(Engine::RandomSource& random, bool onlyRealPlayers) {
    const std::vector<std::string> mates = Mates();
    if (mates.empty()) return false;
    for (const TeamMessage& request : _chat.Page(_teamId, RecentMessages))
      if (request.message_type == TeamMessageTypes::Lives &&
          !(onlyRealPlayers && _teams.IsSimulated(request.user_id)) &&
          _chat.GiveLife(_teamId, request.msg_id, OneOf(mates, random)))
        return true;
    return false;
  }

  // A mate has bought the premium of the season pass.
  void GiveSeasonGift(Engine::RandomSource& random) {
    const std::vector<std::string> mates = MatesWithout(TeamMessageTypes::Gift);
    if (!mates.empty() && _call.Event("season_pass").IsRunning())
      _chat.PostGift(_teamId, OneOf(mates, random), PremiumGift(), _time);
  }

  void Arrive(Engine::RandomSource& random) {
    const std::optional<Team> team = _teams.Find(_teamId);
    if (!team || _teams.CountMembers(_teamId) >= WantedMembers) return;
    const bool entersAtOnce = team->IsOpen || !LeadingMate().empty();
    const auto waiting =
        std::ranges::count_if(_members, [](const auto& entry) { return entry.second.Status == AwaitingStatus; });
    if (!entersAtOnce && waiting >= MostWaiting) return;
    const std::string player = FindNewcomer(random, std::max(team->RequiredLevel, LowestLevel));
    if (player.empty()) return;
    if (entersAtOnce)
      _teams.Enter(_teamId, player);
    else
      _teams.PutMember(_teamId, player, {BasicRole, AwaitingStatus, 0, _time});
    Reload();
    if (entersAtOnce) Tell(TeamMessageTypes::Join, player);
  }

  // A player of the population without a team, of about the members' level; empty if a few tries find none.
  std::string FindNewcomer(Engine::RandomSource& random, int level) {
    const auto population = Population::Of(_call);
    const int usualLevel = UsualLevel();
    std::string newcomer;
    int smallestDistance = std::numeric_limits<int>::max();
    for (int i = 0; i < 60; ++i) {
      const SimulatedPlayer& player = OneOf(population->Players, random);
      if (player.Team >= 0 || !player.HasJoined(_call.Now) || _members.contains(player.Id)) continue;
      const int playerLevel = _teams.LevelOf(player.Id), distance = std::abs(playerLevel - usualLevel);
      if (playerLevel < level || distance >= smallestDistance) continue;
      smallestDistance = distance;
      newcomer = player.Id;
    }
    return newcomer;
  }

  int UsualLevel() {  // the mean of the members
    int sum = 0, count = 0;
    for (const auto& [id, member] : _members)
      if (member.Status == ApprovedStatus) sum += _teams.LevelOf(id), ++count;
    return count > 0 ? sum / count : 0;
  }

  void Depart(Engine::RandomSource& random) {
    std::vector<std::string> mates = MatesWithout(TeamMessageTypes::Lives);  // whose request may still be open
    std::erase_if(mates, [this](const std::string& id) { return _members[id].Role != BasicRole; });
    if (mates.size() < 6) return;
    const std::string leaver = OneOf(mates, random);
    Tell(TeamMessageTypes::Leave, leaver);
    _teams.Leave(_teamId, leaver);
    Reload();
  }

  // A simulated leader takes in whoever has asked, and makes helpful members co-leaders.
  void AnswerRequests() {
    const std::string leader = LeadingMate();
    if (leader.empty()) return;
    for (const auto& [id, member] : Teams::Members(_members)) {
      if (member.Status != AwaitingStatus || member.Since >= _time) continue;
      if (_teams.CountMembers(_teamId) >= Teams::Limits().TeamCapacity) return;
      _teams.Enter(_teamId, id);
      Reload();
      Tell(TeamMessageTypes::Accepted, leader, id);
    }
  }

  void Promote() {
    const std::string leader = LeadingMate();
    const auto coLeaders =
        std::ranges::count_if(_members, [](const auto& entry) { return entry.second.Role == CoLeaderRole; });
    if (leader.empty() || coLeaders >= Teams::Limits().TeamCoLeaderCapacity) return;
    for (auto& [id, member] : _members)
      if (member.Role == BasicRole && member.Status == ApprovedStatus && member.Helps >= 10 &&
          _time - member.Since > 3 * Day) {
        member.Role = CoLeaderRole;
        _teams.PutMember(_teamId, id, member);
        return Tell(TeamMessageTypes::Upgrade, leader, id);
      }
  }

  void Reload() { _members = _teams.MembersOf(_teamId); }

  Call& _call;
  Teams _teams;
  TeamChat _chat;
  const std::string _teamId;
  Teams::Members _members;
  std::int64_t _time = 0;
};

}  // namespace

void LetTeamMatesAct(Call& call, const std::string& teamId) {
  Teams teams(call);
  auto team = call.Records.Find<Team>(teamId);
  if (!team) return;
  const std::int64_t now = teams.Now() / SlotSeconds;
  std::int64_t slot = std::max(team->LivedUntil / SlotSeconds, now - MostSlots);
  if (slot == now) return;  // a later one is of a clock that was ahead
  TeamMates mates(call, teamId);
  const bool isFirstTime = team->LivedUntil == 0;
  while (++slot <= now && call.Records.Find<Team>(teamId)) mates.Live(slot, isFirstTime);
  if (auto changed = call.Records.Find<Team>(teamId)) {
    changed->LivedUntil = now * SlotSeconds;
    call.Records.Put(teamId, *changed);
  }
}

}  // namespace Server
