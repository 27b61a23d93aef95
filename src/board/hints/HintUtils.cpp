/*
 * Splits candidate cells into colour groups and tries the cells of each group as starts of a link.
 * LinkEnumerator supplies the finished links, and the callbacks here rank them and decide when a
 * search may end. FindUniqueLongestLinkablesList can keep several links for a group, or the blob
 * once a link is long enough for a colour blaster, while
 * GetHinkLinkListBoardCellsUsingCandidateBoardCells keeps one at most and sorts the groups. Both
 * use up their candidates and borrow working lists from a static pool. They release the whole pool
 * at the end, so lists that a caller took earlier are invalid afterwards.
 */
#include "board/hints/HintUtils.h"

#include <algorithm>
#include <limits>

#include "board/grid/BoardSearches.h"
#include "board/grid/LinkRules.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/hints/LinkEnumerator.h"
#include "foundation/utils/Lists.h"

namespace Game::HintSystem {

using Game::Common::AddIfNotExists;
using Game::Common::Contains;

namespace {

template <class List>
int LengthOf(const List& list) {
  return static_cast<int>(list.size());
}

// The search ends at the first link of this length.
int BlasterLength() {
  // A requirement of -1 means that there is none. The limit of 11 then still lets long searches
  // end early.
  constexpr int withoutBlaster = 11;
  const int length = BoardUtils::GetSpecialPieceTypeMinimumRequirementForLink(PieceType::ColorBlasterRed);
  return length == -1 ? withoutBlaster : length;
}

// Moves the colour group of the first candidate from the candidates into `group`.
void TakeGroup(BoardCells& candidates, BoardCells& group, const BoardCells* controlGroup) {
  // The candidates must not be empty. The first one is put into the group here, so at least one
  // candidate is erased below and the loops of the callers come to an end.
  BoardCell& first = *candidates.front();
  group.assign(1, first);
  BoardUtils::FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(first, first, {}, group, controlGroup);
  std::erase_if(candidates, [&group](const Ref<BoardCell>& cell) { return Contains(group, cell); });
}

void AddToBlob(const BoardCells& link, BoardCells& blob, const BoardCells* controlGroup) {
  for (const auto& cell : link) AddIfNotExists(blob, cell);
  // A link of one cell has the same cell at both ends; AddIfNotExists keeps the blob free of
  // duplicates then, too.
  for (const auto& end : {link.front(), link.back()}) {
    BoardCells reached;
    BoardUtils::FindAllNeighboursRecursivelyWithSamePieceTypeBoardCells(*end, *end, link, reached, controlGroup);
    for (const auto& cell : reached) AddIfNotExists(blob, cell);
  }
}

// Returns true when a link reached the length of a colour blaster.
bool FindLongestFrom(LinkEnumerator& links, int counter, int maxLength, const BoardCells& prefix, BoardCell& start,
                     std::deque<BoardCells>& best, BoardCells& blob, const BoardCells* controlGroup) {
  const int blasterLength = BlasterLength();
  // Links are ranked by their cells in the control group, then by their length. Only the prefix can lie outside.
  const int outside = LengthOf(prefix) - HintUtils::GetOccurrenceCountInOtherList(prefix, controlGroup);
  // With -1 the first link found wins even when none of its cells is in the control group.
  int bestInside = best.empty() ? -1 : HintUtils::GetOccurrenceCountInOtherList(best.front(), controlGroup);
  bool hasBlaster = false;
  links.Run(counter, maxLength, prefix, start, [&](const LinkEnumerator::Path& path) {
    // Cells after the prefix are all in the control group, so the length is enough to count them.
    // A prefix of 3 cells with 1 inside gives 2 outside, and a path of 7 then has 5 inside.
    const int length = LengthOf(path), inside = controlGroup ? length - outside : 0;
    const int bestLength = best.empty() ? 0 : LengthOf(best.front());
    hasBlaster = length >= blasterLength;
    if (hasBlaster) AddToBlob(links.CellsOf(path), blob, controlGroup);
    // The links in `best` share one length, and the front one has the most cells inside. A link of
    // that length goes to the back when it has fewer inside, otherwise to the front.
    if (length == bestLength && inside < bestInside) {
      best.push_back(links.CellsOf(path));
    } else if (length == bestLength || std::pair(inside, length) > std::pair(bestInside, bestLength)) {
      // A better rank with another length drops the old links, even longer ones: 5 cells with 5
      // inside replace 6 cells with 4 inside, because (5, 5) is greater than (4, 6).
      if (length != bestLength) best.clear();
      best.push_front(links.CellsOf(path));
      bestInside = inside;
    }
    return !hasBlaster;
  });
  return hasBlaster;
}

void GrowBlob(BoardCells& blob, const BoardCells& group) {
  // A cell added in one pass can be the second neighbour of a cell that was passed over before, so
  // the passes go on until one adds nothing.
  for (std::size_t before = 0; before != blob.size();) {
    before = blob.size();
    for (const auto& cell : group)
      if (!Contains(blob, cell) && HintUtils::DoesBoardCellHasTwoNeighbourInList(*cell, blob)) blob.push_back(cell);
  }
}

void AddLongestLinksOfGroup(LinkEnumerator& links, const BoardCells& group, BoardCells& blob,
                            const BoardCells* controlGroup, std::vector<SpecialTypedLink>& result) {
  const auto typeOf = [](const BoardCells& link) { return HintUtils::GetSpecialPieceTypeForLength(LengthOf(link)); };
  // The pooled list still holds the blob of the previous group.
  blob.clear();
  std::vector<BoardCells> chosen;  // an empty entry stands for the blob, which may still grow
  const auto firstChosen = [&]() -> const BoardCells& { return chosen.front().empty() ? blob : chosen.front(); };
  std::deque<BoardCells> found;
  for (const auto& cell : group) {
    if (Contains(blob, cell)) continue;
    // A cell that can link to two cells of the blob joins it without a search of its own.
    if (HintUtils::DoesBoardCellHasTwoNeighbourInList(*cell, blob)) {
      blob.push_back(cell);
      continue;
    }
    found.clear();
    FindLongestFrom(links, 0, BlasterLength(), {}, *cell, found, blob, controlGroup);
    // From the first blaster link on, the blob replaces whatever the search from this cell has
    // found.
    if (!blob.empty()) found.assign(1, {});
    if (found.empty()) continue;
    const BoardCells& longest = blob.empty() ? found.front() : blob;
    const int length = LengthOf(longest);
    if (length < HintUtils::GetShortestSpecialLinkLength()) continue;
    // Links of different lengths stay side by side as long as they make the same piece. A link
    // that makes another piece is dropped unless it is longer, and then it replaces all the
    // others.
    if (!chosen.empty() && typeOf(longest) != typeOf(firstChosen())) {
      if (length <= LengthOf(firstChosen())) continue;
      chosen.clear();
    }
    std::move(found.begin(), found.end(), std::back_inserter(chosen));
    // A link through the whole group cannot be beaten from another start.
    if (length == LengthOf(group)) break;
  }
  if (chosen.empty()) return;
  // The blob must be full-grown before its type is read, since the type follows from its length.
  if (chosen.front().empty()) GrowBlob(blob, group);
  const PieceType type = typeOf(firstChosen());
  for (BoardCells& link : chosen) result.push_back({link.empty() ? blob : std::move(link), type});
}

// Sets `best` to the link that FindLongestFrom would put first. Where no link can reach the length of a colour blaster
// that is the last of the longest links, so a reversed search may stop at the first one that cannot be beaten.
void FindBestFrom(LinkEnumerator& links, int maxLength, int groupSize, BoardCell& start, LinkEnumerator::Path& best) {
  // With a blaster length of 11, a limit of 20 and a group of 6, both values are 6 and the search
  // runs reversed until the first link of 6. With a group of 14 they are 14 and 11, and it runs
  // forwards until a link has 11 cells.
  const int longestPossible = std::min(maxLength, groupSize), enough = std::min(longestPossible, BlasterLength());
  links.IsReversed = longestPossible < BlasterLength();
  best.clear();
  links.Run(0, maxLength, {}, start, [&](const LinkEnumerator::Path& path) {
    // The path has to be copied because the enumerator goes on changing it. Forwards a later link
    // of equal length wins, reversed the earlier one stays.
    if (path.size() > best.size() || (path.size() == best.size() && !links.IsReversed)) best = path;
    return LengthOf(path) < enough;
  });
}

}  // namespace

void HintUtils::FindLongestLinkableBoardCellList(int recursionIterationCounter, int maxAllowedLength,
                                                 BoardCell& controlBoardCell, const BoardCells& tempResult,
                                                 std::deque<BoardCells>& bestResult,
                                                 BoardCells& colorBlasterLinkBoardCells,
                                                 bool forceRecalculateNeighbours, bool& shouldStopIteration,
                                                 const BoardCells* existenceCheckList) {
  // Callers can pass the same flag and `bestResult` to several calls: the results add up, and once
  // a blaster link is found the remaining calls do nothing.
  if (shouldStopIteration) return;
  LinkEnumerator links(forceRecalculateNeighbours, existenceCheckList);
  shouldStopIteration = FindLongestFrom(links, recursionIterationCounter, maxAllowedLength, tempResult,
                                        controlBoardCell, bestResult, colorBlasterLinkBoardCells, existenceCheckList);
}

std::vector<SpecialTypedLink> HintUtils::FindUniqueLongestLinkablesList(BoardCells& candidateBoardCells,
                                                                        bool forceRecalculateNeighbours,
                                                                        const BoardCells* controlGroup) {
  std::vector<SpecialTypedLink> result;
  LinkEnumerator links(forceRecalculateNeighbours, controlGroup);
  // Both references stay valid while the pool grows, because it moves only the pointers to the
  // lists.
  BoardCells &group = GetNewBoardCellList(), &blob = GetNewBoardCellList();
  while (!candidateBoardCells.empty()) {
    TakeGroup(candidateBoardCells, group, controlGroup);
    if (LengthOf(group) >= GetShortestSpecialLinkLength())
      AddLongestLinksOfGroup(links, group, blob, controlGroup, result);
  }
  ReleaseAllBoardCellList();
  return result;
}

std::vector<BoardCells> HintUtils::GetHinkLinkListBoardCellsUsingCandidateBoardCells(
    int maxLinkCount, int minLinkLength, BoardCells& candidateBoardCells, bool checkExistenceCountInCandidates) {
  using Path = LinkEnumerator::Path;
  LinkEnumerator links(false, nullptr);
  // The marks must be set before the loop below, which removes the cells from the candidates.
  std::vector<char> isCandidate(static_cast<std::size_t>(links.CellCount()));
  for (const auto& cell : candidateBoardCells) isCandidate.at(static_cast<std::size_t>(links.IndexOf(*cell))) = true;
  const auto candidatesIn = [&isCandidate](const Path& path) {
    return std::count_if(path.begin(), path.end(), [&isCandidate](int index) { return isCandidate[index]; });
  };
  // The number of candidates counts before the length: a link of 5 with 3 candidates ranks above a
  // link of 8 with 2.
  const auto rankOf = [&](const Path& path) { return std::pair(candidatesIn(path), path.size()); };

  std::vector<Path> bestOfGroups;
  BoardCells& group = GetNewBoardCellList();
  Path found;
  while (!candidateBoardCells.empty()) {
    // Without a control group the colour group can also take in cells that are not candidates.
    TakeGroup(candidateBoardCells, group, nullptr);
    if (LengthOf(group) < minLinkLength) continue;
    const auto candidatesInGroup = std::count_if(
        group.begin(), group.end(), [&](const Ref<BoardCell>& cell) { return isCandidate[links.IndexOf(*cell)]; });
    Path best;
    for (const auto& cell : group) {
      FindBestFrom(links, maxLinkCount, LengthOf(group), *cell, found);
      if (LengthOf(found) < minLinkLength) continue;
      // Such a link is as long as the limit and the group allow and holds each candidate of the
      // group, so the other starts need no search.
      const bool isPerfect =
          LengthOf(found) >= std::min(maxLinkCount, LengthOf(group)) && candidatesIn(found) == candidatesInGroup;
      if (isPerfect || (checkExistenceCountInCandidates ? rankOf(found) > rankOf(best) : found.size() > best.size()))
        best = found;
      if (isPerfect) break;
    }
    if (!best.empty()) bestOfGroups.push_back(std::move(best));
  }
  ReleaseAllBoardCellList();

  // Groups of equal rank keep the order in which their first candidates came. The candidate count
  // decides here even when `checkExistenceCountInCandidates` is false.
  std::stable_sort(bestOfGroups.begin(), bestOfGroups.end(),
                   [&rankOf](const Path& a, const Path& b) { return rankOf(a) > rankOf(b); });
  std::vector<BoardCells> result;
  for (const Path& path : bestOfGroups) result.push_back(links.CellsOf(path));
  return result;
}

PieceType HintUtils::GetSpecialPieceTypeForLength(int count) {
  const PieceType type = BoardUtils::GetSpecialPieceTypeForLinkLength(count);
  return BoardUtils::IsAnyColorBlasterPieceType(type) ? PieceType::ColorBlasterRed : type;
}

int HintUtils::GetShortestSpecialLinkLength() {
  const int length = BoardUtils::GetMinimumSpecialPieceRequirement();
  // The largest int makes each test for a link that is too short succeed, so no group is searched.
  return length == -1 ? std::numeric_limits<int>::max() : length;
}

int HintUtils::GetOccurrenceCountInOtherList(const BoardCells& firstList, const BoardCells* otherList) {
  if (!otherList) return 0;
  return static_cast<int>(std::count_if(firstList.begin(), firstList.end(), [otherList](const Ref<BoardCell>& cell) {
    return Contains(*otherList, cell);
  }));
}

bool HintUtils::DoesBoardCellHasTwoNeighbourInList(const BoardCell& controlBoardCell, const BoardCells& boardCells) {
  int count = 0;
  for (const auto& cell : boardCells)
    if (controlBoardCell.CanLinkStep(*cell) && ++count == 2) return true;
  return false;
}

BoardCells& HintUtils::GetNewBoardCellList() {
  if (BoardCellListPoolFree.empty()) {
    BoardCellListPoolFree.push_back(std::make_unique<BoardCells>());
    // The clamp keeps a negative setting from turning into a huge size: -1 reserves 0 cells and
    // 500 reserves 100.
    BoardCellListPoolFree.back()->reserve(
        static_cast<std::size_t>(std::clamp(HintSystemRemoteSettings::SmartMaxLinkLength, 0, 100)));
  }
  BoardCellListPoolInUse.push_back(std::move(BoardCellListPoolFree.front()));
  BoardCellListPoolFree.pop_front();
  return *BoardCellListPoolInUse.back();
}

void HintUtils::ReleaseAllBoardCellList() {
  // Lists go back only while the free ones are fewer than twice those in use. With 2 in use, 3
  // free ones grow to 5, but with 4 free ones the 2 are destroyed.
  if (BoardCellListPoolFree.size() < 2 * BoardCellListPoolInUse.size())
    for (auto list = BoardCellListPoolInUse.rbegin(); list != BoardCellListPoolInUse.rend(); ++list) {
      (*list)->clear();
      BoardCellListPoolFree.push_back(std::move(*list));
    }
  BoardCellListPoolInUse.clear();
}

}  // namespace Game::HintSystem
