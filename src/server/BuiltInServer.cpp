/*
 * Puts a server into the game's own HTTP service, under a fixed address. The constructor registers
 * a Server::Host there, or an UnreachableHost if making the real one throws, and the destructor
 * takes the entry away. The debug command finds the host again through the same address.
 */
#include "server/BuiltInServer.h"

#include "engine/base/Log.h"
#include "engine/device/DebugOption.h"
#include "engine/storage/Files.h"
#include "server/core/Host.h"
#include "server/core/Operation.h"

namespace {

// Stands in for a server that cannot start. The game goes on as without a network.
class UnreachableHost : public Engine::NetHost {
  void Answer(Engine::HttpRequest, std::function<void(Engine::HttpAnswer)> answer) override { answer({}); }
  std::shared_ptr<Engine::SocketPeer> Connect(const Engine::HttpRequest&,
                                              std::shared_ptr<Engine::SocketPeer>) override {
    return nullptr;
  }
};

}  // namespace

BuiltInServer::BuiltInServer(Engine::Loop& loop) : Service(loop) {
  auto& http = loop.Get<Engine::Http>();
  try {
    // The host is built before SetHost is called, so if its constructor throws, nothing has been
    // registered yet.
    http.SetHost(Address, std::make_shared<Server::Host>(Engine::DataRoot() / "server"));
  } catch (const std::exception& error) {  // such as a full disk or a mistake in its data files
    Engine::Log::Error("Server: it cannot start: {}", error.what());
    http.SetHost(Address, std::make_shared<UnreachableHost>());
  }
}

BuiltInServer::~BuiltInServer() { Owner.Get<Engine::Http>().SetHost(Address, nullptr); }

namespace {

void RunServerCommand(const std::string& line) {
  // The cast also gives null for an UnreachableHost, so commands are refused when the server could
  // not start.
  const auto host = std::dynamic_pointer_cast<Server::Host>(Engine::Http::Current().HostOf(BuiltInServer::Address));
  if (!host) throw std::runtime_error("The server is not built in");
  // Looks up the text before the first space: "events 5" gives "events". Without a space, find
  // returns npos and substr takes the whole line.
  if (!Server::DebugCommand::All().contains(line.substr(0, line.find(' ')))) {
    std::string help = "The commands are:";
    for (const auto& [name, command] : Server::DebugCommand::All()) help += Engine::Format("\n  {}", command->Syntax);
    throw std::runtime_error(help);
  }
  host->RunCommand(line);
}

const auto ServerCommand = Engine::DebugOption::Command("Network", "server", "COMMAND", RunServerCommand);

}  // namespace
