#pragma once

// Counts the ovens that are still on the board, so that the last one to leave can play the closing sound.
struct DestroyableCollectionTargetsController {
  static inline int RemainingCollectionTargetCount = 0;

  static void Initialize() { RemainingCollectionTargetCount = 0; }
  static void IncreaseRemainingTargetCount() { ++RemainingCollectionTargetCount; }
  static void DecreaseRemainingTargetCount() { --RemainingCollectionTargetCount; }
};
