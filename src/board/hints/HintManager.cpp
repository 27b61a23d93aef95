/*
 * Runs the idle hint and the special-piece icons, driven by board signals. Idle hints go round a
 * loop: StartHintTimer waits, ShowHint searches if needed, AnimateHints plays the pairs and then
 * the links, and the timer starts again. The running animation keeps its tweens, particles and
 * icon cells in members, so DisableHighlight can undo them when the routine is stopped halfway.
 * InterruptAll also marks the found items as outdated, so the next hint searches the board again.
 * The icons on possible links take a separate path, from a link search through ShowIcons to the
 * pieces.
 */
#include "board/hints/HintManager.h"

#include <numbers>

#include "board/effects/particles/MultipleParticleSystemParent.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/items/ThemeManager.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/ObstacleSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/remote_config/RemoteConfigDefinitionClass.h"

ENGINE_COMPONENT(HintManager);

namespace Game::HintSystem {

namespace {

const RemoteConfigDefinitionClass<HintSystemRemoteSettings> hintRemote;

constexpr float PairDuration = 2, WigglePause = 0.75f, WiggleInterval = 0.075f, WiggleDuration = 1.5f;
constexpr Vec3 WiggleRotation(0, 0, 15);

BoardCells LongestOf(BoardCells candidates, bool shouldUseControlGroup) {
  // Copied before the search, so that the control group stays complete whatever the search does
  // with candidates.
  const BoardCells controlGroup = candidates;
  BoardCells longest;
  // Only a strictly longer link replaces the best so far, so the first of equally long links wins.
  // Without links the result is empty.
  for (SpecialTypedLink& link :
       HintUtils::FindUniqueLongestLinkablesList(candidates, true, shouldUseControlGroup ? &controlGroup : nullptr))
    if (link.Cells.size() > longest.size()) longest = std::move(link.Cells);
  return longest;
}

bool AreIconsAllowed() {
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  return GlobalSaveData::IsHintDisplayActive() && level && !level->IsConnectItems();
}

// An icon would puzzle a player who has not fired such a piece yet, unless a tutorial explains it or has done so.
bool IsSpecialPieceKnown(PieceType type) {
  return TutorialManager::AreTutorialsDisabled || TutorialManager::IsRunning() ||
         TutorialSaveData::GetSpecialPieceUseCount(type) > 0 ||
         Game::Common::Contains(TutorialSaveData::ShownSpecialPieces, static_cast<int>(type));
}

Ref<MultipleParticleSystemParent> HintParticleFor(const Piece& piece) {
  if (piece.GetPieceType() == PieceType::CoinPiece) return ParticleManager::GetColoredPieceHintParticle(PieceType::Red);
  return piece.IsBasic ? ParticleManager::GetColoredPieceHintParticle(piece.GetPieceType())
                       : ParticleManager::GetHighlightParticle();
}

}  // namespace

void HintManager::OnCreated() {
  Singleton::OnCreated();
  // A second copy leaves here without adding listeners, so it does not handle the same signals
  // again.
  if (!IsInstance()) return;
  Signals::Get<LinkFinished>().AddListener(this, &HintManager::StartHintTimer);
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState, BoardState now) { OnBoardStateChanged(now); });
  Signals::Get<LinkStackChanged>().AddListener(
      this, [this](const std::vector<Ref<Piece>>& link, bool) { BoardLinkController_OnLinkStackChanged(link); });
  Signals::Get<AllColumnsAreStabilized>().AddListener(this, &HintManager::OnUpdateHintRequested);
  Signals::Get<LevelLoaded>().AddListener(this, &HintManager::OnUpdateHintRequested);
  Signals::Get<RequestUpdateHint>().AddListener(this, &HintManager::OnUpdateHintRequested);
  Signals::Get<RequestUpdateHintForGivenBoardCells>().AddListener(
      this, &HintManager::OnUpdateHintForGivenBoardCellsRequested);
  Signals::Get<LevelCreated>().AddListener(this, &HintManager::OnLevelCreated);
  // Renews only the stored results; a running hint goes on with its own copy, and the timer is not
  // touched.
  Signals::Get<RequestUpdateHintDataInstantly>().AddListener(this, [this] { _items.UpdateHintData(); });
  Signals::Get<LevelMissionUpdate>().AddListener(this, [this] { _targets.ArmIfFewTargetsRemain(); });
}

BoardCells HintManager::GetLongestLink(bool shouldUseControlGroup) {
  return LongestOf(BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield(), shouldUseControlGroup);
}

