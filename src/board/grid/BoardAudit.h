#pragma once

// Looks whether the books of a board that has come to rest are in order: every item in its cells with one reservation
// each, no turn left open, nothing pooled on the board and no piece lost beside it. Each fault is an error line.
class BoardAudit {
 public:
  // On in debug builds; the tests switch it on themselves.
  static bool IsOn;

  static void Run();
  static int Count() { return _count; }  // how often it has looked

 private:
  static inline int _count = 0;
};
