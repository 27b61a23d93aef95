#pragma once

// Checks the bookkeeping of a settled board: each item has one reservation in each of its cells, no turn is open, no
// pooled item is on the board and no active piece is off it. Each fault is logged as an error.
class BoardAudit {
 public:
  // On in debug builds; the tests switch it on themselves.
  static bool IsOn;

  static void Run();
  static int Count() { return _count; }  // number of audits so far

 private:
  static inline int _count = 0;
};
