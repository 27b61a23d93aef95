#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/managers/Singleton.h"

class WinStreakSpineController;
enum class SpinePlayAnimationType;

// One gift of a win streak on its flight from the caravan to the board.
class WinStreakGift : public Component {
 public:
  Ref<Engine::SpriteRenderer> spriteRenderer;
  Engine::Sprite doubleColorBlasterSprite;

  void UpdateWinStreakSprite(PieceType pieceType);
  void DisableVisual() { spriteRenderer->SetOn(false); }

  BOOST_DESCRIBE_CLASS(WinStreakGift, (Component), (spriteRenderer, doubleColorBlasterSprite), (), ())
};

// Brings the free special pieces of a win streak: a caravan drives in and throws each one at a basic piece.
class WinStreakAnimationManager : public Singleton<WinStreakAnimationManager> {
 public:
  Ref<WinStreakGift> giftTemplate;

  // Calls back once: when the last gift has landed, or at once when none is placed now.
  void Play(const Action<>& onComplete);
  // True when the board had too few cells; the gifts then come after the first move.
  bool ShouldDelayWinStreakBoosters() const { return _shouldDelayWinStreakBoosters; }
  void Reset();
  static SpinePlayAnimationType GetCorrespondingAnimationType();

  void OnCreated() override;

 private:
  static constexpr std::size_t MaxGiftCount = 5;

  static std::vector<PieceType> ChooseGifts();
  void DriveCaravan(const std::vector<PieceType>& gifts, const BoardCells& cells, const Action<>& onComplete);
  void LaunchGift(std::size_t index, PieceType type, BoardCell& target, const Action<>& onLanded);

  std::vector<Ref<WinStreakGift>> _winStreakGifts;
  Ref<WinStreakSpineController> _caravan;
  float _extraDelayBetweenBoostersAndWinstreak = 0.3f;
  bool _shouldDelayWinStreakBoosters = false;

  BOOST_DESCRIBE_CLASS(WinStreakAnimationManager, (Component), (giftTemplate), (), ())
};
