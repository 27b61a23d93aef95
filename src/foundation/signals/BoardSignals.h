#pragma once
#include <vector>

#include "foundation/signals/Signals.h"

class BoardCell;
class LevelMission;
class Piece;
enum class DamageType : int;
struct CellMeta;
namespace Game::Enum {
enum class BoardState : int;
enum class PieceType : int;
}  // namespace Game::Enum

// The board, its turns and links, and what happens to the items on it.
struct BoardStateChanged : ASignal<BoardState, BoardState> {};  // oldState, newState
struct UIManagerRequestBoardStateChangeSignal : ASignal<BoardState> {};
struct BoardCellIsFreeForNavigation : ASignal<Ref<BoardCell>> {};  // freedBoardCell
struct BoardCellsCellIsMadeNull : ASignal<Ref<BoardCell>> {};
struct ColumnStabilized : ASignal<> {};
struct AllColumnsAreStabilized : ASignal<> {};
struct OnTurnFinished : ASignal<int> {};                              // turnId
struct MoveCountUpdated : ASignal<int> {};                            // moveCount
struct LinkStackChanged : ASignal<std::vector<Ref<Piece>>, bool> {};  // stack, isSuperpowerSelection
struct LinkFinished : ASignal<> {};
// itemType, position, count, linkLocations
struct LinkFinishedWithBasicPieces : ASignal<int, Vec3, int, std::vector<Vec2Int>> {};
// pieceType, specialPieceType, index
struct SpecialPieceTypeChangedForCurrentLink : ASignal<PieceType, PieceType, int> {};
struct PieceSentToPool : ASignal<Ref<Piece>> {};
struct PieceStateChanged : ASignal<Ref<Piece>> {};
struct PieceDamagedByLink : ASignal<Vec2Int, int, int> {};            // location, damageID, turnId
struct ItemExploded : ASignal<int, int, DamageType, Vec3> {};         // itemType, damageId, damageType, position
struct ItemExplodedByConversion : ASignal<int, DamageType, Vec3> {};  // itemType, damageType, position
struct CarriedItemFreed : ASignal<int, Ref<BoardCell>> {};            // itemId, boardCell
// location, damageIds, boardCells
struct BubbleSpawnerPieceExplodeFinished : ASignal<Vec2Int, std::vector<int>, std::vector<Ref<BoardCell>>> {};
struct BoardRequestBackgroundFadeIn : ASignal<> {};
struct BeginBalloonTween : ASignal<> {};

// Missions.
struct LevelMissionUpdate : ASignal<Ref<LevelMission>, bool> {};           // levelMission, shouldIgnoreAnimDelay
struct LevelMissionUpdateCountRequest : ASignal<const CellMeta&, int> {};  // targetCellMeta, amount
struct MissionCompleted : ASignal<> {};
struct BonusLevelCoinCollected : ASignal<Vec3, bool> {};  // pos, isPlayingGoldAnim
// columnIndex, pieceType, pos
struct SpecialPieceExplodedInMissionCompletedConversionState : ASignal<int, PieceType, Vec3> {};
