// The part of TutorialManager that chooses the tutorials of a level and the moment for each.
#include "board/connect_items/ConnectItemsGameModeSaveData.h"
#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "board/play/LevelStartHook.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/adaptive/ComboForceTapTutorialController.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialSave.h"
#include "guidance/tutorials/adaptive/TargetMoveReminderTutorialManager.h"
#include "guidance/tutorials/kinds/ForcedTutorials.h"
#include "guidance/tutorials/kinds/LevelElementTutorial.h"
#include "guidance/tutorials/kinds/PanelTutorials.h"
#include "guidance/tutorials/kinds/PowerTutorials.h"
#include "sdk/core/save/SaveManager.h"

using Game::Common::AddIfNotExists;
using Game::Common::Contains;

namespace {

// Ids in this range, both ends included, stand for a mission with a list of target items and not
// for a single item.
constexpr int FirstCustomMissionId = 5000, LastCustomMissionId = 5999;

// A running tutorial holds items of the old board, so it ends before the new one is built.
const LevelStartHook QuitTutorialHook("tutorials", LevelStartHook::BeforeBoard, [] {
  if (TutorialManager::IsRunning()) TutorialManager::Instance()->ForceQuitTutorial();
});

// Asks the adaptive tutorials in a fixed order and stops at the first that reports true, so a
// later one gets its chance only when the earlier ones declined. A controller without an instance
// is passed over.
void ShowAdaptiveTutorial() {
  const auto& smart = DynamicSmartTutorialController::Instance();
  if (smart && smart->CheckTutorial()) return;
  const auto& reminder = TargetMoveReminderTutorialManager::Instance();
  if (reminder && reminder->CheckTutorial()) return;
  if (const auto& comboTap = ComboForceTapTutorialController::Instance()) comboTap->CheckTutorial();
}

// Uses count only while the player has control or the pieces are shifting; pieces consumed in
// other board states leave the statistic alone.
void CountUse(const Piece& piece) {
  const BoardState state = BoardManager::Instance()->BoardState;
  if (state == BoardState::UserControl || state == BoardState::Shifting)
    TutorialSaveData::UpdateSpecialPieceUseCount(piece.GetPieceType());
}

}  // namespace

void TutorialManager::CreateTutorialKinds() {
  _forcedSpecialPieceTutorial = std::make_shared<ForcedSpecialPieceTutorial>();
  _forcedSpecialComboPieceTutorial = std::make_shared<ForcedSpecialComboPieceTutorial>();
  _levelElementTutorial = std::make_shared<LevelElementTutorial>();
  _bonusLevelTutorial = std::make_shared<BonusLevelTutorial>();
  // Enqueue gives a meta to the first entry that accepts it, so the order here decides between
  // kinds that could take the same meta. The level-element and bonus tutorials are left out
  // because OnLevelLoaded queues them itself, without a meta.
  _tutorialBases = {std::make_shared<ForcedMechanicTutorial>(), std::make_shared<PropellerTutorial>(),
                    std::make_shared<SuperPowerTutorial>(),     _forcedSpecialPieceTutorial,
                    _forcedSpecialComboPieceTutorial,           std::make_shared<TargetPanelTutorial>()};
}

void TutorialManager::ListenToLevels() {
  Signals::Get<LevelLoaded>().AddListener(this, &TutorialManager::OnLevelLoaded);
  Signals::Get<LevelFinished>().AddListener(this, &TutorialManager::OnLevelFinished);
  // A level change by the backend ends the running level's tutorials as if the level had been
  // lost.
  Signals::Get<OnLevelChangedByBackend>().AddListener(this, [this] { OnLevelFinished(false); });
  Signals::Get<SpecialPieceCreated>().AddListener(this, &TutorialManager::OnSpecialPieceCreated);
  Signals::Get<RequestSpecialForcedMechanicsTutorialSignal>().AddListener(this, &TutorialManager::KeepCreatedPiece);
  Signals::Get<SpecialPieceConsumed>().AddListener(this, [](const Ref<Piece>& piece, Vec3) { CountUse(*piece); });
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      this, [this](const std::vector<Ref<Piece>>& pieces, Game::SpecialPiece::SpecialComboPieceType, Vec3) {
        for (const auto& piece : pieces)
          if (piece->IsSpecial) CountUse(*piece);  // a rainbow blaster also fires with a basic piece
        OnSpecialComboPiecesConsumed(pieces);
      });
}

