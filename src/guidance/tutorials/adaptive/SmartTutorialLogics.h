#pragma once
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialSave.h"

// One rule of the smart tutorial. It counts the chances to use its kind of special piece that the player misses and
// takes, and shows a forced tutorial after enough missed ones.
class DynamicSmartTutorialLogicBase : public Tracked {
 public:
  bool IsActive = false;
  int WaitLevel = 0, CheckCount = 0, CountForSkip = 0, MoveCountForSkip = 0;
  bool ShouldCheck = false;  // a chance is being watched
  int MoveCount = 0;         // since the chance appeared

  virtual DynamicSmartTutorialType GetType() const = 0;
  virtual bool HasPotentialToShow() const = 0;

  void Initialize(bool isActive, int waitLevel, int checkCount, int countForSkip, int moveCountForSkip);
  void ResetForNewLevel();
  bool ShouldCheckTutorial() const;
  bool IsPossibleShowInThisLevel() const;
  bool IsPossibleShowTutorial() const;
  bool IsSkipCountAboveLimit() const;
  bool ShouldShowTutorial() { return IsPossibleShowTutorial() && OnShouldShowTutorial(); }
  void ShowTutorial() { OnShow(); }

 protected:
  virtual void OnInitialize() = 0;  // only for an active rule
  virtual void OnResetForNewLevel() = 0;
  virtual bool CheckTutorialCheckCount();  // at each move; true when it counted a missed chance
  virtual bool OnShouldShowTutorial() = 0;
  virtual void OnShow() = 0;

  void StartWatching();
};

// The rule for two touching special pieces.
class ComboSmartTutorialLogic : public DynamicSmartTutorialLogicBase {
 public:
  DynamicSmartTutorialType GetType() const override { return DynamicSmartTutorialType::Combo; }
  bool HasPotentialToShow() const override { return IsPossibleShowInThisLevel(); }

 protected:
  void OnInitialize() override;
  void OnResetForNewLevel() override { _isFoundCombo = false; }
  bool CheckTutorialCheckCount() override;
  bool OnShouldShowTutorial() override { return FindCombo(); }
  void OnShow() override;

 private:
  bool FindCombo();

  bool _isFoundCombo = false;
  SpecialPiecePair _comboPieces;
};

// Base of the rules that watch the newest special piece of one kind.
class SpecialPieceSmartTutorialLogic : public DynamicSmartTutorialLogicBase {
 public:
  bool HasPotentialToShow() const override { return ShouldCheck; }

 protected:
  void OnInitialize() override;
  void OnResetForNewLevel() override { _createdSpecialPiece = nullptr; }
  bool CheckTutorialCheckCount() override;
  bool OnShouldShowTutorial() override;
  void OnShow() override;
  virtual bool Watches(PieceType type) const { return GetDynamicSmartTutorialTypeFromPieceType(type) == GetType(); }

 private:
  bool HasWatchedPiece();

  Ref<Piece> _createdSpecialPiece;
};

// The rule for both rockets.
class RocketSmartTutorialLogic : public SpecialPieceSmartTutorialLogic {
 public:
  DynamicSmartTutorialType GetType() const override { return DynamicSmartTutorialType::Rocket; }
};

// The rule for bombs.
class BombSmartTutorialLogic : public SpecialPieceSmartTutorialLogic {
 public:
  DynamicSmartTutorialType GetType() const override { return DynamicSmartTutorialType::Bomb; }
};

// The rule for blasters. It watches only the rainbow blaster.
class BlasterSmartTutorialLogic : public SpecialPieceSmartTutorialLogic {
 public:
  DynamicSmartTutorialType GetType() const override { return DynamicSmartTutorialType::Blaster; }

 protected:
  bool Watches(PieceType type) const override { return type == PieceType::RainbowBlaster; }
};
