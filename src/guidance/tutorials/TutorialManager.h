#pragma once
#include <deque>
#include <memory>
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/text/LocalisedText.h"
#include "foundation/enums/BoardState.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/managers/Singleton.h"
#include "guidance/tutorials/TutorialBase.h"
#include "guidance/tutorials/TutorialType.h"

class BonusLevelTutorial;
class ForcedSpecialComboPieceTutorial;
class ForcedSpecialPieceTutorial;
class LevelElementTutorial;
struct BonusLevelTutorialInfo;
struct ForcedMechanicsTutorialInfos;
struct LevelElementInfos;
struct SpecialComboPieceInfos;
struct SpecialPieceTutorialInfos;
struct SuperPowerTutorialInfos;

// A tutorial kind with the step of the level that it runs for.
struct TutorialMetaCombo {
  std::shared_ptr<TutorialBase> tutorial;
  std::shared_ptr<TutorialBase::Meta> meta;
};

// Queues and runs the tutorials of a level, tells the board which cells a forced link may take, and starts the
// tutorials and announcements of the main menu. docs/tutorials.md gives an overview.
class TutorialManager : public Singleton<TutorialManager> {
 public:
  // Set by --no-tutorials, the debug panel and test fixtures: no tutorial, landing step or announcement starts.
  static inline bool AreTutorialsDisabled = false;
  static bool IsRunning() { return Instance() && Instance()->IsInTutorial; }

  // Set by the template.
  Engine::LocalisedText playButtonFirstLevelTextLocalization, playButtonSecondLevelTextLocalization;
  Engine::LocalisedText metaButtonTutorialDescriptionLocalizedString;
  float tutorialMissionElementScale = 2.7f;
  Vec3 tutorialMissionElementAnimDownOffset{1, 2, 0};
  float tutorialMissionElementScaleDuration = 0.5f;

  std::shared_ptr<ForcedMechanicsTutorialInfos> ForcedMechanicsInfos;
  std::shared_ptr<SpecialPieceTutorialInfos> ForcedSpecialMechanicsInfos;
  std::shared_ptr<SpecialComboPieceInfos> ForcedSpecialComboMechanicsInfos;
  std::shared_ptr<::SuperPowerTutorialInfos> SuperPowerTutorialInfos;
  std::shared_ptr<::BonusLevelTutorialInfo> BonusLevelTutorialInfo;
  std::shared_ptr<::LevelElementInfos> LevelElementInfos;

  // The running tutorial (TutorialManager.cpp).
  bool IsInTutorial = false;
  bool IsSingleTapTutorial = false;
  PieceType CachedSpecialPieceType = PieceType::None;  // the special piece that the forced link makes

  void ShowTutorial(const std::shared_ptr<TutorialBase>& tutorial, const std::shared_ptr<TutorialBase::Meta>& meta);
  void ForceQuitTutorial();
  TutorialBase* GetCurrentTutorialBase() const { return _currentTutorialBase.get(); }
  bool IsTutorialFinishedForThisLevel() const { return !_willHaveNewTutorialOnNextMove; }

  // The forced link (TutorialManager.cpp).
  std::vector<Vec2Int> TutorialCellLocations;  // in link order
  BoardCells TutorialCellBoardCells;
  int TutorialLocationCurrentIndex = 0;  // how many of them the player holds
  Vec2Int LastLinkLocation{-1, -1};
  bool ShouldTriggerForcedSpecialTutorial = false;  // the next special piece that a link makes is explained
  bool IsActiveDynamicSpecialComboCheck = false;    // a special piece made next to another one forces their combo

  const TutorialBase::Meta* TutorialMeta() const { return _tutorialMeta; }
  void InitTutorialTargets(const TutorialBase::Meta* meta, const std::vector<Vec2Int>& locations, TutorialType type);
  void ClearForcedTutorialTargets();
  bool IsLinkingCorrectForForcedTutorial(Vec2Int location);
  bool InSpecialPieceComboTutorial() const;  // a combo that a forced link describes
  bool IsAskingForCombo() const;             // that, or the combo of a piece that has just been made
  void ChangeForcedTutorialLocationCurrentIndex(int changeAmount) { TutorialLocationCurrentIndex += changeAmount; }
  void ResetTutorialLocationCurrentIndex() { TutorialLocationCurrentIndex = 0; }
  void LinkFinishedOnTutorial();
  void SetTriggerForcedSpecialTutorial(bool value) { ShouldTriggerForcedSpecialTutorial = value; }
  void SetIsActiveForceDynamicSpecialComboCheck(bool value) { IsActiveDynamicSpecialComboCheck = value; }

  // What the level teaches (LevelTutorials.cpp).
  std::deque<TutorialMetaCombo> LevelTutorialQueue;

