#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/BoardState.h"

class BoardManager;
enum class DiffReason : int;
enum class DiffReasonAction : int;

// Counts the moves and runs the end of a won level: the remaining moves become special pieces, which are all fired.
class LevelEnd : public Tracked {
 public:
  explicit LevelEnd(BoardManager& board) : _board(board) {}

  static constexpr float CelebrationDuration = 2.5f;

  static bool HasBegun(BoardState state);

  void Reset();
  void Stop();  // cancels the pending steps of the sequence

  void DecreaseMoveCountByOne(bool canFireLast5MoveFlag, DiffReason reason, DiffReasonAction action);
  void MissionComplete(int specialPieceCount);
  // Starts the character's cheer and the skip timer. Returns the seconds until the win is to be announced.
  float BeginCelebration();
  void ConversionHasSettled();
  bool HasFiringEnded() const { return _isLevelEndFireTweenKilled; }
  int GetSkipGoldGainAmount() const;

  void LevelFinishedSkipControl();  // each frame

  // Special pieces that are waiting to be fired do not fall.
  bool IsFixed(const Piece& piece) const;
  void HandlePieceSentToPool(const Ref<Piece>& piece);
  void OnBonusLevelCoinCollected(Vec3 position, bool isPlayingWithAnim);
  // Each propeller spawner pays for one projectile, however often it is hit, so that a skip pays the same. Returns
  // whether one has not paid yet.
  bool TakeSpawnerGold() { return _unpaidSpawners > 0 && _unpaidSpawners--; }

 private:
  void UpdateLevelEndRandomSpecialPieceList(int amount);
  void ScheduleNextStep(float delay, int specialPieceCount);
  void AddExtraGold(bool isLevelEndSkipped);  // what a bonus level has yielded since it was won
  bool HasNothingToFire(int specialPieceCount) const;
  void ShowGoldOfUnpaidSpawners();
  bool IsBonusLevelQuit() const;

  void AddLevelEndStep(const Engine::Tween& step);  // killed by a skip and by the end of the level
  void Convert();
  void ChangeBasicPiecesToBoostersAndFire(int newSpecialPieceCountToConvert);
  void SendMoveTo(const Ref<BoardCell>& boardCell, PieceType kind, bool isLast);
  void ConvertPiece(const BoardCell& boardCell, PieceType kind, bool isLast);

  struct Firing;
  void FireAllSpecialPieces();
  // Fires those that were covered when their turn came. Returns false when there is none.
  bool FireUncoveredSpecialPieces();
  void Fire(const std::vector<Ref<Piece>>& pieces);
  void FireNext(Firing& firing);
  void EndFiring();
  void CheckConversionSettled();

  bool IsSkipWanted();
  bool CheckDoubleTap(float timeInterval);
  bool CheckTripleTap(float timeInterval);

  BoardManager& _board;
  std::vector<PieceType> _levelEndRandomSpecialPieceList;
  std::vector<Ref<Piece>> _fixedSpecialPiecesOnLevelEnd;
  double _tapToSkipEnableTime = 0;
  bool _isTapToSkipSignalSent = false;
  Engine::Tween _missionCompleteDelayedCall, _fireTween;
  std::vector<Engine::Tween> _pieceChangeAndFireDelayedCall;
  bool _isLevelEndFireTweenKilled = false;
  int _bonusLevelCollectedGold = 0, _unpaidSpawners = 0, _levelNumber = 0;
  double _firstTapTime = 0, _secondTapTime = 0;
  int _doubleTapCountToSkip = 0, _tripleTapCountToSkip = 0;
};
