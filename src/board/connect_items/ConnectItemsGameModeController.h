#pragma once
#include <optional>
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/draw/TrailRenderer.h"

namespace Game::ConnectItemsGameMode {

// A finished connection between two items.
struct ConnectItemsInformationContainer {
  Ref<BoardCell> firstBoardCell, secondBoardCell;
  Ref<Engine::TrailRenderer> trailRenderer;
};

// Runs connect-items levels: the player joins pairs of equal items by drawing trails that must not cross. Making,
// abandoning and breaking a connection each cost a move.
class ConnectItemsGameModeController {
 public:
  using Connection = ConnectItemsInformationContainer;

  static inline std::vector<Connection> ConnectItemsInformationContainers;

  static void Initialize();
  static void ResetItems();
  static void Update();  // reads the input of this frame
  static void OnBoardOptionsStateChangeSignal(bool state) { _isBoardOptionsOpen = state; }
  static void OnConnectItemGameModeSkipClicked();

  static Piece* ConnectionPiece();  // where the current drag began
  static BoardCell* FindBoardCellItemAtMousePosition(Vec2 position);
  static std::optional<Connection> CheckIfMousePositionCloseToAnotherTrail(Vec2 mouseWorldPosition);
  static std::optional<Connection> IsCellInConnectedCells(const BoardCell& boardCell);
  static bool LineSegmentIntersection(Vec2 p1, Vec2 p2, Vec2 p3, Vec2 p4);

  static void UpdateTrailRenderer(Vec2 pos);
  static void DisplayCrossMark(Vec2 crossMarkPosition);
  static void PlayHaptic();
  static void FreeConnection();  // abandons the drag
  // Without a position the cross mark appears in the middle of the trail.
  static void RemoveConnectItemContainer(const Connection& container, std::optional<Vec2> crossMarkPosition = {});
  static void DecreaseMoveCount();

 private:
  static void Press(Vec2 point);
  static void Drag(Vec2 point);
  static void RefuseDrag(Vec2 point);
  static void Connect(BoardCell& matchedCell);
  static void EndDrag();

  static inline Ref<BoardCell> _connectionBoardCell;
  static inline Ref<Engine::TrailRenderer> _currentTrailRenderer;
  static inline bool _isBoardOptionsOpen = false;
};

}  // namespace Game::ConnectItemsGameMode

using Game::ConnectItemsGameMode::ConnectItemsGameModeController;
