/*
 * Draws the link as a chain of pooled segments, with a spare one that can point at the finger.
 * When the stack grows, the spare becomes the segment between the two newest pieces; when it
 * shrinks, surplus segments go back to the pool from the end of the chain. UpdatePointer aims the
 * spare from the last piece of the remembered stack. Call LinkStackChanged for each added piece,
 * because one call places at most one segment.
 */
#include "board/effects/link/LinkLineController.h"

#include "board/effects/link/BoardLinkLine.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkDirections.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/BoardSignals.h"

using Brivanta::Utility::GenericUtilities::InputHandler;
using Game::Common::Constants::BoardCellSize;

namespace {

// The pointer stays hidden up to this distance, which also keeps ShowPointer from normalizing a
// zero vector.
constexpr float ShortestPointer = 0.5f;
constexpr float DiagonalStretch = 1.75f;

// The comparison is exact: 45 and -135 are diagonal, 44.9 is not.
bool IsDiagonal(float angle) { return std::abs(angle) == 45 || std::abs(angle) == 135; }

// Aligns the z axis of a segment with its direction.
Vec3 RotationFor(float angle) { return {angle, 90, -90}; }

}  // namespace

// Until this runs the draw type is None, so stack changes and pointer updates return at once.
void LinkLineController::Init(BoardDrawLinkType boardDrawLinkType, const Ref<Engine::Camera>& boardCamera) {
  _boardDrawLinkType = boardDrawLinkType;
  _boardCamera = boardCamera;
  Signals::Get<LinkFinished>().AddListener(this, &LinkLineController::HandleLinkFinished);
}

bool LinkLineController::IsDrawnWithParticles() const {
  return _boardDrawLinkType == BoardDrawLinkType::LinkWithParticle ||
         _boardDrawLinkType == BoardDrawLinkType::LinkWithParticleAndPointer;
}

void LinkLineController::HandleLinkFinished() { LinkStackChanged({}, false); }

// An existing spare is kept, so this can run every frame. A new one starts hidden, and its
// lengthwise part is on only for the particle types, since the others draw through lineRenderer.
void LinkLineController::CreateTempLinkIfNotExists() {
  if (_tempBoardLinkLineForPointing) return;
  _tempBoardLinkLineForPointing = PoolManager::Get<BoardLinkLine>();
  _tempBoardLinkLineForPointing->GetObject().SetActive(false);
  _tempBoardLinkLineForPointing->lengthwise->SetActive(IsDrawnWithParticles());
}

void LinkLineController::LinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperpowerSelection) {
  // A superpower selection leaves the remembered stack and count as they were.
  if (isSuperpowerSelection || _boardDrawLinkType == BoardDrawLinkType::None) return;
  CreateTempLinkIfNotExists();
  _linkStack = linkStack;
  const std::size_t count = _linkStack.size();
  // Going from 2 to 3 pieces joins the second to the third. A first piece has nothing to join yet.
  if (count > _lastDrawnLinkCount) {
    if (count >= 2) AddSegment(*_linkStack[count - 2], *_linkStack[count - 1]);
  } else if (count > 0) {
    // Stepping back from 4 pieces to 3 keeps 2 segments. With an unchanged count nothing is
    // removed.
    ReturnSegments(count - 1);
  } else {
    ReturnSegments(0);
    _tempBoardLinkLineForPointing->GetObject().SetActive(false);
  }
  _lastDrawnLinkCount = count;
}

void LinkLineController::AddSegment(const Piece& from, const Piece& to) {
  // Taking the spare leaves the member null, so the caller must have created it beforehand. The
  // next stack change or pointer update fetches another.
  BoardLinkLine& line = *std::exchange(_tempBoardLinkLineForPointing, nullptr);
  line.GetObject().SetActive(true);
  if (IsDrawnWithParticles()) {
    const float angle = BoardUtils::GetXRotation(to, from);
    const Vec3 scale = line.GetTransform().LocalScale();
    line.GetTransform().SetPosition(from.GetTransform().Position() + _linkLineZPos);
    // Setting z here replaces the 1.35 that the segment may still have from its time as the
    // pointer.
    line.UpdateLinkDirectionAndScale({scale.x, scale.y, IsDiagonal(angle) ? DiagonalStretch : 1}, RotationFor(angle));
    line.SetLength(Engine::Distance(Vec2(from.GetTransform().Position()), Vec2(to.GetTransform().Position())));
  } else {
    line.lineRenderer->points = {from.GetTransform().LocalPosition() + _linkLineZPos,
                                 to.GetTransform().LocalPosition() + _linkLineZPos};
  }
  _boardLinkLines.emplace_back(line);
}

void LinkLineController::ReturnSegments(std::size_t kept) {
  // A segment whose object is gone is dropped from the list without going to the pool.
  for (; _boardLinkLines.size() > kept; _boardLinkLines.pop_back())
    if (_boardLinkLines.back()) PoolManager::ReturnToPool(*_boardLinkLines.back());
}

void LinkLineController::UpdatePointer() {
  if (_boardDrawLinkType != BoardDrawLinkType::LinkAndPointer &&
      _boardDrawLinkType != BoardDrawLinkType::LinkWithParticleAndPointer)
    return;
  if (_linkStack.empty() || !_linkStack.back() || !_boardCamera) return;
  // Without a press the spare keeps its last state until the stack changes.
  if (!InputHandler::GetMouseButtonDown() && !InputHandler::GetMouseButton()) return;
  CreateTempLinkIfNotExists();
  const Piece& last = *_linkStack.back();
  const Vec2 way =
      Vec2(_boardCamera->ScreenToWorld(InputHandler::GetMousePosition())) - Vec2(last.GetTransform().Position());
  const bool isShown =
      Engine::Length(way) > ShortestPointer && (RemoteConfigs::AreSpecialPiecesLinkable || !last.IsSpecial);
  _tempBoardLinkLineForPointing->GetObject().SetActive(isShown);
  if (isShown) ShowPointer(last, way);
}

void LinkLineController::ShowPointer(const Piece& last, Vec2 way) {
  BoardLinkLine& line = *_tempBoardLinkLineForPointing;
  // The pointer reaches no further than the diagonal of a cell: with cells of 1 by 1, a finger 3
  // units away still gets about 1.41.
  const float length = std::min(Engine::Length(way), Engine::Length(BoardCellSize));
  if (IsDrawnWithParticles()) {
    line.GetTransform().SetPosition(last.GetTransform().Position() + _linkLineZPos);
    line.UpdateLinkDirectionAndScale(_linkDirectionVector,
                                     RotationFor(Game::Common::Utils::ConvertDirectionToAngle(way)));
    line.SetLength(length);
    return;
  }
  const Vec3 from = last.GetTransform().LocalPosition();
  line.lineRenderer->points = {from + _linkLineZPos,
                               Vec3(Vec2(from) + Engine::Normalized(way) * length) + _linkLineZPos};
}

void LinkLineController::UpdateLinkLineAnimations(float childSizeYMultiplier, float parentSizeMultiplier,
                                                  float parentSpeedMultiplier) {
  const auto update = [&](const Ref<BoardLinkLine>& line) {
    if (!line) return;
    line->UpdateLinkLineSizeY(childSizeYMultiplier);
    line->UpdateLinkLineParticlesSizeAndSpeed(parentSizeMultiplier, parentSpeedMultiplier);
  };
  for (const auto& line : _boardLinkLines) update(line);
  // The spare is updated too, so it already matches the others when it is placed. It may be null
  // just after a segment was added.
  update(_tempBoardLinkLineForPointing);
}
