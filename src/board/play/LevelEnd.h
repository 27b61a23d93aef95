#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/BoardState.h"

class BoardManager;
enum class DiffReason : int;
enum class DiffReasonAction : int;

// Counts the moves, and celebrates a won level: what moves are left become special pieces, and all of them go off.
class LevelEnd : public Tracked {
 public:
  explicit LevelEnd(BoardManager& board) : _board(board) {}

  static constexpr float CelebrationDuration = 2.5f;

  static bool HasBegun(BoardState state);

  void Reset();
  void Stop();  // whatever is still to come

  void DecreaseMoveCountByOne(bool canFireLast5MoveFlag, DiffReason reason, DiffReasonAction action);
  void MissionComplete(int specialPieceCount);
  // Starts the character's cheer and the skip timer. Returns the seconds until the win is to be announced.
  float BeginCelebration();
  void ConversionHasSettled();
  int GetSkipGoldGainAmount() const;

  void LevelFinishedSkipControl();  // each frame

  // Special pieces that wait for their turn to go off stay where they are.
  bool IsFixed(const Piece& piece) const;
  void HandlePieceSentToPool(const Ref<Piece>& piece);
  void OnBonusLevelCoinCollected(Vec3 position, bool isPlayingWithAnim);

 private:
  void UpdateLevelEndRandomSpecialPieceList(int amount);
  void ScheduleNextStep(float delay, int specialPieceCount);
  void AddExtraGoldForBonusLevel(bool isLevelEndSkipped);
  bool IsBonusLevelQuit() const;

  void AddToShow(const Engine::Tween& step);  // it ends with a skip and with the level
  void Convert();
  void ChangeBasicPiecesToBoostersAndFire(int newSpecialPieceCountToConvert);
  void SendMoveTo(const Ref<BoardCell>& boardCell, PieceType kind, bool isLast);
  void ConvertPiece(const BoardCell& boardCell, PieceType kind, bool isLast);

  struct Firing;
  void FireAllSpecialPieces();
  void FireNext(Firing& firing);
  void EndFiring();
  void LookWhetherAllIsOver();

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
  int _bonusLevelCollectedGold = 0;
  double _firstTapTime = 0, _secondTapTime = 0;
  int _doubleTapCountToSkip = 0, _tripleTapCountToSkip = 0;
};
