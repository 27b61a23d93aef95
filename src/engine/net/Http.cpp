#include "engine/net/Http.h"

#include <optional>

#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

void Http::Get(const std::string& address, double timeout, Action<HttpAnswer> done) {
  const auto answer = std::make_shared<std::optional<HttpAnswer>>();
  if (server)
    server(address, [answer](HttpAnswer given) { *answer = std::move(given); });
  else
    answer->emplace();
  RunTask([answer, done, giveUp = Time::UnscaledNow() + timeout]() -> Task<> {
    do co_await NextFrame();
    while (!*answer && Time::UnscaledNow() < giveUp);
    done(answer->value_or(HttpAnswer()));
  });
}

}  // namespace Engine
