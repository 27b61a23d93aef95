/*
 * Counts how often the player misses or takes a chance to use a special piece or combo. A chance
 * opens when a watched piece is created or a combo turns up on the settled board, and ShouldCheck
 * stays true while it is open. Using such a piece or combo closes it as taken, and outlasting the
 * grace moves closes it as missed. The tallies live in DynamicSmartTutorialSave. A rule may show
 * its tutorial once the missed ones reach CheckCount, unless the taken ones have reached
 * CountForSkip or it was shown before.
 */
#include "guidance/tutorials/adaptive/SmartTutorialLogics.h"

#include "board/pieces/Piece.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"
#include "guidance/tutorials/kinds/ForcedTutorials.h"
#include "player/GlobalSaveData.h"

namespace {

// A count that was never stored reaches no limit, not even 0.
bool HasReached(const std::map<DynamicSmartTutorialType, int>& counts, DynamicSmartTutorialType type, int limit) {
  const auto found = counts.find(type);
  return found != counts.end() && found->second >= limit;
}

}  // namespace

void DynamicSmartTutorialLogicBase::Initialize(bool isActive, int waitLevel, int checkCount, int countForSkip,
                                               int moveCountForSkip) {
  IsActive = isActive;
  WaitLevel = waitLevel;
  CheckCount = checkCount;
  CountForSkip = countForSkip;
  MoveCountForSkip = moveCountForSkip;
  if (!IsActive) return;
  // The call is virtual, so each update reaches the version of the derived rule, which calls this
  // base one first.
  Signals::Get<MoveCountUpdated>().AddListener(this, [this] { CheckTutorialCheckCount(); });
  OnInitialize();
}

void DynamicSmartTutorialLogicBase::ResetForNewLevel() {
  ShouldCheck = false;
  MoveCount = 0;
  OnResetForNewLevel();
}

void DynamicSmartTutorialLogicBase::StartWatching() {
  ShouldCheck = true;
  MoveCount = 0;
}

bool DynamicSmartTutorialLogicBase::ShouldCheckTutorial() const {
  return IsActive && !DynamicSmartTutorialSave::IsShown(GetType());
}

bool DynamicSmartTutorialLogicBase::IsPossibleShowInThisLevel() const {
  return ShouldCheckTutorial() && GlobalSaveData::Level() >= WaitLevel && !IsSkipCountAboveLimit();
}

bool DynamicSmartTutorialLogicBase::IsPossibleShowTutorial() const {
  return IsPossibleShowInThisLevel() && HasReached(DynamicSmartTutorialSave::TutorialCheckCount, GetType(), CheckCount);
}

bool DynamicSmartTutorialLogicBase::IsSkipCountAboveLimit() const {
  return HasReached(DynamicSmartTutorialSave::TutorialSkipCount, GetType(), CountForSkip);
}

bool DynamicSmartTutorialLogicBase::CheckTutorialCheckCount() {
  // With MoveCountForSkip at 1, the first two updates after StartWatching only raise MoveCount to
  // 2, and the third counts the chance as missed. Counting on while nothing is watched does no
  // harm, because StartWatching sets MoveCount back to 0.
  if (!ShouldCheck || MoveCount <= MoveCountForSkip) {
    ++MoveCount;
    return false;
  }
  ShouldCheck = false;
  ++DynamicSmartTutorialSave::TutorialCheckCount[GetType()];
  return true;
}

void ComboSmartTutorialLogic::OnInitialize() {
  Signals::Get<AllColumnsAreStabilized>().AddListener(this, [this] {
    if (IsPossibleShowTutorial()) return;
    // Only the change from no combo to a combo opens a chance. One that stays on the board through
    // several settlings keeps its MoveCount, which would otherwise restart each time and never
    // outlast the grace.
    const bool wasFound = std::exchange(_isFoundCombo, FindCombo());
    if (_isFoundCombo && !wasFound) StartWatching();
  });
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      this, [this](const std::vector<Ref<Piece>>& pieces, Game::SpecialPiece::SpecialComboPieceType, Vec3) {
        // The exchange closes the chance, so a second combo is not counted until another chance
        // has opened.
        if (!std::exchange(ShouldCheck, false)) return;
        std::vector<PieceType> types;
        for (const auto& piece : pieces) types.push_back(piece->GetPieceType());
        DynamicSmartTutorialSave::IncrementSkipCountForCombo(types);
      });
}

