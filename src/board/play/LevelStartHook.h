#pragma once

// Registers a function that runs at the start of every level. A feature declares it beside its own code:
//
//   const LevelStartHook countInvaders("invaders", LevelStartHook::BoardStands, &InvaderController::Initialize);
struct LevelStartHook {
  enum Moment { BeforeBoard, BoardStands };

  LevelStartHook(const char* name, Moment moment, void (*begin)());  // hooks run in the order of their names
  static void Run(Moment moment);
};
