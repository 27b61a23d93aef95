#pragma once

// Which of the live events goes first. There are none yet.
struct EventSystemRemoteConfigs {
  static void InitializePriorities() {}
};
