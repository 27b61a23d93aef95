/*
 * Prompts the player to fire a combo of two special pieces, either one that is on the board or one
 * prepared by linking a rocket next to a suitable partner. Once the remote config has loaded,
 * board signals keep a list of special pieces up to date. CheckTutorial applies the configured
 * limits and picks the mode. The rocket mode takes two calls: the first shows the link, a signal
 * then stores the created piece, and the next call shows the combo.
 */
#include "guidance/tutorials/adaptive/ComboForceTapTutorialController.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/kinds/ForcedTutorials.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

ENGINE_COMPONENT(ComboForceTapTutorialController);

namespace Game::ComboForceTapTutorial {

namespace {

using Settings = ComboForceTapTutorialRemoteConfigs;
using Saved = ComboForceTapTutorialSave;

const RemoteConfigDefinitionClass<Settings> comboTapSettings;
const SaveDefinitionClass<Saved> comboTapSave;

// Values of ComboForceType; with 0 the controller never starts to listen.
constexpr int ExistingCombo = 1, RocketThenCombo = 2;
// Limits the number of link searches. The cut comes after sorting, so the best candidates remain.
constexpr std::size_t MostCandidates = 50;

// Lower goes first; a rocket is no partner.
std::optional<int> PartnerRank(const Ref<Piece>& piece) {
  if (!TutorialBoardUtils::CanBeFired(piece)) return std::nullopt;
  const PieceType type = piece->GetPieceType();
  if (BoardUtils::IsAnyColorBlasterPieceType(type)) return 0;
  if (type == PieceType::Propeller) return 1;
  return type == PieceType::Bomb ? std::optional(2) : std::nullopt;
}

// A link that is long enough for a rocket and ends just above or below the piece; empty when there is none.
std::vector<Vec2Int> FindRocketLinkNextTo(const Piece& piece) {
  // -1 means that there is no link length to search for.
  const int length = BoardUtils::GetSpecialPieceTypeMinimumRequirementForLink(PieceType::RocketHorizontal);
  if (length == -1) return {};
  for (const Direction direction : {Direction::Top, Direction::Down}) {
    BoardCell* end = BoardUtils::TryGetBoardCellFromDirection(piece.Location, direction);
    // The search starts from this cell, so it must exist and hold a basic piece.
    if (!end || !end->Piece() || !end->Piece()->IsBasic) continue;
    std::vector<Vec2Int> link;
    // The search begins at the cell beside the partner, but the player must finish there.
    // Inserting at the front reverses the order: cells found as A, B, C become C, B, A.
    for (const auto& cell : BoardUtils::TryGetFirstAvailableLinkWithStartingBoardCell(*end, length))
      link.insert(link.begin(), cell->Location());
    if (TutorialBoardUtils::CanBeLinked(link)) return link;
  }
  return {};
}

}  // namespace

void ComboForceTapTutorialController::OnCreated() {
  // A duplicate of the singleton must not subscribe as well.
  Singleton::OnCreated();
  if (IsInstance())
    MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &ComboForceTapTutorialController::ListenToBoard});
}

void ComboForceTapTutorialController::ListenToBoard() {
  // The exchange stops a second loading from adding the listeners twice. Type 0 returns before it,
  // so a later loading with another type can still start them.
  if (Settings::ComboForceType == 0 || std::exchange(_isListening, true)) return;
  // The board is built after it enters NotInBoardPlay, so its pieces are listed when it leaves that state.
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState oldState, BoardState newState) {
    // Drops a pending combo step, so that it does not carry over to the next board.
    if (newState == BoardState::NotInBoardPlay) _isInType2Tutorial = false;
    if (oldState == BoardState::NotInBoardPlay) _specialPieces = BoardUtils::GetAllSpecialPiecesInBoard();
  });
  Signals::Get<SpecialPieceCreated>().AddListener(this, [this](PieceType, const Ref<Piece>& piece) {
    Common::AddIfNotExists(_specialPieces, piece);
    // The piece made during the rocket step becomes the second half of the pair. If several are
    // made, the last one counts.
    if (_isInType2Tutorial) _comboPieces[1] = piece;
  });
  Signals::Get<SpecialPieceConsumed>().AddListener(
      this, [this](const Ref<Piece>& piece, Vec3) { std::erase(_specialPieces, piece); });
  Signals::Get<SpecialComboPiecesConsumed>().AddListener(
      this, [this](const std::vector<Ref<Piece>>& pieces, SpecialPiece::SpecialComboPieceType, Vec3) {
        Common::RemoveRangeIfExists(_specialPieces, pieces);
        // Counts combos made without a prompt too, so players who already use them reach
        // ComboForceCountForSkip and are left alone.
        ++Saved::ActivatedComboCount;
      });
  Signals::Get<TutorialStateChanged>().AddListener(this, [this](bool isShown, TutorialType) {
    if (!isShown) OnTutorialEnded();
  });
}

