#pragma once
#include <vector>

#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"

class Piece;

// The propeller meter of a level: fired special pieces earn points, and the board turns them into propellers.
class PropellerSpawnController {
 public:
  static void Initialize();  // once remote config is loaded
  // The glow that plays on the meter whenever a trail arrives.
  static void InitializePlatformGlowParticle(const Ref<Engine::ParticleSystem>& glow) { _propellerUIOnFillGlow = glow; }

  // False when propellers are made by links instead. A negative link count means the same as 0.
  static bool IsMeterUsed();
  static int GetPropellerSpawnScore();  // the price of one propeller, at least 1
  static float GetTotalPoint() { return _totalGainedPoint; }
  static bool CanGeneratePropeller() { return GetNumberOfGeneratablePropellerCount() > 0; }
  static int GetNumberOfGeneratablePropellerCount();

  static void SpendPropellerPoints(bool spendAllPoints);
  static void ResetPoint();
  static void FillPropellerScore();
  static void ResetStaticVariables();

 private:
  using Pieces = std::vector<Ref<Piece>>;

  static void OnSpecialPieceConsumed(const Ref<Piece>& piece, Vec3 centralSpecialPieceUIPos);
  static void OnSpecialComboPiecesConsumed(const Pieces& pieces, Vec3 centralSpecialPieceUIPos);
  static void OnLinkFinishedWithBasicPieces(Vec3 position, int count);

  static int GetPieceTypePropellerSpawnPoint(const Piece& piece);
  static void MakeArrangementForTutorialExtraPointCalculation(int pointsToGain);
  static void HandlePiecePointGainCalculation(const Pieces& pieces, Vec3 from);
  static void Gain(int points, Vec3 from);
  static void OnTrailArrived();
  static void AnnouncePoints();

  static inline float _totalGainedPoint = 0;
  static inline bool _propellerTutorialOneTimeFullPointsGiven = false;
  static inline Ref<Engine::ParticleSystem> _propellerUIOnFillGlow;
};
