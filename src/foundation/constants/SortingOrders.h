/*
 * Gives board and canvas elements their drawing order as plain numbers. What counts is how the
 * values compare, not their size, and the gaps leave room for new layers. Fields with equal values
 * get no order from this struct.
 */
#pragma once
#include "engine/base/Describe.h"

// The sorting orders of sprites and canvases. Higher ones are drawn on top.
struct SortingOrders {
  // On the board, from back to front
  int shieldBehindPiece = 10;
  int behindPiece = 20;
  int unlinkablePiecesOnLinking = 26;
  int boardBordersExceptTop = 28;
  // While linking, unlinkable pieces at 26 fall behind this fade and linkable ones at 33 stay in
  // front, so the fade covers just the former. Keep it between those two.
  int backGroundFadeOnLinking = 28;
  int piece = 30;
  int pieceHintIcon = 31;
  int boardBordersTop = 31;
  // Above a resting piece at 30 but below linkable pieces at 33, so the line runs underneath them.
  int linkLine = 32;
  int linkablePiecesOnLinking = 33;
  int obstacle = 34;
  int explosivePieceHp1 = 35;
  int obstacleFront = 36;
  int largeBird = 38;
  int cellPlayNotLinkable = 47;
  int specialPieceInGameGeneration = 49;
  int bubble = 50;
  int cloud = 51;
  int explosivePieceOnTakeDamage = 52;
  int piecesOnShuffle = 53;
  int pieceSelectedParticle = 54;
  int cloudPlayNotLinkable = 55;
  int pieceOnLink = 56;
  int bubbleOnLink = 57;
  // Two above pieceOnLink, so the newest piece and its bubble, 58 and 59, cover the earlier pair
  // at 56 and 57.
  int pieceJustAddedToLink = 58;
  int bubbleJustAddedToLink = 59;
  int mergingNonPivotSpecialPiece = 61;
  // Above the other merging pieces, so they disappear behind the pivot.
  int mergingPivotSpecialPiece = 62;
  int mergingPivotBubble = 63;
  int birdEscapeAnim = 70;
  int specialPieceOnLevelStart = 80;

  // On canvases
  int propellerSpawnerOnHit = 1;
  int ticketBoxTicket = 20;
  int missionElementInGame = 1;
  int columnBreakerParticleOnButton = 1;
  int columnBreakerSpineOnButton = 2;
  int popupCanvas = 6;
  // One above popupCanvas; nothing ties the two, so raise both together.
  int rightAbovePopups = 7;
  int missionItemRemainingCountCanvas = 11;
  int boardGamePlayCanvasOnMissionCompleted = 12;

  BOOST_DESCRIBE_CLASS(SortingOrders, (),
                       (shieldBehindPiece, behindPiece, unlinkablePiecesOnLinking, boardBordersExceptTop,
                        backGroundFadeOnLinking, piece, pieceHintIcon, boardBordersTop, linkLine,
                        linkablePiecesOnLinking, obstacle, explosivePieceHp1, obstacleFront, largeBird,
                        cellPlayNotLinkable, specialPieceInGameGeneration, bubble, cloud, explosivePieceOnTakeDamage,
                        piecesOnShuffle, pieceSelectedParticle, cloudPlayNotLinkable, pieceOnLink, bubbleOnLink,
                        pieceJustAddedToLink, bubbleJustAddedToLink, mergingNonPivotSpecialPiece,
                        mergingPivotSpecialPiece, mergingPivotBubble, birdEscapeAnim, specialPieceOnLevelStart,
                        propellerSpawnerOnHit, ticketBoxTicket, missionElementInGame, columnBreakerParticleOnButton,
                        columnBreakerSpineOnButton, popupCanvas, rightAbovePopups, missionItemRemainingCountCanvas,
                        boardGamePlayCanvasOnMissionCompleted),
                       (), ())
};