int HintManager::GetLongestLinkCountForGivenBoardCells(BoardCells candidateBoardCells, bool shouldUseControlGroup) {
  return static_cast<int>(LongestOf(std::move(candidateBoardCells), shouldUseControlGroup).size());
}

bool HintManager::IsWaitingForPlayer() {
  return BoardManager::Instance()->BoardState == BoardState::UserControl && !TutorialManager::IsRunning();
}

bool HintManager::CanDecorateBoard() {
  const BoardState state = BoardManager::Instance()->BoardState;
  return AreIconsAllowed() && state != BoardState::MissionCompleted &&
         state != BoardState::MissionCompletedPieceConversion;
}

void HintManager::OnLevelCreated() {
  // Interrupting also sets _shouldHintChange, so the first hint of the level runs a new search.
  // Until then the cleared items keep TargetLinkList from returning cells of the previous level.
  InterruptAll();
  _items.Clear();
  _targets.OnLevelCreated();
}

void HintManager::OnBoardStateChanged(BoardState newState) {
  if (newState == BoardState::UserControl) {
    StartHintTimer();
    return _targets.ArmIfFewTargetsRemain();
  }
  if (newState == BoardState::MissionCompletedPieceConversion && HintSystemRemoteSettings::SpecialHintOnBasicPieces)
    HideAllIcons(false);
  InterruptAll();
}

void HintManager::BoardLinkController_OnLinkStackChanged(const std::vector<Ref<Piece>>& linkStack) {
  if (!linkStack.empty()) InterruptAll();
}

void HintManager::OnUpdateHintRequested() {
  StartHintTimer();
  if (!HintSystemRemoteSettings::SpecialHintOnBasicPieces || !CanDecorateBoard()) return;
  BoardCells cells = BoardUtils::GetAllBasicPieceBoardCellsWithoutAnyHidingShield();
  // Old icons go first, because ShowIcons only adds them, and a piece that is no longer part of a
  // link would keep its icon.
  HideAllIcons(false);
  ShowIcons(HintUtils::FindUniqueLongestLinkablesList(cells, false, nullptr));
}

void HintManager::OnUpdateHintForGivenBoardCellsRequested(const BoardCells& boardCells, bool shouldHideVisuals,
                                                          bool shouldUseControlGroup) {
  if (!HintSystemRemoteSettings::SpecialHintsDuringLink || !AreIconsAllowed()) return;
  if (_isShown) DisableHighlight();
  if (shouldHideVisuals) HideAllIcons(true);
  BoardCells candidates = boardCells;
  ShowIcons(HintUtils::FindUniqueLongestLinkablesList(candidates, true, shouldUseControlGroup ? &boardCells : nullptr));
}

// Restarts the wait from zero and clears the hint on screen, but leaves _shouldHintChange alone,
// so the loop can replay the items it has.
void HintManager::StartHintTimer() {
  DisableHighlight();
  _hintTimer.Stop();
  _hintTimer = StartRoutine(RunHintTimer());
}

Engine::Task<> HintManager::RunHintTimer() {
  co_await Engine::Seconds(HintSystemRemoteSettings::HintWaitTime);
  ShowHint();
}

void HintManager::ShowHint() {
  // A link can be begun while pieces fall and still be held when they have landed.
  if (!GlobalSaveData::IsHintDisplayActive() || !IsWaitingForPlayer() || !BoardManager::Instance()->IsLinkStackEmpty())
    return;
  if (_shouldHintChange) _items.UpdateHintData();
  // Found items are reused on the next round; an empty result sets the flag, so the board is
  // searched again after another wait.
  _shouldHintChange = _items.IsEmpty();
  if (_items.IsEmpty()) return StartHintTimer();
  _isShown = true;
  _hintSequence = StartRoutine(AnimateHints());
}

