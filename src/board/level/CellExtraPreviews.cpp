// Previews of the cell records for a level editor.
#include "board/items/MetaManager.h"
#include "board/level/CellExtras.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/Object.h"
#include "foundation/constants/Constants.h"

namespace {

constexpr Color Red(1, 0, 0), Green(0, 1, 0), Blue(0, 0, 1), Yellow(1, 235.f / 255, 4.f / 255), Magenta(1, 0, 1);

// Bottle and dynamite colours are cast to piece ids before they come here, so their numbers have
// to match those of PieceType. An id outside the five colours gives black.
Color TintOfPiece(int pieceId) {
  switch (static_cast<PieceType>(pieceId)) {
    case PieceType::Green: return Green;
    case PieceType::Yellow: return Yellow;
    case PieceType::Blue: return Blue;
    case PieceType::Red: return Red;
    case PieceType::Purple: return Magenta;
    default: return {0, 0, 0};
  }
}

// The new object hangs under the parent, so the position is measured in the parent's space and
// stretched by its scale.
Engine::SpriteRenderer& AddSprite(Object& parent, std::string name, Vec3 position, Engine::Sprite sprite = {}) {
  auto& renderer = Object::New(std::move(name), &parent).Add<Engine::SpriteRenderer>();
  renderer.GetTransform().SetLocalPosition(position);
  renderer.sprite = sprite;
  return renderer;
}

}  // namespace

void CageObstacleExtra::UpdateVisualForBoardEditor(Object& editorCellObject, const BoardCellMeta&) const {
  // Type 0 means that no caged item has been chosen, so the cell gets no inner sprite.
  if (!IsValidType(itemType)) return;
  Engine::SpriteRenderer& inside = AddSprite(editorCellObject, "InsideCell", {0, 0, 0.01f});
  constexpr Color RandomTints[] = {{1, 1, 1}, Red, Green, Blue, Yellow, Magenta};  // any colour, then the five groups
  // The index is the distance from PieceType::Random, so the table relies on the group ids
  // following Random directly and in this order. Random itself gives 0 and white; the id two above
  // it gives 2 and green.
  const int randomIndex = itemType - static_cast<int>(PieceType::Random);
  if (randomIndex >= 0 && randomIndex < std::ssize(RandomTints)) {
    inside.sprite = Engine::Sprite::Find("question-mark");
    inside.color = RandomTints[randomIndex];
  } else if (const Shared<CellMeta> meta = MetaManager::TryGetCellMeta(itemType); meta && !meta->sprites.empty()) {
    // Health counts from 1 and sprites from 0. With three sprites, health 2 takes index 1, health
    // 5 is held to 3 and takes index 2, and health 0 is raised to 1 and takes index 0. The clamp
    // needs at least one sprite, hence the check for an empty list.
    inside.sprite = meta->sprites[std::clamp(CellExtraHealth, 1, static_cast<int>(meta->sprites.size())) - 1];
  }
}

void RoadBlockObstacleExtra::UpdateVisualForBoardEditor(Object& editorCellObject, const BoardCellMeta&) const {
  const auto meta = std::dynamic_pointer_cast<const RoadBlockObstacleMeta>(
      MetaManager::TryGetCellMeta(static_cast<int>(ObstacleType::RoadBlock)));
  Transform& cell = editorCellObject.GetTransform();
  // Turning the cell turns its children with it, so the arm can be laid along the local x axis for
  // every direction.
  cell.SetLocalAngle(GetAngle());
  // Dividing by the cell's scale cancels the scaling of the children. With a board cell 1 wide and
  // a scale of 0.5, the local step is 2.
  const float step = Game::Common::Constants::BoardCellSize.x / cell.LocalScale().x;
  // Piece i lies i + 1 steps out, which leaves the block's own cell free. A length of 3 gives
  // pieces at 1, 2 and 3 steps, and the third gets the top sprite.
  for (int i = 0; i < length; ++i)
    AddSprite(editorCellObject, Format("RetPiece{0}", i), {static_cast<float>(i + 1) * step, 0, 0},
              i == length - 1 ? meta->retractableTopVisual : meta->retractableMidVisual)
        .GetTransform()
        .SetLocalAngle(-90);
}

Color BottleHolderObstacleExtra::ConvertToColor(BottleColor color) { return TintOfPiece(static_cast<int>(color)); }

void BottleHolderObstacleExtra::UpdateVisualForBoardEditor(Object& editorCellObject, const BoardCellMeta&) const {
  // The bottle count picks a row of the table below, so a seventh bottle would have no row.
  if (bottles.size() > SpotCount) return Log::Error("No more than 6 bottles can be put");
  // Row n lists the spots of n bottles. Spots 1 to 3 are on the upper shelf.
  constexpr int Spots[][SpotCount] = {{}, {5}, {2, 5}, {4, 2, 6}, {1, 3, 4, 6}, {1, 3, 4, 5, 6}, {1, 2, 3, 4, 5, 6}};
  for (std::size_t i = 0; i < bottles.size(); ++i) {
    // The table counts spots from 1. Two bottles take spots 2 and 5, which become 1 and 4: both in
    // the middle column, the first on the upper shelf.
    const int spot = Spots[bottles.size()][i] - 1;
    const Vec3 position(0.5f * static_cast<float>(spot % 3), spot < 3 ? 0.76f : 0, -1);
    AddSprite(editorCellObject, Format("Bottle_{0}", i),
              position / Game::Common::Constants::InitialVisualContainerScale.x,
              Engine::Sprite::Find("TemporaryEditorVisuals/circle"))
        .color = ConvertToColor(bottles[i]);
  }
}

Color TntBoxObstacleExtra::ConvertToColor(DynamiteColor color) { return TintOfPiece(static_cast<int>(color)); }
