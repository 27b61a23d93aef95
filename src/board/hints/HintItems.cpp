/*
 * Searches the board for moves worth hinting and stores them as Pairs of touching special pieces
 * and Links of cells. UpdateHintData clears the old results and runs a list of collectors in order
 * of preference, which add what still fits under MaxDifferentTargetLinkCount. The link collectors
 * choose candidate cells and pass the links they get through AddNewTargetLinkLists, which rejects
 * a link that shares a cell with an earlier result.
 */
#include "board/hints/HintItems.h"

#include <algorithm>

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/hints/HintUtils.h"
#include "board/items/Shield.h"
#include "board/pieces/Piece.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"

namespace Game::HintSystem {

using Game::Common::Contains;

namespace {

BoardCells ThoseThatTakeNearbyDamage(BoardCells cells) {
  std::erase_if(cells, [](const Ref<BoardCell>& cell) { return !cell->CanTakeDamage(DamageType::Nearby, -1, true); });
  return cells;
}

// A tap does not fire the special pieces under clouds.
BoardCells SpecialPiecesThatCanBeFired() {
  BoardCells cells = BoardUtils::GetAllSpecialPiecesBoardCellsInBoard();
  std::erase_if(cells, [](const Ref<BoardCell>& cell) { return cell->HasAnyHidingShield(); });
  return cells;
}

int PriorityOf(const HintItems::PiecePair& pair) {
  return BoardUtils::GetPieceTypePriorityValue(pair.first->GetPieceType()) +
         BoardUtils::GetPieceTypePriorityValue(pair.second->GetPieceType());
}

}  // namespace

void HintItems::Clear() {
  Links.clear();
  Pairs.clear();
}

void HintItems::UpdateHintData() {
  using Collector = void (HintItems::*)();
  const auto collect = [this](int maxLinkCount, std::initializer_list<Collector> collectors) {
    // Set before the collectors run, because AddLinksAmongAllPieces and AddLinksNear pass it on to
    // the link search.
    _maxLinkCount = maxLinkCount;
    // The limit is tested before each collector, so the list order is the priority: with a limit
    // of 5, the remaining searches are skipped once 5 results exist.
    for (const Collector collector : collectors)
      if (!IsEnoughTargetLinkFound()) (this->*collector)();
  };
  Clear();
  if (HintSystemRemoteSettings::UseSmartHint == 1)
    collect(HintSystemRemoteSettings::SmartMaxLinkLength,
            {&HintItems::CheckForSpecialLink, &HintItems::CheckForSpecialPieceCreatorLinks,
             &HintItems::CheckForNearbyDamagingObstacles, &HintItems::CheckForNearbyDamagingPieces,
             &HintItems::CheckAroundShields, &HintItems::CheckAroundMovementTargets, &HintItems::GetSpecialHint,
             &HintItems::GetRandomHint});
  else
    collect(HintSystemRemoteSettings::NonSmartMaxLinkLength,
            {&HintItems::GetRandomHint, &HintItems::CheckForSpecialLink, &HintItems::GetSpecialHint});
}

void HintItems::CheckForSpecialLink() {
  for (const auto& cell : SpecialPiecesThatCanBeFired()) {
    const Ref<Piece> piece = cell->Piece();
    std::vector<Ref<Piece>> touching;
    BoardUtils::FindAllNeighbourSpecialPiecesAndAddToResult(*piece, false, RemoteConfigs::AreSpecialPiecesLinkable,
                                                            touching);
    // Two touching pieces can find each other: A's turn stores (A, B), and in B's turn the
    // reversed lookup finds (A, B) and stores nothing.
    for (const auto& other : touching)
      if (!IsEnoughTargetLinkFound() && !Contains(Pairs, PiecePair(other, piece))) Pairs.emplace_back(piece, other);
  }
  // Sorts only the pairs that were kept; pairs with equal sums, such as 3 + 1 and 2 + 2, stay in
  // scan order.
  std::stable_sort(Pairs.begin(), Pairs.end(),
                   [](const PiecePair& a, const PiecePair& b) { return PriorityOf(a) > PriorityOf(b); });
}

void HintItems::CheckForSpecialPieceCreatorLinks() {
  AddLinksAmongAllPieces(HintUtils::GetShortestSpecialLinkLength());
}

void HintItems::CheckForNearbyDamagingObstacles() {
  AddLinksNear(ThoseThatTakeNearbyDamage(BoardUtils::DoesBoardContainNearbyDamagableObstacles()),
               BoardUtils::GetNeighbors4D);
}

void HintItems::CheckForNearbyDamagingPieces() {
  AddLinksNear(ThoseThatTakeNearbyDamage(BoardUtils::DoesBoardContainNearbyDamagablePieces()),
               BoardUtils::GetNeighbors4D);
}

void HintItems::CheckAroundShields() {
  BoardCells shielded = BoardUtils::DoesBoardContainShield();
  // A cell stays when at least one of its shields can take nearby damage; none_of is true for an
  // empty list, so a cell without shields is dropped.
  std::erase_if(shielded, [](const Ref<BoardCell>& cell) {
    return std::none_of(cell->Shields.begin(), cell->Shields.end(),
                        [](const Ref<Shield>& shield) { return shield->CanTakeDamage(DamageType::Nearby, -1, true); });
  });
  AddLinksNear(shielded, BoardUtils::GetNeighbors4D);
}

void HintItems::CheckAroundMovementTargets() {
  AddLinksNear(BoardUtils::DoesBoardContainMovementTarget(), BoardUtils::GetNeighborsFromBelow);
}

void HintItems::GetSpecialHint() {
  // Each special piece becomes a link of one cell, which stands for a tap.
  std::vector<BoardCells> links;
  for (const auto& cell : SpecialPiecesThatCanBeFired()) links.push_back({cell});
  Engine::VisualRandom().Shuffle(links);  // how long the player waits must not change the pieces that fall
  AddNewTargetLinkLists(std::move(links));
}

void HintItems::GetRandomHint() {
  // With nothing found yet, a link of the smallest accepted length will do; otherwise only links
  // long enough for a special piece are added. In the non-smart order this runs first, right after
  // Clear, so the smallest length applies.
  AddLinksAmongAllPieces(IsEmpty() ? RemoteConfigs::MinAcceptedBasicPieceLinkCount
                                   : HintUtils::GetShortestSpecialLinkLength());
}

void HintItems::AddLinksAmongAllPieces(int minLinkLength) {
  BoardCells candidates = BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
  AddNewTargetLinkLists(
      HintUtils::GetHinkLinkListBoardCellsUsingCandidateBoardCells(_maxLinkCount, minLinkLength, candidates, false));
}

void HintItems::AddLinksNear(const BoardCells& targets, BoardCells (*neighboursOf)(const BoardCell&)) {
  BoardCells candidates;
  // Targets close together can share a neighbour, so a candidate is added only if it is not in the
  // list yet.
  for (const auto& target : targets)
    for (const auto& cell : neighboursOf(*target))
      if (cell->IsActive() && cell->Piece() && cell->Piece()->IsBasic && !cell->HasAnyHidingShield())
        Game::Common::AddIfNotExists(candidates, cell);
  if (candidates.empty()) return;
  AddNewTargetLinkLists(HintUtils::GetHinkLinkListBoardCellsUsingCandidateBoardCells(
      _maxLinkCount, RemoteConfigs::MinAcceptedBasicPieceLinkCount, candidates, true));
}

void HintItems::AddNewTargetLinkLists(std::vector<BoardCells> links) {
  const auto isTaken = [this](const Ref<BoardCell>& cell) { return IsBoardCellAlreadyInFoundList(cell); };
  // An accepted link counts at once for those after it: from ABC, CDE and FGH, the first and third
  // are stored, and the second is dropped for sharing C. The input order therefore decides which
  // link wins.
  for (BoardCells& link : links)
    if (!IsEnoughTargetLinkFound() && std::none_of(link.begin(), link.end(), isTaken)) Links.push_back(std::move(link));
}

bool HintItems::IsEnoughTargetLinkFound() const {
  return static_cast<int>(Links.size() + Pairs.size()) >= HintSystemRemoteSettings::MaxDifferentTargetLinkCount;
}

bool HintItems::IsBoardCellAlreadyInFoundList(const Ref<BoardCell>& boardCell) const {
  const Piece* piece = boardCell->Piece();
  // Links hold cells and Pairs hold pieces, so the cell is matched both by itself and by its
  // piece. This keeps GetSpecialHint from offering a tap on a piece that is already part of a
  // pair.
  return std::any_of(Links.begin(), Links.end(), [&](const BoardCells& link) { return Contains(link, boardCell); }) ||
         std::any_of(Pairs.begin(), Pairs.end(),
                     [piece](const PiecePair& pair) { return pair.first == piece || pair.second == piece; });
}

}  // namespace Game::HintSystem