bool ComboSmartTutorialLogic::CheckTutorialCheckCount() {
  const bool isMissed = DynamicSmartTutorialLogicBase::CheckTutorialCheckCount();
  // Forgetting the combo lets the next settled board open a new chance, even for the same pair.
  if (isMissed) _isFoundCombo = false;
  return isMissed;
}

bool ComboSmartTutorialLogic::FindCombo() {
  if (!DynamicSmartTutorialController::ShouldCheckForCheckCount()) return false;
  const std::optional<SpecialPiecePair> found = TutorialBoardUtils::FindCombo();
  if (found) _comboPieces = *found;
  return found.has_value();
}

// Uses the pair that FindCombo stored last, so ShouldShowTutorial must have returned true just
// before.
void ComboSmartTutorialLogic::OnShow() {
  TutorialManager::Instance()->ShowTutorial(std::make_shared<ForcedMechanicTutorial>(),
                                            TutorialBoardUtils::MakeComboMeta(_comboPieces));
}

// Pieces are pooled, so the object of a destroyed one may be back on the board as something else.
bool SpecialPieceSmartTutorialLogic::HasWatchedPiece() {
  // This refers to the member itself, so clearing the member on the next line also makes the
  // result false.
  const Ref<Piece>& piece = _createdSpecialPiece;
  if (piece && (piece->IsInPool || !Watches(piece->GetPieceType()))) _createdSpecialPiece = nullptr;
  return static_cast<bool>(piece);
}

void SpecialPieceSmartTutorialLogic::OnInitialize() {
  Signals::Get<SpecialPieceCreated>().AddListener(this, [this](PieceType pieceType, const Ref<Piece>& piece) {
    if (!Watches(pieceType)) return;
    _createdSpecialPiece = piece;
    StartWatching();
  });
  Signals::Get<SpecialPieceConsumed>().AddListener(this, [this](const Ref<Piece>& piece, Vec3) {
    if (piece == _createdSpecialPiece) _createdSpecialPiece = nullptr;
    // Any piece of the watched kind closes the chance, not just the newest one. The newest is
    // dropped above this return, so it is forgotten even when no chance is open.
    if (!Watches(piece->GetPieceType()) || !std::exchange(ShouldCheck, false)) return;
    DynamicSmartTutorialSave::IncrementSkipCountForSpecialPiece(
        piece->GetPieceType(),
        DynamicSmartTutorialController::Instance()->SmartTutorialRemoteConfigs.BiggerSpecialOverride);
  });
}

// Once the grace period is over, every move that leaves the piece unused counts, the one that ended it too.
bool SpecialPieceSmartTutorialLogic::CheckTutorialCheckCount() {
  const bool isMissed = DynamicSmartTutorialLogicBase::CheckTutorialCheckCount();
  // ShouldCheck is still true during the grace, and then nothing is added. The update that ends it
  // adds one in the base and one here, so a stored count of 0 meets a CheckCount of 2 at once.
  if (ShouldCheck || !HasWatchedPiece()) return isMissed;
  ++DynamicSmartTutorialSave::TutorialCheckCount[GetType()];
  return true;
}

bool SpecialPieceSmartTutorialLogic::OnShouldShowTutorial() {
  // HasWatchedPiece goes before CanBeFired because it drops a piece that has returned to the pool.
  return DynamicSmartTutorialController::ShouldCheckForCheckCount() && HasWatchedPiece() &&
         TutorialBoardUtils::CanBeFired(_createdSpecialPiece);
}

void SpecialPieceSmartTutorialLogic::OnShow() {
  const auto tutorial = std::make_shared<ForcedSpecialPieceTutorial>();
  // The meta below is null, so the tutorial knows its piece only from this call, and without one
  // its CanShowTutorial refuses.
  tutorial->OnSpecialPieceCreated(_createdSpecialPiece);
  TutorialManager::Instance()->ShowTutorial(tutorial, nullptr);
}
