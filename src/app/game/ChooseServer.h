#pragma once
#include <string>

namespace Engine {
class Loop;
}

// Decides which backend the game speaks to. Call it before the SDK starts. An empty text means the servers of the
// settings or, if they name none, the server inside the game; "none" means no network; else it is the server's address.
void ChooseServer(Engine::Loop& loop, const std::string& server);
