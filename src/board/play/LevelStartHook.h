#pragma once

// What else begins anew with each level. A part of the game registers beside its code:
//
//   const LevelStartHook Invaders("invaders", LevelStartHook::BoardStands, &InvaderController::Initialize);
struct LevelStartHook {
  enum Moment { BeforeBoard, BoardStands };

  LevelStartHook(const char* name, Moment moment, void (*begin)());  // called in the order of the names
  static void Run(Moment moment);
};
