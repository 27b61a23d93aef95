#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/draw/Camera.h"
#include "foundation/Names.h"

class BoardLinkLine;
class Piece;

// None draws nothing. "Link" draws plain lines, "Particle" draws lines that are tinted by the coming special piece, and
// "Pointer" adds a segment that follows the finger.
BOOST_DEFINE_ENUM_CLASS(BoardDrawLinkType, None, OnlyLink, LinkAndPointer, LinkWithParticle, LinkWithParticleAndPointer)

// Draws the line from piece to piece of the link.
class LinkLineController : public Tracked {
 public:
  void Init(BoardDrawLinkType boardDrawLinkType, const Ref<Engine::Camera>& boardCamera);
  void LinkStackChanged(const std::vector<Ref<Piece>>& linkStack, bool isSuperpowerSelection);
  void HandleLinkFinished();
  void UpdatePointer();  // each frame
  void UpdateLinkLineAnimations(float childSizeYMultiplier, float parentSizeMultiplier, float parentSpeedMultiplier);
  void CreateTempLinkIfNotExists();

 private:
  static constexpr Vec3 _linkLineZPos{0, 0, 0.15f};
  static constexpr Vec3 _linkDirectionVector{1, 1, 1.35f};

  bool IsDrawnWithParticles() const;
  void AddSegment(const Piece& from, const Piece& to);
  void ShowPointer(const Piece& last, Vec2 way);
  void ReturnSegments(std::size_t kept);

  std::vector<Ref<BoardLinkLine>> _boardLinkLines;  // the first joins the first two pieces
  std::size_t _lastDrawnLinkCount = 0;
  Ref<BoardLinkLine> _tempBoardLinkLineForPointing;  // follows the finger, and is the next one to be placed
  BoardDrawLinkType _boardDrawLinkType = BoardDrawLinkType::None;
  Ref<Engine::Camera> _boardCamera;
  std::vector<Ref<Piece>> _linkStack;
};
