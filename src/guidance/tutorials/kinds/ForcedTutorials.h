/*
 * Declares three tutorials that each ask for one kind of move on the board: a scripted link, a tap
 * on a special piece, and two touching special pieces fired together. All three name the same
 * popup panel, so TutorialType is what tells them apart. The two special-piece tutorials also have
 * entry points for a created piece, a found combo and the end of a level, and hold their piece or
 * pair as state between those calls.
 */
#pragma once
#include "guidance/tutorials/TutorialBase.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialType.h"

// Has the player draw the link of a ForcedMechanicTM.
class ForcedMechanicTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "ForcedMechanicsTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::ForcedMechanics; }
  bool CanShowTutorial(const Meta* meta) override;
  // Of the three classes here only this one overrides IsPlayable; the other two keep the base's
  // answer.
  bool IsPlayable(const Meta* meta) const override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;
};

// Has the player tap a special piece.
class ForcedSpecialPieceTutorial : public TutorialBase {
 public:
  const char* TutorialPanelName() const override { return "ForcedMechanicsTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::ForcedSpecialPiece; }
  bool CanShowTutorial(const Meta* meta) override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

  void OnSpecialPieceCreated(const Ref<Piece>& piece);
  void OnLevelFinished(bool isWon);
  PieceType GetLastShownSpecialPieceType() const { return _currentPieceType; }

 private:
  Ref<Piece> _currentPiece;
  // Starts as None, which the getter returns until a type has been stored.
  PieceType _currentPieceType = PieceType::None;
  bool _isPropellerTutorialShownInThisLevel = false;
};

// Has the player fire two touching special pieces together.
class ForcedSpecialComboPieceTutorial : public TutorialBase {
 public:
  using ComboType = Game::SpecialPiece::SpecialComboPieceType;

  const char* TutorialPanelName() const override { return "ForcedMechanicsTutorialPopup"; }
  TutorialType GetTutorialType() const override { return TutorialType::ForcedSpecialPieceCombo; }
  bool CanShowTutorial(const Meta* meta) override;
  void StartTutorial(const Meta* meta) override;
  std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const override;

  void OnComboFound(const SpecialPiecePair& pieces, ComboType type);
  void OnLevelFinished(bool isWon);
  ComboType GetLastShownSpecialComboPieceType() const { return _pieceType; }

 private:
  std::vector<Vec2Int> Locations() const;

  SpecialPiecePair _pieces;
  // Value-initialised, so the getter returns the enum's zero value before the first combo;
  // _isSpecialComboFound starts out false beside it.
  ComboType _pieceType = {};
  bool _isSpecialComboFound = false;
};
