#pragma once
#include "board/pool/APoolable.h"

// Computes where a collected ticket flies: its row in the mission panel, whose rows are larger with fewer missions.
class CollectableTicketAnimController : public APoolable {
 public:
  // Set by its template.
  Ref<Object> ticketTweenStart;
  Vec2 boneOffSetMissionSize4{-0.34f, 1.65f};  // from the row to the ticket's bone, with four missions

  static float TicketSizeScaleMultiplier(int missionCount);

  void CalculateTargetPos();
  Vec3 TargetPos() const { return _targetPos; }

  void OnCreated() override;
  void OnSentBackToPool() override;

 private:
  Vec3 _targetPos;
  float _finalScaleMultiplier = 1;
  bool _isTargetPosCalculated = false;

  BOOST_DESCRIBE_CLASS(CollectableTicketAnimController, (APoolable), (ticketTweenStart, boneOffSetMissionSize4), (), ())
};