// Clears what the last level left behind, then fills the queue in the order of showing: the
// level's own metas first, then the level-element tutorial, then the bonus tutorial. With
// tutorials disabled it stops after the clearing, so the board listener is not added and the queue
// stays empty.
void TutorialManager::OnLevelLoaded() {
  OnLevelFinished(false);  // a level that was dropped reported no end
  _shownTutorialCountInLevel = 0;
  _isSpecialPieceCreated = _hasLevelElementTutorialInThisLevel = false;
  ShouldTriggerForcedSpecialTutorial = IsActiveDynamicSpecialComboCheck = false;
  CachedSpecialPieceType = PieceType::None;
  _forcedSpecialPieceIdsInThisLevel.clear();
  if (AreTutorialsDisabled) return;

  Signals::Get<BoardStateChanged>().AddListener(this, &TutorialManager::OnBoardStateChanged);
  FindElementsOfLevel();
  const Level& level = *LevelManager::Instance()->CurrentLevel();
  for (const auto& meta : level.tutorialMetas)
    if (meta) Enqueue(meta);
  _hasLevelElementTutorialInThisLevel = _levelElementTutorial->CanShowTutorial(nullptr);
  if (_hasLevelElementTutorialInThisLevel) LevelTutorialQueue.push_back({_levelElementTutorial, nullptr});
  if (level.IsBonus() && _bonusLevelTutorial->CanShowTutorial(nullptr))
    LevelTutorialQueue.push_back({_bonusLevelTutorial, nullptr});
}

// Finds the kind of tutorial that takes this meta and queues both together; a meta that no kind
// accepts is dropped. Each kind is one shared object, so a second meta for the same kind replaces
// its TutorialMeta. The queue entry keeps its own meta for that reason, and ShowNextQueuedTutorial
// passes that one on.
void TutorialManager::Enqueue(const std::shared_ptr<TutorialBase::Meta>& meta) {
  const auto taker = std::find_if(_tutorialBases.begin(), _tutorialBases.end(), [&](const auto& tutorial) {
    // Without the propeller meter the propeller tutorial is not even asked, and the meta may go to
    // a later kind.
    if (tutorial->GetTutorialType() == TutorialType::Propeller && !PropellerSpawnController::IsMeterUsed())
      return false;
    return tutorial->CanShowTutorial(meta.get());
  });
  if (taker == _tutorialBases.end()) return;
  (*taker)->TutorialMeta = meta;
  LevelTutorialQueue.push_back({*taker, meta});

  // The cast gives null for metas of other kinds, which skips both blocks below. An id of -1 means
  // that the link names no piece or combo.
  const auto* link = dynamic_cast<const ForcedMechanicTM*>(meta.get());
  if (link && link->isSpecialPieceLink && link->specialPieceId != -1) {
    // While the rainbow blaster is active, a color blaster id is recorded as RainbowBlaster, so
    // HasAnyForcedTutorialInThisLevel has to be asked for that id.
    const bool isRainbow =
        RemoteConfigs::RainbowBlasterIsActive && BoardUtils::IsItemIdColorBlaster(link->specialPieceId);
    AddForcedTutorialWithSpecialPieceInThisLevel(isRainbow ? static_cast<int>(PieceType::RainbowBlaster)
                                                           : link->specialPieceId);
  }
  if (link && link->isSpecialPieceComboLink && link->specialPieceComboId != -1)
    AddForcedTutorialWithSpecialPieceInThisLevel(link->specialPieceComboId);
}

// Collects the ids of the level's elements without duplicates, in the order of the board cells,
// and puts the cursor of GetNewLevelElement back to the start.
void TutorialManager::FindElementsOfLevel() {
  _uniqueElementsInLevel.clear();
  _levelElementIndex = 0;
  const auto add = [this](std::optional<int> id) {
    // Fields that a cell leaves unset and ids without an entry in the tutorial infos are skipped.
    if (id && FindTutorialInfo(LevelElementInfos->levelElementInfos, &LevelElementInfo::cellId, *id))
      AddIfNotExists(_uniqueElementsInLevel, *id);
  };
  for (const auto& cell : LevelManager::Instance()->CurrentLevel()->boardCellMetas) {
    add(cell->pieceId);
    add(cell->obstacleId);
    for (const ShieldInfo& shield : cell->shieldInfos) add(static_cast<int>(shield.shieldType));
    add(cell->navigationId);
  }
}

