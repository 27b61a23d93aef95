/*
 * Sends requests either to a host inside this process or through NetClient, and brings each answer
 * back to the main thread. Send records a Waiting under a new id, and whatever comes first, an
 * answer, a time limit or a cancellation, removes it in End. Later results for that id find
 * nothing and are dropped, which is why `done` runs just once. When the loop closes, EndAll
 * finishes what is left.
 */
#include "engine/net/Http.h"

#include "engine/frame/Time.h"
#include "engine/net/NetAddress.h"
#include "engine/net/NetClient.h"
#include "engine/net/NetHost.h"

namespace Engine {

Http::Http(Loop& loop) : Service(loop) {
  loop.In(Phase::Queue).Add(this, &Http::EndLateAndCancelled);
  loop.Closing.Add(this, &Http::EndAll);
}

void Http::Send(HttpRequest request, Action<HttpAnswer> done) {
  const std::uint64_t id = ++_lastId;
  const auto answered = [http = Ref<Http>(this), id](HttpAnswer answer) { EndOnMain(http, id, std::move(answer)); };
  const std::shared_ptr<NetHost> host = HostOf(request.Address);
  // Recorded before sending, so that an answer finds its entry, and before `request` is moved
  // away.
  _waiting.push_back({id, std::move(done), request.Cancellation, Time::UnscaledNow() + request.Timeout, !host});
  if (!host) return Owner.Get<NetClient>().Send(id, std::move(request), answered);
  const std::string name = NetAddress::Of(request.Address).value_or(NetAddress()).Host;
  host->Answer(std::move(request), [answered, name](HttpAnswer answer) {
    answer.Host = name;
    // Gives the caller a reason when a host answers with neither a status nor a failure.
    if (answer.Status == 0 && answer.Failure == HttpFailure::None) answer.Failure = HttpFailure::NotReached;
    answered(std::move(answer));
  });
}

// Reading a long answer takes milliseconds, so a frame gets only one of them.
void Http::EndOnMain(const Ref<Http>& http, std::uint64_t id, HttpAnswer answer) {
  PostToMain([http, id, answer = std::move(answer)]() mutable {
    if (!http) return;
    const bool isLong = answer.Body.size() >= LongAnswer;
    // Two answers of 20000 bytes in frame 7: the first stores 7 and ends, the second finds 7 and
    // is posted again. Short answers skip the exchange and so don't use up the frame.
    if (isLong && std::exchange(http->_frameOfLongAnswer, Time::Frame()) == Time::Frame())
      return EndOnMain(http, id, std::move(answer));
    http->End(id, std::move(answer));
  });
}

void Http::Get(const std::string& address, double timeout, Action<HttpAnswer> done) {
  Send({.Address = address, .Timeout = timeout}, std::move(done));
}

void Http::End(std::uint64_t id, HttpAnswer answer) {
  const auto found = std::find_if(_waiting.begin(), _waiting.end(), [id](const Waiting& one) { return one.Id == id; });
  if (found == _waiting.end()) return;
  const Waiting ended = std::move(*found);
  // Erased before `Done` runs, because the callback may send another request and thereby change
  // `_waiting`.
  _waiting.erase(found);
  if (ended.IsCancelled()) {
    // A cancelled request reports Cancelled even if a real answer has arrived.
    answer = {.Failure = HttpFailure::Cancelled};
    if (ended.IsOutside) Owner.Get<NetClient>().Cancel(id);
  }
  Guarded([&] { ended.Done(answer); });
}

// The network thread keeps the time limits of real servers; those inside this process live by the game's clock.
void Http::EndLateAndCancelled() {
  // The ids are collected first, since End erases from `_waiting` and runs callbacks. It also
  // replaces TimedOut by Cancelled where that applies.
  std::vector<std::uint64_t> ended;
  for (const Waiting& one : _waiting)
    if (one.IsCancelled() || (!one.IsOutside && Time::UnscaledNow() >= one.GiveUp)) ended.push_back(one.Id);
  for (const std::uint64_t id : ended) End(id, {.Failure = HttpFailure::TimedOut});
}

void Http::EndAll() {
  // The exchange empties `_waiting` first, so callbacks that send again don't disturb this loop.
  for (const Waiting& one : std::exchange(_waiting, {}))
    Guarded([&] { one.Done({.Failure = HttpFailure::Cancelled}); });
}

void Http::SetHost(const std::string& address, std::shared_ptr<NetHost> host) {
  // Each address has one host at most; a replaced one moves to the end of the search order.
  std::erase_if(_hosts, [&](const auto& known) { return known.first == address; });
  if (host) _hosts.emplace_back(address, std::move(host));
}

std::shared_ptr<NetHost> Http::HostOf(const std::string& address) const {
  const std::string url = ToHttp(address);
  // The first fitting entry wins, not the longest. The match must end at a boundary: "host/api"
  // takes "host/api/x" and "host/api?x" but not "host/apix".
  for (const auto& [start, host] : _hosts)
    if (url.starts_with(start) &&
        (url.size() == start.size() || start.ends_with('/') || strchr("/?#", url[start.size()])))
      return host;
  return nullptr;
}

void Http::AllowPlain(const std::string& address) { Owner.Get<NetClient>().AllowPlain(address); }
void Http::TrustAuthority(const std::string& certificate) { Owner.Get<NetClient>().TrustAuthority(certificate); }

}  // namespace Engine
