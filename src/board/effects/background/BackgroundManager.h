#pragma once
#include <map>
#include <vector>

#include "board/effects/background/BackgroundCell.h"
#include "board/grid/BoardCellMask.h"

// Builds the board's background: a tile for each active cell, the border around them, and the masks that hide pieces
// outside the board's shape.
class BackgroundManager : public Component {
 public:
  using Matrix = std::vector<std::vector<bool>>;  // by column and row: whether the cell is active

  // Set by the template of the game's scene.
  Ref<Object> backgroundParentTransform;
  Ref<BackgroundCell> backgroundCellTemplate;
  Ref<CornerBackgroundCell> cornerBackgroundCellTemplate;
  Ref<BoardCellMask> outerMask, innerMask;

  std::vector<int> TopBoardCellIndexes;  // by column, the highest active row or -1

  // With a null parent the tiles are placed below this component's object.
  void CreateBackground(const Matrix& isActiveMatrix, Object* parent);
  void CreateInitialBoardCells();
  void DestroyBackgroundParent(bool shouldDestroy);
  void ChangeDarkeningState(bool isDark);
  void ChangeBackgroundColor(Color color) { ChangeAllCellsBackgroundColor(color); }
  void ChangeAllCellsBackgroundColor(Color color);
  void ChangeBackgroundColorToDefault() { ChangeAllCellsBackgroundColor(Color::White); }

  static BorderTypes GetBorderSpriteBoolArray(Vec2Int location, const Matrix& isActiveMatrix);
  static bool CheckIfDirectionHasActiveBoardCell(Vec2Int location, const Matrix& isActiveMatrix, Direction direction);

  void OnStarted() override { CreateInitialBoardCells(); }

 private:
  static constexpr int _initialCreationBoardWidth = 8, _initialCreationBoardHeight = 11;

  void FindTopCells(const Matrix& isActiveMatrix);
  BackgroundCell& TakeCell(Vec2Int location, Object& container);
  BackgroundCell& MakeCell(Vec2Int location, Object& container);
  void CheckAndPlaceIfCornerBackgroundNeeded(Vec2Int location, const Matrix& isActiveMatrix, Color color);
  CornerBackgroundCell& GetSmallCornerBackgroundCell();

  void ConfigureMasks(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations);
  void CreateOuterMask(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations);
  void CreateInnerMask(const Matrix& isActiveMatrix, const std::vector<Vec2Int>& extraOuterLocations);

  std::vector<Ref<BackgroundCell>> _backgroundCells;                  // used in this level
  std::map<Vec2Int, Ref<BackgroundCell>> _backgroundCellsDictionary;  // every tile created so far
  std::vector<Ref<CornerBackgroundCell>> _cornerBackgroundCells;      // the inactive ones can be reused

  BOOST_DESCRIBE_CLASS(BackgroundManager, (Component),
                       (backgroundParentTransform, backgroundCellTemplate, cornerBackgroundCellTemplate, outerMask,
                        innerMask),
                       (), ())
};