// Continues where the last call stopped, so an id is looked at once per level. With the ids 7, 9
// and 12, of which 9 was shown before, three calls give 7, 12 and -1. The -1 means that nothing
// new is left.
int TutorialManager::GetNewLevelElement() {
  while (_levelElementIndex < _uniqueElementsInLevel.size()) {
    const int id = _uniqueElementsInLevel[_levelElementIndex++];
    if (!Contains(TutorialSaveData::ShownLevelElementIds, id) && !Contains(_levelElementTutorial->ElementsToShow, id))
      return id;
  }
  return -1;
}

// An item without a mission family counts as similar only to itself, so the result then holds just
// itemId.
std::vector<int> TutorialManager::GetSimilarNewElementIds(int itemId) {
  const auto family = MetaManager::TryGetMissionMeta(MetaManager::GetCustomMissionIdWithItemId(itemId));
  return family ? family->missionTargetIds : std::vector{itemId};
}

// Treats pieces that differ only in direction or color as one: either rocket gives both rockets,
// and a color blaster gives all six variants. The rainbow blaster and pieces of other types give
// an empty list, so callers must expect one.
std::vector<int> TutorialManager::GetSimilarSpecialPieceTypes(int pieceId) {
  using enum PieceType;
  const auto ids = [](auto... types) { return std::vector{static_cast<int>(types)...}; };
  const auto type = static_cast<PieceType>(pieceId);
  if (type == Propeller || type == Bomb) return {pieceId};
  if (BoardUtils::IsAnyRocketPieceType(type)) return ids(RocketHorizontal, RocketVertical);
  if (type == RainbowBlaster || !BoardUtils::IsAnyColorBlasterPieceType(type)) return {};
  return ids(ColorBlasterBlue, ColorBlasterGreen, ColorBlasterPurple, ColorBlasterRed, ColorBlasterYellow,
             ColorBlasterCoin);
}

bool TutorialManager::HasLevelElementTutorialInThisLevel(int itemId) const {
  if (!_hasLevelElementTutorialInThisLevel) return false;
  const int shown = _levelElementTutorial->GetShownLevelElementId();
  // An ordinary id must match the shown element exactly. A mission id such as 5003 matches when
  // the shown element is among the targets of that mission, and does not match when the mission is
  // unknown.
  if (itemId < FirstCustomMissionId || itemId > LastCustomMissionId) return itemId == shown;
  const auto mission = MetaManager::TryGetMissionMeta(itemId);
  return mission && Contains(mission->missionTargetIds, shown);
}

bool TutorialManager::HasAnyForcedTutorialInThisLevel(int specialPieceOrComboId) const {
  return Contains(_forcedSpecialPieceIdsInThisLevel, specialPieceOrComboId);
}

void TutorialManager::AddForcedTutorialWithSpecialPieceInThisLevel(int specialPieceOrComboId) {
  AddIfNotExists(_forcedSpecialPieceIdsInThisLevel, specialPieceOrComboId);
}

// Decides what to show each time the board hands control to the player. A freshly created special
// piece comes first, then the level's queue, then the adaptive tutorials. The first one shown ends
// the search, so the rest wait for a later move.
void TutorialManager::OnBoardStateChanged(BoardState oldState, BoardState newState) {
  if (newState != BoardState::UserControl || IsInTutorial) return;
  if (AreTutorialsDisabled || ApsStatus::isActive || ErrorReport::IsActiveTest) return;
  // The board also passes through user control just before a super power fires and before a shuffle.
  if (oldState == BoardState::SuperPowerSelected || BoardManager::Instance()->IsShuffleRequested) return;
  CachedSpecialPieceType = PieceType::None;

  const LevelManager& levels = *LevelManager::Instance();
  // Worked out before the tutorials run, because a pending popup also holds back the adaptive
  // tutorials. If a created-piece or queued tutorial is shown instead, the popup is not yet marked
  // as shown and comes up again at a later turn.
  const bool isConnectPopupDue =
      levels.CurrentLevel()->IsConnectItems() && !ConnectItemsGameModeSaveData::IsTutorialShown();
  if (!levels.IsFinishedNormalLevels()) {
    _isTutorialShown = ShowTutorialForCreatedPiece();
    if (_isTutorialShown || ShowNextQueuedTutorial()) return;
    _willHaveNewTutorialOnNextMove = false;  // the expected tutorial did not apply
    if (!isConnectPopupDue) ShowAdaptiveTutorial();
  }
  if (!isConnectPopupDue) return;
  // Marked before the request goes out, so the popup is asked for once even if control returns to
  // the player again soon.
  ConnectItemsGameModeSaveData::SetTutorialShown();
  SaveManager::SaveClassAtFrameEnd<ConnectItemsGameModeSaveData>();
  Signals::Get<RequestShowConnectItemGameModeTutorialPopup>().Dispatch();
}

