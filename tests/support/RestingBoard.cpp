/*
 * Asserts that a settled board shows no leftovers of play, and puts into words why a board fails
 * to settle. CheckRestingBoard walks the cells, checks their marks and passes each piece at its
 * pivot cell to CheckLook, which goes on to the skeleton or else the sprite. The checks are
 * EXPECTs, so one call reports the faults of many cells at once. The entry points dereference the
 * manager singletons, so call them only while a board exists.
 */
#include "support/RestingBoard.h"

#include <gtest/gtest.h>

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/data/EnumWords.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

namespace {

constexpr float Unseen = 0.005f;

float Apart(Vec2 a, Vec2 b) { return Engine::Distance(a, b); }

// The lower bound is exclusive and the upper one inclusive: a piece on the fade's own order fails,
// while one exactly on linkablePiecesOnLinking passes.
void CheckOrder(int order) {
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  EXPECT_GT(order, orders.backGroundFadeOnLinking) << "it is dimmed";
  EXPECT_LE(order, orders.linkablePiecesOnLinking) << "it is lifted";
}

void CheckSprite(const Piece& piece) {
  const Engine::SpriteRenderer& sprite = *piece.visualSpriteRenderer;
  EXPECT_TRUE(sprite.IsEnabled()) << "it is hidden";
  EXPECT_GT(sprite.color.a, 1 - Unseen);
  EXPECT_LT(Apart(piece.GetVisualSpriteTransform().LocalPosition(), {}), Unseen) << "the sprite is off centre";
  EXPECT_LT(Apart(piece.GetVisualSpriteTransform().LocalScale(), {1, 1}), Unseen);
  EXPECT_EQ(sprite.maskMode, Engine::MaskMode::VisibleOutside);
  CheckOrder(sprite.order);
}

void CheckSkeleton(const SpineController& skeleton) {
  const Engine::Renderer& renderer = *skeleton.GetSkeletonMeshRenderer();
  EXPECT_TRUE(renderer.IsEnabled()) << "it is hidden";
  EXPECT_EQ(renderer.maskMode, Engine::MaskMode::VisibleOutside) << &skeleton;
}

void CheckLook(const Piece& piece, const BoardCell& cell) {
  const Transform &own = piece.GetTransform(), &container = piece.visualContainer->GetTransform();
  EXPECT_EQ(piece.PieceState, PieceState::Stationary);
  // A local position is compared with a world position, so the check relies on the piece's parent
  // having no offset or scale of its own.
  EXPECT_LT(Apart(own.LocalPosition(), BoardUtils::GetWorldPositionFromLocation(cell.Location())), Unseen);
  EXPECT_LT(Apart(own.LocalScale(), {1, 1}), Unseen);
  EXPECT_LT(Apart(container.LocalScale(), Game::Common::Constants::InitialVisualContainerScale), Unseen);
  if (piece.IsBasic) EXPECT_LT(Apart(container.LocalPosition(), {}), Unseen);  // a hint moves special pieces
  if (piece.SpineController)
    CheckSkeleton(*piece.SpineController);
  else
    CheckSprite(piece);
}

}  // namespace

void CheckRestingBoard() {
  EXPECT_TRUE(BoardManager::Instance()->AreAllColumnsStabilized);
  for (const auto& cell : BoardUtils::AllBoardCells) {
    // The trace is added to each failure below, also to those raised inside CheckLook. Item 0
    // stands for an empty cell.
    SCOPED_TRACE(Format("cell ({}, {}) with item {}", cell->Location().x, cell->Location().y,
                        cell->Cell ? cell->Cell->ItemId() : 0));
    EXPECT_TRUE(cell->IsBoardCellLinkable && !cell->IsTargetedFromPropeller() && !cell->IsTargetedFromColorBlaster() &&
                !cell->IsInComboFireAction && !cell->IsComboCbExplodingBoardCell);
    // A piece is compared with its pivot cell alone, because its position is derived from that one
    // location.
    if (cell->Piece() && cell->IsPivotCell()) CheckLook(*cell->Piece(), *cell);
  }
}

// Returns text instead of failing, so the caller decides where it goes. Cells that are stabilized
// are left out, and if no turn is waiting either, the first line stands alone.
std::string DescribeHang() {
  const BoardManager& board = *BoardManager::Instance();
  std::string text =
      Format("the board hangs in {}; stabilized: {}, completion blocked: {}", Engine::EnumName(board.BoardState),
             board.AreAllColumnsStabilized, LevelManager::Instance()->IsMissionCompleteBlocked());
  for (const auto& [turnId, actions] : board.TurnIdDict) text += Format("\nturn {} waits for {} more", turnId, actions);
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (!cell->IsStabilized())
      text += Format("\ncell ({}, {}): item {}, {} reservations", cell->Location().x, cell->Location().y,
                     cell->Cell ? cell->Cell->ItemId() : 0, cell->OccupiedCount);
  return text;
}
