#pragma once
#include "engine/base/Describe.h"

// How the rest of the board looks while a link is drawn.
BOOST_DEFINE_ENUM_CLASS(MaskTypeOnLink, None, DarkBg, TransparentIcon)

// Timing and motion settings of the board. The debug panel can change them during play. Times are in seconds.
struct BoardSettings {
  static inline bool BlockUserUntilBoardStabilized = false;
  static inline bool AllowSpecialPieceTapEvenWaitForStabilizationCondition = false;

  // Linked pieces are hit one after another, faster and faster.
  static inline float PieceLinkDamageStartDelay = 0.08f;
  static inline float PieceLinkDamageEndDelay = 0.05f;
  static inline float PieceLinkDamageDelayDecreaseAmount = 0.0025f;

  static inline float PieceMoveSpeed = 23;       // fall distance after time t is this times t²
  static inline bool UseZeroDelay = true;        // pieces of a column start together
  static inline float ExtraPiecePercentage = 2;  // rows above the board for each row on it

  static inline ::MaskTypeOnLink MaskTypeOnLink = ::MaskTypeOnLink::DarkBg;
  static inline float MaskTypeOnLinkAlpha = 0.4f;

  static inline float PropellerPropellerFireMultiplier = 0.3f;
  static inline float PropellerPropellerFireMultiplierForTriplePropeller = 0.4f;
  static inline float RewardFastPlayMaxTimeScale = 1.5f;
  static inline bool IsTesterModeActive = false;
  static inline bool ForceDoubleColorBlaster = false;
  static inline bool ForceTriplePlane = false;
  static inline float CaravanSpeedMultiplier = 1;
  static inline float ColorBlasterAnimationSpeedMultiplier = 1.1f;

  // Neighbours of a linked piece are pushed aside.
  static inline bool LinkAoeOnlyLinkableActive = false;
  static inline bool LinkAoeExceptLinkableActive = true;
  static inline float AoeMoveDuration = 0.3f;
  static inline float AoeMoveDistanceMultiplier = 0.065f;

  // Moves are counted up instead of down.
  static bool GetTesterMoveActiveStatus();
  // By how many degrees the straight directions of a link are wider than the diagonal ones, on each side.
  static float GetNonDiagonalAngleWeight();
};