bool TutorialManager::ShowTutorialForCreatedPiece() {
  // The exchange clears the flag whatever follows, so a created piece gets one chance: if it can't
  // be fired now, it is not tried again on the next move.
  if (!std::exchange(_isSpecialPieceCreated, false) || !TutorialBoardUtils::CanBeFired(_createdSpecialPiece))
    return false;
  _forcedSpecialPieceTutorial->OnSpecialPieceCreated(_createdSpecialPiece);
  if (_forcedSpecialPieceTutorial->CanShowTutorial(nullptr)) {
    ShowTutorial(_forcedSpecialPieceTutorial, nullptr);
    return true;
  }

  // The tutorial for the single piece did not apply, so the piece is tried together with a
  // neighbor it can combine with.
  const Ref<Piece> partner = TutorialBoardUtils::FindComboPartner(*_createdSpecialPiece);
  if (!partner) return false;
  const SpecialPiecePair pair{_createdSpecialPiece, partner};
  _forcedSpecialComboPieceTutorial->OnComboFound(pair, TutorialBoardUtils::ComboOf(pair));
  // During the dynamic combo check the tutorial is shown without asking CanShowTutorial; otherwise
  // its own conditions decide.
  if (!IsActiveDynamicSpecialComboCheck && !_forcedSpecialComboPieceTutorial->CanShowTutorial(nullptr)) return false;
  ShowTutorial(_forcedSpecialComboPieceTutorial, nullptr);
  return true;
}

bool TutorialManager::ShowNextQueuedTutorial() {
  while (!LevelTutorialQueue.empty()) {
    // Must be a copy, because pop_front destroys the entry while its tutorial and meta are still
    // needed.
    const TutorialMetaCombo next = LevelTutorialQueue.front();
    LevelTutorialQueue.pop_front();
    // The entry has already left the queue, so a tutorial that is not playable at this moment is
    // lost for the level and the next one is tried.
    if (!next.tutorial->IsPlayable(next.meta.get())) continue;
    ShowTutorial(next.tutorial, next.meta);
    return true;
  }
  return false;
}

// A later piece replaces an earlier one that has not been handled yet; the next turn of the player
// picks it up.
void TutorialManager::KeepCreatedPiece(const Ref<Piece>& piece) {
  _createdSpecialPiece = piece;
  _isSpecialPieceCreated = true;
}

void TutorialManager::OnSpecialPieceCreated(PieceType type, const Ref<Piece>& piece) {
  // The condition depends on the type: a propeller is kept only on the propeller tutorial level,
  // and other pieces only during the dynamic combo check.
  if (type == PieceType::Propeller ? LevelManager::Instance()->IsCurrentLevelPropellerTutorial()
                                   : IsActiveDynamicSpecialComboCheck)
    KeepCreatedPiece(piece);
}

void TutorialManager::OnSpecialComboPiecesConsumed(const std::vector<Ref<Piece>>& pieces) {
  // The player used up the kept piece in a combo of their own before its tutorial appeared, so the
  // pending tutorial is withdrawn. This combo is then left out of the use count, while other
  // combos are counted.
  if (IsActiveDynamicSpecialComboCheck && !_isTutorialShown && Contains(pieces, _createdSpecialPiece))
    _isSpecialPieceCreated = false;
  else
    TutorialSaveData::IncrementSpecialComboPieceUseCount();
}

// Also runs at the start of OnLevelLoaded, so it has to work when no level was running. Removing
// the board listener here keeps the next level from adding a second one. The tutorial is quit
// first, before the kinds are told about the end.
void TutorialManager::OnLevelFinished(bool isWon) {
  ForceQuitTutorial();
  LevelTutorialQueue.clear();
  _willHaveNewTutorialOnNextMove = false;
  Signals::Get<BoardStateChanged>().RemoveListener(this, &TutorialManager::OnBoardStateChanged);
  _levelElementTutorial->OnLevelFinished(isWon);
  _forcedSpecialPieceTutorial->OnLevelFinished(isWon);
  _forcedSpecialComboPieceTutorial->OnLevelFinished(isWon);
  _bonusLevelTutorial->OnLevelFinished();
  SaveManager::SaveClassAtFrameEnd<TutorialSaveData>();
  SaveManager::SaveClassAtFrameEnd<DynamicSmartTutorialSave>();
}
