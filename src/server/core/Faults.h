#pragma once
#include <map>
#include <string>

#include "server/core/Request.h"

namespace Server {

// The response to a request, and after how many seconds it is sent.
struct Reply {
  Engine::HttpAnswer Answer;
  double Delay = 0;
};

// Disturbs single requests on purpose, to test how the game copes. A fault is one of:
//
//   503      this HTTP status, and the request is not carried out
//   1045     this status code in a JSON answer, and the request is not carried out
//   late 5   the response comes 5 seconds later
//   twice    the request arrives twice, and only the second response is sent
//   cut      only the first half of the response arrives
//   lost     the request is carried out, but there is no response
//   says {}  the request is carried out, but its result is this JSON text
class Faults {
 public:
  // Applies to the next request of the operation. Throws std::runtime_error if there is no such fault.
  void Add(const std::string& operation, const std::string& fault);

  // Carries out a request with the fault that waits for its operation, if there is one.
  template <class F>
  Reply Apply(const std::string& operation, const Engine::HttpRequest& request, F carryOut) {
    const Fault fault = Take(operation);
    if (fault.Kind == "code") return {CodeAnswer(operation, fault.Number)};
    Reply reply;
    try {
      reply = carryOut();
      if (fault.Kind == "twice") reply = carryOut();
    } catch (const SlowWork&) {  // the request comes again
      if (!fault.Kind.empty()) _next[operation] = fault;
      throw;
    }
    if (fault.Kind == "says") reply.Answer = ResultAnswer(operation, fault.Text);
    if (fault.Kind == "cut") reply.Answer.Body.resize(reply.Answer.Body.size() / 2);
    if (fault.Kind == "late") reply.Delay = fault.Number;
    if (fault.Kind == "lost") reply = {{.Failure = Engine::HttpFailure::TimedOut}, request.Timeout};
    return reply;
  }

 private:
  struct Fault {
    std::string Kind;
    int Number = 0;
    std::string Text = {};
  };

  Fault Take(const std::string& operation);
  static Engine::HttpAnswer CodeAnswer(const std::string& operation, int code);
  static Engine::HttpAnswer ResultAnswer(const std::string& operation, const std::string& text);

  std::map<std::string, Fault> _next;  // by operation
};

}  // namespace Server
