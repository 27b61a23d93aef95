#pragma once
#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>

namespace Server {

// Who waits for an answer. All clients at one address share its turns, such as the many accounts of one person.
struct Client {
  std::string Address, Name;
};

// Work of many clients that waits for a thread. A client who has taken much of the thread's time comes later, so a
// flood of requests delays its sender and hardly anybody else. With equal costs the order is that of arrival.
template <class Work>
class Turns {
 public:
  // What work is taken to cost, in seconds, before that of the client was measured.
  explicit Turns(double usualCost) : _usualCost(usualCost) {}

  struct Turn {
    std::string Flow, Address;
    Work Task;
  };

  void Add(const Client& client, Work work) {
    if (_waiting.empty() || _flows.size() >= _forgetAt) Forget();
    Turn turn{client.Address + '\n' + client.Name, client.Address, std::move(work)};
    Flow& flow = _flows.try_emplace(turn.Flow, Flow{_now, _usualCost}).first->second;
    if (flow.Waiting++ == 0) ++_sharers[turn.Address];
    const double time = std::max(std::clamp(flow.Next, _now, _now + LongestDelay), flow.Last);
    flow.Last = time;  // the work of one client stays in order
    flow.Next = time + flow.Cost * _sharers[turn.Address];
    _waiting.emplace(time, std::move(turn));
  }

  bool IsEmpty() const { return _waiting.empty(); }

  std::optional<Turn> Take() {
    if (_waiting.empty()) return std::nullopt;
    auto first = _waiting.extract(_waiting.begin());
    _now = first.key();
    Turn& turn = first.mapped();
    if (--_flows[turn.Flow].Waiting == 0 && --_sharers[turn.Address] == 0) _sharers.erase(turn.Address);
    return std::move(turn);
  }

  // Corrects the guess with which the client's next turn was chosen.
  void Charge(const Turn& turn, double seconds) {
    const auto flow = _flows.find(turn.Flow);
    if (flow == _flows.end()) return;
    const auto sharers = _sharers.find(turn.Address);
    flow->second.Next += (seconds - flow->second.Cost) * (sharers == _sharers.end() ? 1 : sharers->second);
    flow->second.Cost += (seconds - flow->second.Cost) / 8;
  }

 private:
  static constexpr double LongestDelay = 0.1;  // by what a client has cost; others may be before it anyway
  struct Flow {
    double Next;  // the earliest time of its next turn
    double Cost;  // of its work lately, on average
    double Last = 0;
    int Waiting = 0;
  };

  // Once nobody waits, all are equal again. Under load, only those who are owed no delay can be dropped.
  void Forget() {
    std::erase_if(_flows, [this](const auto& entry) {
      return _waiting.empty() || (entry.second.Waiting == 0 && entry.second.Next <= _now);
    });
    _forgetAt = 2 * _flows.size() + 1000;
  }

  const double _usualCost;
  std::size_t _forgetAt = 0;
  double _now = 0;  // counts the thread's time, as shared out so far
  std::multimap<double, Turn> _waiting;
  std::unordered_map<std::string, Flow> _flows;
  std::unordered_map<std::string, int> _sharers;  // by address: how many of its clients wait
};

}  // namespace Server
