/*
 * Turns the callback of Http::Send into something a coroutine can wait for: the callback fills a
 * local slot, and the task goes on once the slot holds an answer.
 */
#include "engine/net/HttpTask.h"

namespace Engine {

Task<HttpAnswer> FetchHttp(HttpRequest request) {
  struct : Tracked {
    std::optional<HttpAnswer> Answer;
  } response;
  Http::Current().Send(std::move(request),
                       {&response, [&response](const HttpAnswer& answer) { response.Answer = answer; }});
  co_await Until([&response] { return response.Answer.has_value(); });
  co_return std::move(*response.Answer);
}

}  // namespace Engine