void ComboForceTapTutorialController::CheckTutorial() {
  // Needs a current level, as the move count is read before any limit is checked.
  const int level = GlobalSaveData::Level(), moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
  // The level and move ranges include both ends: with 5 to 10 moves configured, 5 and 10 both
  // pass. The limits also apply to the second step of the rocket mode.
  if (Saved::ShownCount >= Settings::ComboForceCount ||
      Saved::ActivatedComboCount >= Settings::ComboForceCountForSkip || level < Settings::ComboForceActiveLevel ||
      level > Settings::ComboForceMaxLevel || moves < Settings::ComboForceMinMoves ||
      moves > Settings::ComboForceMaxMoves)
    return;
  if (Settings::ComboForceType == ExistingCombo) {
    if (const auto pair = TutorialBoardUtils::FindCombo()) ShowComboTutorial(*pair);
  } else if (Settings::ComboForceType == RocketThenCombo) {
    // Reads and clears the flag in one go. If the pair no longer forms a combo, nothing is shown
    // now and the next call starts again with a rocket link.
    if (!std::exchange(_isInType2Tutorial, false)) return TryShowRocketStep();
    if (TutorialBoardUtils::IsCombo(_comboPieces)) ShowComboTutorial(_comboPieces);  // they may have fallen apart
  }
}

void ComboForceTapTutorialController::ShowComboTutorial(const SpecialPiecePair& pair) {
  const std::shared_ptr<ForcedMechanicTM> meta = TutorialBoardUtils::MakeComboMeta(pair);
  meta->isForced = true;
  meta->customTranslationKey = comboTapComboTutorialText.term;
  const auto tutorial = std::make_shared<ForcedMechanicTutorial>();
  // Counts on finishing, not on showing. The rocket step has no such handler, so a rocket link and
  // its combo count as one.
  tutorial->OnTutorialFinished.Add(this, [] {
    ++Saved::ShownCount;
    SaveManager::SaveClassAtFrameEnd<Saved>();
  });
  TutorialManager::Instance()->ShowTutorial(tutorial, meta);
}

void ComboForceTapTutorialController::TryShowRocketStep() {
  std::vector<Ref<Piece>> candidates;
  // Walks backwards to put the newest pieces first, and the stable sort keeps that order within a
  // rank. Bombs A and B followed by propeller C give C, B, A.
  std::copy_if(_specialPieces.rbegin(), _specialPieces.rend(), std::back_inserter(candidates),
               [](const Ref<Piece>& piece) { return PartnerRank(piece).has_value(); });
  std::stable_sort(candidates.begin(), candidates.end(),
                   [](const Ref<Piece>& a, const Ref<Piece>& b) { return PartnerRank(a) < PartnerRank(b); });
  if (candidates.size() > MostCandidates) candidates.resize(MostCandidates);
  // The first candidate with a usable link wins; without one, no tutorial is shown.
  for (const auto& candidate : candidates)
    if (std::vector<Vec2Int> link = FindRocketLinkNextTo(*candidate); !link.empty())
      return ShowRocketStep(candidate, std::move(link));
}

void ComboForceTapTutorialController::ShowRocketStep(const Ref<Piece>& partner, std::vector<Vec2Int> link) {
  // The second half stays null until SpecialPieceCreated fills it, which happens only while the
  // flag below is set.
  _comboPieces = {partner, nullptr};
  _isInType2Tutorial = true;
  const auto meta = std::make_shared<ForcedMechanicTM>();
  meta->tutorialCellLocations = std::move(link);
  meta->isSpecialPieceLink = meta->isForced = true;
  meta->specialPieceId =
      static_cast<int>(Engine::Random().Range(0, 2) == 0 ? PieceType::RocketHorizontal : PieceType::RocketVertical);
  meta->highlightCellLocations = {partner->Location};  // keeps the text box off it
  // Holds a finished sentence, not a term as in ShowComboTutorial, because the partner's name has
  // to be filled in first.
  meta->customTranslationKey =
      Engine::Replace(comboTapRocketTutorialText.Text(), "{{SpecialPiece}}", NameOf(partner->GetPieceType()));
  TutorialManager::Instance()->ShowTutorial(std::make_shared<ForcedMechanicTutorial>(), meta);
  // Set after ShowTutorial, so that an end signal sent during that call finds no piece to put
  // back.
  _liftedPiece = partner;
  partner->MoveToUILayerForTutorial();
  TutorialBoardUtils::ShowHighlighter({});
}

// Also runs when the tutorial is quit by force.
void ComboForceTapTutorialController::OnTutorialEnded() {
  // Runs at the end of tutorials of any kind. Taking the piece out makes a repeated signal
  // harmless, and without a lifted piece the highlighter is left alone.
  const Ref<Piece> piece = std::exchange(_liftedPiece, nullptr);
  if (!piece) return;
  // A piece that has gone back to the pool is not moved, but the highlighter still has to go.
  if (!piece->IsInPool) piece->MoveToDefaultLayerAfterTutorial();
  TutorialBoardUtils::HideHighlighter();
}

// Gives an empty string for other types, which would leave a gap in the sentence. The types that
// PartnerRank accepts all have a name here.
std::string ComboForceTapTutorialController::NameOf(PieceType type) const {
  if (BoardUtils::IsAnyColorBlasterPieceType(type)) return colorBlasterLocalizedString;
  if (BoardUtils::IsAnyRocketPieceType(type)) return rocketLocalizedString;
  if (type == PieceType::Propeller) return propellerLocalizedString;
  return type == PieceType::Bomb ? bombLocalizedString.Text() : std::string();
}

}  // namespace Game::ComboForceTapTutorial
