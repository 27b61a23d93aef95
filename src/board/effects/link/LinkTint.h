#pragma once
#include <memory>

#include "board/effects/link/SpecialPieceLinkVariables.h"
#include "engine/draw/Material.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/records/SerializedDictionary.h"

class BoardLinkLine;

// Tints the link line and the glow behind its pieces according to the special piece that the link will make.
class LinkTint : public Tracked {
 public:
  void Load();
  // The material belongs to one of the five colours.
  void SetSelectedParticleMaterial(int itemId, std::shared_ptr<Engine::Material> material);

  // All lines share one material.
  void OnBoardLinkLineIsCalledFromPool(BoardLinkLine& boardLinkLine);
  // Without a piece type it applies to all colours.
  void OnSpecialPieceTypeChangedForCurrentLink(PieceType pieceType, PieceType specialPieceType, int index);

 private:
  void TintGlow(Engine::Material& material, std::size_t step);

  std::shared_ptr<SpecialPieceLinkVariables> _specialPieceLinkVariables;
  SerializedDictionary<int, std::shared_ptr<Engine::Material>> _selectedParticleMaterials;
  std::shared_ptr<Engine::Material> _boardLinkLineMaterial;
  Engine::Sequence _pieceBackgroundSequence;
  Engine::Tween _linkColorTween;
};
