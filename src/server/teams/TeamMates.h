#pragma once
#include <string>

namespace Server {

class Call;

// Lets the simulated members of a team catch up with the time: they write, ask for lives, give some, join and leave,
// and answer those who want to join.
void LetTeamMatesAct(Call& call, const std::string& teamId);

}  // namespace Server