Engine::Task<> HintManager::AnimateHints() {
  const HintItems items = _items;  // a request may search again while this runs
  bool isFirst = true;
  for (const HintItems::PiecePair& pair : items.Pairs) {
    // The flag is shared by both loops, so only the very first hint starts without a wait. With a
    // wait of 3 seconds, one pair and one link, the pair shows from second 0 to 2 and the link
    // starts at 5.
    if (!std::exchange(isFirst, false)) co_await Engine::Seconds(HintSystemRemoteSettings::HintWaitTime);
    AnimateSpecialPieceLinks(pair);
    co_await Engine::Seconds(PairDuration);
    ClearSpecialPieceLinkHintParticles();
  }
  for (const BoardCells& link : items.Links) {
    if (!std::exchange(isFirst, false)) co_await Engine::Seconds(HintSystemRemoteSettings::HintWaitTime);
    // With SpecialHintOnBasicPieces the icons belong on the board all the time, and
    // HideAssistingIcons would remove them after this hint.
    if (HintSystemRemoteSettings::AssistingSpecialHints && !HintSystemRemoteSettings::SpecialHintOnBasicPieces &&
        ShowSpecialHintVisualForGivenList(
            {link, HintUtils::GetSpecialPieceTypeForLength(static_cast<int>(link.size()))}))
      _cellsWithAssistingIcon = link;
    co_await WiggleLink(link);
    co_await Engine::Seconds(WigglePause);
    co_await WiggleLink(link);
    HideAssistingIcons();
  }
  // Must stay the last step, because StartHintTimer stops _hintSequence, the routine this code
  // runs in.
  StartHintTimer();
}

// The link is taken by value so that it lives in the coroutine across its waits. It must hold at
// least one cell, as front() is read without a check.
Engine::Task<> HintManager::WiggleLink(BoardCells link) {
  const auto pieceIn = [](const Ref<BoardCell>& cell) { return Ref<Piece>(cell ? cell->Piece() : nullptr); };
  _hintParticle = pieceIn(link.front()) ? HintParticleFor(*pieceIn(link.front())) : nullptr;
  for (const auto& cell : link) {
    if (const Ref<Piece> piece = pieceIn(cell)) {
      // A kill can catch the piece tilted, so OnKill turns it back to zero. The tween is stored so
      // that DisableHighlight can end it when the routine is stopped early.
      _hintTweens.push_back(Engine::Tweens::PunchRotation(piece->GetObject(), WiggleRotation, WiggleDuration, 4, 0.5f)
                                .SetId(LevelManager::LevelUniqueId)
                                .OnKill(piece.Get(), [piece] { piece->GetTransform().SetLocalRotation({}); }));
      if (_hintParticle) _hintParticle->Play(nullptr, piece->GetTransform().Position());
    }
    co_await Engine::Seconds(WiggleInterval);
  }
  co_await Engine::Seconds(WigglePause);
  // Tweens are killed in the order and rhythm in which they started, so they all get the same
  // time. With 4 pieces that is 4 * 0.075 + 0.75 = 1.05 seconds, which cuts the wiggle before its
  // 1.5 seconds are over; from 10 pieces on it can run its full length.
  for (std::size_t i = 0; i < _hintTweens.size(); ++i) {
    _hintTweens[i].Kill();
    co_await Engine::Seconds(WiggleInterval);
  }
  _hintTweens.clear();
  if (_hintParticle) _hintParticle->StopAll(false);
}

void HintManager::AnimateSpecialPieceLinks(const HintItems::PiecePair& pair) {
  const auto& [first, second] = pair;
  // The pair comes from an earlier search, so a piece may have gone back to the pool since. The
  // caller still waits the full PairDuration.
  if (!first || !second || first->IsInPool || second->IsInPool) return;
  _animatedPair = pair;
  first->PlaySpecialPieceHintMoveTween(second->GetTransform().Position());
  second->PlaySpecialPieceHintMoveTween(first->GetTransform().Position());

  // The glow starts at the lower piece, or at the left one of a row.
  const bool isFirstLower =
      std::pair(first->Location.y, first->Location.x) < std::pair(second->Location.y, second->Location.x);
  const Piece &reference = isFirstLower ? *first : *second, &other = isFirstLower ? *second : *first;
  // The step leads from the lower or left piece to the other, so its y is never negative: pieces
  // at (2, 1) and (1, 2) give (-1, 1), a diagonal.
  const Vec2Int step = other.Location - reference.Location;
  _specialPieceLinkHintParticle = PoolManager::GetSpecialPieceLinkHintParticle(step.x != 0 && step.y != 0);
  if (!_specialPieceLinkHintParticle) return;
  const float padding = ConstantsManager::ParticleConstants().specialPieceHintPadding;
  _specialPieceLinkHintParticle->GetTransform().SetPosition(reference.GetTransform().Position() -
                                                            Vec3(padding, padding, 0));
  constexpr float radiansPerDegree = 0.0175f;
  auto& glow = *_specialPieceLinkHintParticle->Get<Engine::ParticleSystem>();
  // A step with positive x gives 0; straight up or up to the left gives 90 * 0.0175 * 180 / pi,
  // about 90.2. It is set before Play so that the new particles start with it.
  glow.startRotation = (step.x > 0 ? 0 : 90 * radiansPerDegree) * 180 / std::numbers::pi_v<float>;
  glow.StopAndClear();
  glow.Play();
}

