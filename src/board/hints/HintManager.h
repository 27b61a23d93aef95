#pragma once
#include <optional>
#include <vector>

#include "board/hints/BasicPieceHintInfo.h"
#include "board/hints/HintItems.h"
#include "board/hints/HintUtils.h"
#include "board/hints/TargetHighlight.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/BoardState.h"
#include "foundation/managers/Singleton.h"

namespace Game::HintSystem {

// Shows an idle player good moves, and puts icons on the pieces of links that would make a special piece.
class HintManager : public Singleton<HintManager> {
 public:
  ThemeBasicPieceHintDictionary themeBasicPieceHintDictionary;

  // The longest link among the basic pieces that makes a special piece; empty when there is none.
  static BoardCells GetLongestLink(bool shouldUseControlGroup);
  // The length of that link among these cells. With the flag it may not leave them.
  static int GetLongestLinkCountForGivenBoardCells(BoardCells candidateBoardCells, bool shouldUseControlGroup);

  // The results of the last search.
  const std::vector<BoardCells>& TargetLinkList() const { return _items.Links; }
  const std::vector<HintItems::PiecePair>& TargetSpecialPieceLinkTuples() const { return _items.Pairs; }

  bool IsShown() const { return _isShown; }

  static bool IsWaitingForPlayer();  // it is the player's turn and no tutorial runs
  static bool CanDecorateBoard();    // the setting, the level and the board state allow icons and target highlights

  void OnCreated() override;

 private:
  void OnLevelCreated();
  void OnBoardStateChanged(BoardState newState);
  void BoardLinkController_OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack);
  void OnUpdateHintRequested();
  void OnUpdateHintForGivenBoardCellsRequested(const BoardCells& boardCells, bool shouldHideVisuals,
                                               bool shouldUseControlGroup);

  // The idle hint.
  void StartHintTimer();
  Engine::Task<> RunHintTimer();
  void ShowHint();
  Engine::Task<> AnimateHints();
  Engine::Task<> WiggleLink(BoardCells link);
  void AnimateSpecialPieceLinks(const HintItems::PiecePair& pair);
  void ClearSpecialPieceLinkHintParticles();
  void DisableHighlight();
  void OnHintInterrupted();
  void InterruptAll();

  // The icons.
  std::optional<HintIcon> CalculateHintVisualTypesAndPositions(PieceType pieceTypeInLink,
                                                               PieceType specialPieceType) const;
  bool ShowSpecialHintVisualForGivenList(const SpecialTypedLink& link) const;
  void ShowIcons(const std::vector<SpecialTypedLink>& links) const;
  void HideAssistingIcons();
  static void HideAllIcons(bool withFade);

  HintItems _items;
  TargetHighlight _targets{*this};
  bool _isShown = false;
  bool _shouldHintChange = true;  // the items must be searched again
  Engine::Routine _hintTimer, _hintSequence;
  std::vector<Engine::Tween> _hintTweens;
  Ref<MultipleParticleSystemParent> _hintParticle;
  std::optional<HintItems::PiecePair> _animatedPair;
  Ref<Object> _specialPieceLinkHintParticle;
  BoardCells _cellsWithAssistingIcon;

  BOOST_DESCRIBE_CLASS(HintManager, (Component), (themeBasicPieceHintDictionary), (), ())
};

}  // namespace Game::HintSystem

using Game::HintSystem::HintManager;
