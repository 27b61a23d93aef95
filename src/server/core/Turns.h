#pragma once
#include <algorithm>
#include <cstdint>
#include <deque>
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
    std::string Client;
    Work Task;
    double Charged;  // a guess, which Charge corrects
  };

  void Add(const Client& client, Work work) {
    if (_order.empty() || _flows.size() >= _forgetAt) Forget();
    const std::string name = client.Address + '\n' + client.Name;
    auto& entry = *_flows.try_emplace(name, Flow{client.Address, _now, _usualCost}).first;
    entry.second.Waiting.emplace_back(++_added, std::move(work));
    if (entry.second.Waiting.size() > 1) return;
    ++_sharers[client.Address];
    Enqueue(entry);
  }

  bool IsEmpty() const { return _order.empty(); }

  std::optional<Turn> Take() {
    if (_order.empty()) return std::nullopt;
    const auto first = _order.extract(_order.begin());
    auto& [name, flow] = *first.mapped();
    _now = first.key().first;
    const auto sharers = _sharers.find(flow.Address);
    Turn turn{name, std::move(flow.Waiting.front().second), flow.Cost * sharers->second};
    flow.Next += turn.Charged;
    flow.Waiting.pop_front();
    if (!flow.Waiting.empty())
      Enqueue(*first.mapped());
    else if (--sharers->second == 0)
      _sharers.erase(sharers);
    return turn;
  }

  // Tells what the work has cost. The client's next work moves accordingly.
  void Charge(const Turn& turn, double seconds) {
    const auto found = _flows.find(turn.Client);
    if (found == _flows.end()) return;
    Flow& flow = found->second;
    const auto sharers = _sharers.find(flow.Address);
    flow.Next += seconds * (sharers == _sharers.end() ? 1 : sharers->second) - turn.Charged;
    flow.Cost += (seconds - flow.Cost) / 8;
    if (flow.Waiting.empty()) return;
    _order.erase(flow.Place);
    Enqueue(*found);
  }

 private:
  static constexpr double LongestDelay = 0.1;  // by what a client has cost; others may be before it anyway
  struct Flow;
  using Entry = std::pair<const std::string, Flow>;
  using Order = std::map<std::pair<double, std::uint64_t>, Entry*>;  // by time and arrival
  struct Flow {
    std::string Address;
    double Next;  // the earliest time of its next turn
    double Cost;  // of its work lately, on average
    std::deque<std::pair<std::uint64_t, Work>> Waiting = {};
    typename Order::iterator Place = {};  // if work waits
  };

  // Only the first work of each client has a place, because the time of the next depends on what this one costs.
  void Enqueue(Entry& entry) {
    Flow& flow = entry.second;
    flow.Next = std::clamp(flow.Next, _now, _now + LongestDelay);
    flow.Place = _order.emplace(std::pair(flow.Next, flow.Waiting.front().first), &entry).first;
  }

  // Once nobody waits, all are equal again. Under load, only those who are owed no delay can be dropped.
  void Forget() {
    std::erase_if(_flows, [this](const auto& entry) {
      return _order.empty() || (entry.second.Waiting.empty() && entry.second.Next <= _now);
    });
    _forgetAt = 2 * _flows.size() + 1000;
  }

  const double _usualCost;
  std::size_t _forgetAt = 0;
  double _now = 0;  // counts the thread's time, as shared out so far
  std::uint64_t _added = 0;
  std::unordered_map<std::string, Flow> _flows;
  Order _order;
  std::unordered_map<std::string, int> _sharers;  // by address: how many of its clients wait
};

}  // namespace Server