void HintManager::ClearSpecialPieceLinkHintParticles() {
  if (const auto pair = std::exchange(_animatedPair, std::nullopt))
    for (const Ref<Piece>& piece : {pair->first, pair->second})
      if (piece) piece->StopSpecialPieceHintTween();
  PoolManager::ReturnParticleToPool(std::exchange(_specialPieceLinkHintParticle, nullptr));
}

void HintManager::DisableHighlight() {
  ClearSpecialPieceLinkHintParticles();
  // The routine is stopped before its tweens are cleared, so that it cannot go on over the emptied
  // list.
  _hintSequence.Stop();
  _isShown = false;
  for (const Engine::Tween& wiggle : _hintTweens) wiggle.Kill();
  _hintTweens.clear();
  if (const auto particle = std::exchange(_hintParticle, nullptr)) particle->StopAll(true);
  HideAssistingIcons();
}

void HintManager::OnHintInterrupted() {
  _hintTimer.Stop();
  _hintSequence.Stop();
  _shouldHintChange = true;
}

void HintManager::InterruptAll() {
  OnHintInterrupted();
  DisableHighlight();
  _targets.StopTimer();
  _targets.DisableTargetHighlight();
}

std::optional<HintIcon> HintManager::CalculateHintVisualTypesAndPositions(PieceType pieceTypeInLink,
                                                                          PieceType specialPieceType) const {
  if (!IsSpecialPieceKnown(specialPieceType)) return std::nullopt;
  // A theme without an entry of its own uses that of theme 0; if that is absent too, there is no
  // icon.
  auto icons = themeBasicPieceHintDictionary.find(ThemeManager::Instance()->ThemeId());
  if (icons == themeBasicPieceHintDictionary.end()) icons = themeBasicPieceHintDictionary.find(0);
  if (icons == themeBasicPieceHintDictionary.end()) return std::nullopt;
  return icons->second.GetIcon(pieceTypeInLink, specialPieceType);
}

bool HintManager::ShowSpecialHintVisualForGivenList(const SpecialTypedLink& link) const {
  // The type of the first piece picks the icon for the whole link, and Cells must not be empty.
  const Piece* first = link.Cells.front() ? link.Cells.front()->Piece() : nullptr;
  const auto icon =
      first ? CalculateHintVisualTypesAndPositions(first->GetPieceType(), link.SpecialPieceType) : std::nullopt;
  if (!icon) return false;
  for (const auto& cell : link.Cells)
    if (Piece* piece = cell->Piece()) {
      piece->SetHintVisualStatus(true, !HintSystemRemoteSettings::SpecialHintOnBasicPieces);
      piece->SetHintVisualSprite(icon->Position, icon->Sprite, Color::White, link.SpecialPieceType);
    }
  return true;
}

// A dense colour group has thousands of links of the same type; those that add no cell are skipped.
void HintManager::ShowIcons(const std::vector<SpecialTypedLink>& links) const {
  const int rows = BoardUtils::GetRowCount();
  // One flag per cell, stored column by column: with 9 rows, cell (2, 3) has index 2 * 9 + 3 = 21.
  std::vector<char> hasIcon(static_cast<std::size_t>(rows * BoardUtils::GetColumnCount()));
  for (const SpecialTypedLink& link : links) {
    bool addsCell = false;
    // The loop marks all cells of the link, even after it has met a new one. After ABC, the link
    // BCA is skipped, but BCD is shown and sets the icons on B and C again, now for its own
    // special piece type.
    for (const auto& cell : link.Cells)
      addsCell |= !std::exchange(hasIcon[cell->Location().x * rows + cell->Location().y], true);
    if (addsCell) ShowSpecialHintVisualForGivenList(link);
  }
}

void HintManager::HideAssistingIcons() {
  for (const auto& cell : _cellsWithAssistingIcon)
    if (Piece* piece = cell ? cell->Piece() : nullptr) piece->SetHintVisualStatus(false, true);
  _cellsWithAssistingIcon.clear();
}

void HintManager::HideAllIcons(bool withFade) {
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (Piece* piece = cell->Piece()) piece->SetHintVisualStatus(false, withFade);
}

}  // namespace Game::HintSystem
