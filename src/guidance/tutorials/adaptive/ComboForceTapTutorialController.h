#pragma once
#include "engine/text/LocalisedText.h"
#include "foundation/managers/Singleton.h"
#include "guidance/tutorials/TutorialBoardUtils.h"

namespace Game::ComboForceTapTutorial {

// The remote keys of the forced combo tutorial.
struct ComboForceTapTutorialRemoteConfigs {
  static inline int ComboForceType = 0;  // 0: off; 1: an existing combo; 2: first a rocket next to a special piece
  static inline int ComboForceActiveLevel = 7;
  static inline int ComboForceMaxLevel = 20;
  static inline int ComboForceMaxMoves = 10;
  static inline int ComboForceMinMoves = 5;
  static inline int ComboForceCount = 1;         // showings in all
  static inline int ComboForceCountForSkip = 5;  // fired combos after which it never shows

  BOOST_DESCRIBE_CLASS(ComboForceTapTutorialRemoteConfigs, (),
                       (ComboForceType, ComboForceActiveLevel, ComboForceMaxLevel, ComboForceMaxMoves,
                        ComboForceMinMoves, ComboForceCount, ComboForceCountForSkip),
                       (), ())
};

// The saved counts of the forced combo tutorial.
struct ComboForceTapTutorialSave {
  static inline int ShownCount = 0;
  static inline int ActivatedComboCount = 0;

  BOOST_DESCRIBE_CLASS(ComboForceTapTutorialSave, (), (ShownCount, ActivatedComboCount), (), ())
};

// Has a player who rarely uses combos fire one, late in an early level.
class ComboForceTapTutorialController : public Singleton<ComboForceTapTutorialController> {
 public:
  Engine::LocalisedText comboTapComboTutorialText, comboTapRocketTutorialText;
  Engine::LocalisedText colorBlasterLocalizedString, propellerLocalizedString, bombLocalizedString,
      rocketLocalizedString;

  void CheckTutorial();

  void OnCreated() override;

 private:
  void ListenToBoard();
  void ShowComboTutorial(const SpecialPiecePair& pair);
  void TryShowRocketStep();
  void ShowRocketStep(const Ref<Piece>& partner, std::vector<Vec2Int> link);
  void OnTutorialEnded();
  std::string NameOf(PieceType type) const;

  std::vector<Ref<Piece>> _specialPieces;  // the newest last
  SpecialPiecePair _comboPieces;
  bool _isInType2Tutorial = false;  // the rocket step was shown, and its combo is due
  bool _isListening = false;
  Ref<Piece> _liftedPiece;

  BOOST_DESCRIBE_CLASS(ComboForceTapTutorialController, (Component),
                       (comboTapComboTutorialText, comboTapRocketTutorialText, colorBlasterLocalizedString,
                        propellerLocalizedString, bombLocalizedString, rocketLocalizedString),
                       (), ())
};

}  // namespace Game::ComboForceTapTutorial

using Game::ComboForceTapTutorial::ComboForceTapTutorialController;
