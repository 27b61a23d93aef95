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

// Who waits for an answer.
struct Client {
  std::string Address, Name;
};

// Work that waits under names. A name that has taken much of the thread's time comes later. With equal costs the order
// is that of arrival.
template <class Work>
class WaitingLine {
 public:
  explicit WaitingLine(double usualCost) : _leastCost(usualCost), _usualCost(usualCost) {}

  struct Turn {
    std::string Name;
    Work Task;
    double Charged;  // a guess, which Charge corrects
  };

  void Add(const std::string& name, Work work) {
    if (_order.empty() || _flows.size() >= _forgetAt) Forget();
    // A new name waits as if it had just taken a turn. Otherwise work under ever new names would always come first.
    auto& entry = *_flows.try_emplace(name, Flow{_now + _usualCost, _usualCost}).first;
    entry.second.Waiting.emplace_back(++_added, std::move(work));
    if (entry.second.Waiting.size() == 1) Enqueue(entry);
  }

  bool IsEmpty() const { return _order.empty(); }

  // Not for an empty line.
  Turn Take() {
    const auto first = _order.extract(_order.begin());
    auto& [name, flow] = *first.mapped();
    _now = first.key().first;
    Turn turn{name, std::move(flow.Waiting.front().second), flow.Cost};
    flow.Next += turn.Charged;
    flow.Waiting.pop_front();
    if (!flow.Waiting.empty()) Enqueue(*first.mapped());
    return turn;
  }

  // Tells what the work has cost. The next work under this name moves accordingly.
  void Charge(const Turn& turn, double seconds) {
    // Not below the first guess, or a flood of cheap work under ever new names would delay the others for more rounds.
    _usualCost = std::max(_leastCost, _usualCost + (std::min(seconds, LongestDelay) - _usualCost) / 64);
    const auto found = _flows.find(turn.Name);
    if (found == _flows.end()) return;
    Flow& flow = found->second;
    flow.Next += seconds - turn.Charged;
    flow.Cost += (seconds - flow.Cost) / 8;
    if (flow.Waiting.empty()) return;
    _order.erase(flow.Place);
    Enqueue(*found);
  }

 private:
  static constexpr double LongestDelay = 0.1;  // by what a name has cost; others may be before it anyway
  struct Flow;
  using Entry = std::pair<const std::string, Flow>;
  using Order = std::map<std::pair<double, std::uint64_t>, Entry*>;  // by time and arrival
  struct Flow {
    double Next;  // the earliest time of its next turn
    double Cost;  // of its work lately, on average
    std::deque<std::pair<std::uint64_t, Work>> Waiting = {};
    typename Order::iterator Place = {};  // if work waits
  };

  // Only the first work of each name has a place, because the time of the next depends on what this one costs.
  void Enqueue(Entry& entry) {
    Flow& flow = entry.second;
    flow.Next = std::clamp(flow.Next, _now, _now + LongestDelay);
    flow.Place = _order.emplace(std::pair(flow.Next, flow.Waiting.front().first), &entry).first;
  }

  // Once nobody waits, all are equal again. Under load, only those are dropped who did not come back while all others
  // took ten turns. They will wait like a new name.
  void Forget() {
    std::erase_if(_flows, [this](const auto& entry) {
      return _order.empty() || (entry.second.Waiting.empty() && entry.second.Next + 10 * _usualCost <= _now);
    });
    _forgetAt = 2 * _flows.size() + 1000;
  }

  const double _leastCost;
  double _usualCost;  // of a turn lately, on average
  std::size_t _forgetAt = 0;
  double _now = 0;  // counts the thread's time, as shared out so far
  std::uint64_t _added = 0;
  std::unordered_map<std::string, Flow> _flows;
  Order _order;
};

// Work of many clients that waits for a thread. The addresses take turns, and then the clients of an address, such as
// the many accounts of one person. So a flood of requests delays its sender and hardly anybody else.
template <class Work>
class Turns {
 public:
  // What work is taken to cost at least, in seconds, before that of the client was measured.
  explicit Turns(double usualCost) : _usualCost(usualCost), _addresses(usualCost) {}

  struct Turn : WaitingLine<Work>::Turn {
    WaitingLine<char>::Turn OfAddress;
  };

  void Add(const Client& client, Work work) {
    _clients.try_emplace(client.Address, _usualCost).first->second.Add(client.Name, std::move(work));
    _addresses.Add(client.Address, {});
  }

  bool IsEmpty() const { return _addresses.IsEmpty(); }

  std::optional<Turn> Take() {
    if (IsEmpty()) return std::nullopt;
    auto ofAddress = _addresses.Take();
    const auto clients = _clients.find(ofAddress.Name);
    Turn turn{clients->second.Take(), std::move(ofAddress)};
    if (clients->second.IsEmpty()) _clients.erase(clients);
    return turn;
  }

  // Tells what the work has cost. The next work of the client and of his address moves accordingly.
  void Charge(const Turn& turn, double seconds) {
    _addresses.Charge(turn.OfAddress, seconds);
    const auto clients = _clients.find(turn.OfAddress.Name);
    if (clients != _clients.end()) clients->second.Charge(turn, seconds);
  }

 private:
  const double _usualCost;
  WaitingLine<char> _addresses;                                 // each as often as work of its clients waits
  std::unordered_map<std::string, WaitingLine<Work>> _clients;  // by address, if some wait
};

}  // namespace Server