  bool HasLevelElementTutorialInThisLevel(int itemId) const;  // also takes the id of a custom mission
  bool HasAnyForcedTutorialInThisLevel(int specialPieceOrComboId) const;
  void AddForcedTutorialWithSpecialPieceInThisLevel(int specialPieceOrComboId);
  int GetNewLevelElement();  // the next element of the level that the player has not seen, or -1
  static std::vector<int> GetSimilarNewElementIds(int itemId);
  static std::vector<int> GetSimilarSpecialPieceTypes(int pieceId);

  // The main menu (MenuTutorials.cpp).
  static inline std::vector<int> TutorialLevels;  // the levels that carry a menu tutorial or an unlock
  int TeamTutorialLevel = 0;                      // from which the team's announcement is due; 0: none waits

  static void CheckForMetaLandingTutorial();
  static void AnnounceMissedSuperPower();  // if the game was closed before its turn
  static bool WillShowAnyUIAfterRewardsAnimationFinished();
  static bool WillShowSuperPowerUnlockTutorial();
  static bool WillShowProgressEventTutorial();
  bool WillShowTeamUnlockTutorial() const;
  static SuperPowerType GetSuperPowerTypeInThisLevel();

  void OnCreated() override;
  void OnStarted() override;

 private:
  void OpenTutorialWindow(float delay, const std::shared_ptr<WindowProperties>& properties);
  void SetBoardBlocked(bool isBlocked);
  void OnTutorialFinished();
  void OnTutorialStepChanged();
  void FlyElementToMission(int itemId) const;

  void CreateTutorialKinds();
  void ListenToLevels();
  void OnLevelLoaded();
  void Enqueue(const std::shared_ptr<TutorialBase::Meta>& meta);
  void FindElementsOfLevel();
  void OnBoardStateChanged(BoardState oldState, BoardState newState);
  bool ShowTutorialForCreatedPiece();
  bool ShowNextQueuedTutorial();
  void KeepCreatedPiece(const Ref<Piece>& piece);
  void OnSpecialPieceCreated(PieceType type, const Ref<Piece>& piece);
  void OnSpecialComboPiecesConsumed(const std::vector<Ref<Piece>>& pieces);
  void OnLevelFinished(bool isWon);

  void ListenToMenu();
  void KeepUnlocksOfLevel();  // until they have been announced
  void RemoteConfig_OnLoadingCompleted();
  void OnMenuRewardsDataAnimationFinished();
  void ShowFirstAnnouncement();
  void ShowMetaButtonTutorial(float buttonPadding);
  void ShowPlayButtonTutorial();
  void ShowProgressiveRewardsTutorial();
  void OnCutSceneClosed();
  void OnBoosterTutorialRequested();

  // There is one instance of each kind.
  std::vector<std::shared_ptr<TutorialBase>> _tutorialBases;  // tried in order against each step of a level
  std::shared_ptr<ForcedSpecialPieceTutorial> _forcedSpecialPieceTutorial;
  std::shared_ptr<ForcedSpecialComboPieceTutorial> _forcedSpecialComboPieceTutorial;
  std::shared_ptr<LevelElementTutorial> _levelElementTutorial;
  std::shared_ptr<BonusLevelTutorial> _bonusLevelTutorial;

  std::shared_ptr<TutorialBase> _currentTutorialBase;
  std::shared_ptr<TutorialBase::Meta> _currentTutorialMeta;
  int _showingNumber = 0;  // changes with each start and end, so that a late delayed call does nothing
  bool _isBoardBlocked = false;
  bool _isForceQuitTriggered = false;

  const TutorialBase::Meta* _tutorialMeta = nullptr;  // of the forced link
  TutorialType _tutorialType = TutorialType::None;
  bool _isTriggeredReverseTutorialLink = false;

  int _shownTutorialCountInLevel = 0;
  bool _isTutorialShown = false;  // at the latest return to user control
  bool _willHaveNewTutorialOnNextMove = false;
  bool _hasLevelElementTutorialInThisLevel = false;
  std::vector<int> _forcedSpecialPieceIdsInThisLevel;
  std::vector<int> _uniqueElementsInLevel;
  std::size_t _levelElementIndex = 0;
  bool _isSpecialPieceCreated = false;
  Ref<Piece> _createdSpecialPiece;

  bool _isBoosterPopupDue = false;

  BOOST_DESCRIBE_CLASS(TutorialManager, (Component),
                       (playButtonFirstLevelTextLocalization, playButtonSecondLevelTextLocalization,
                        metaButtonTutorialDescriptionLocalizedString, tutorialMissionElementScale,
                        tutorialMissionElementAnimDownOffset, tutorialMissionElementScaleDuration),
                       (), ())
};
