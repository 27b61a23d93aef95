#pragma once
#include <functional>
#include <string_view>
#include <vector>

#include "board/pool/APoolable.h"

class NavigationItem;
class Obstacle;
class Piece;
class Shield;
struct ObstacleMeta;
struct PieceMeta;
struct ShieldMeta;

// One pool for each template in "board/", which is named like the class of its objects.
class ObjectPools {
 public:
  // By the name of the class, or by the class: PoolManager::Get<BoardLinkLine>().
  static APoolable& GetFromPool(std::string_view kind);
  template <class T>
  static T& Get() {
    return static_cast<T&>(GetFromPool(Engine::TypeOf<T>().Name));
  }
  static Piece& GetPiece(const PieceMeta& pieceMeta);
  static Obstacle& GetObstacle(const ObstacleMeta& obstacleMeta);
  static Shield& GetShield(const ShieldMeta& shieldMeta);
  static NavigationItem& GetNavigationItem();
  static void ReturnToPool(APoolable& poolable);

  static int IdleCount(std::string_view kind);

  // Objects that are still flying. The board does not settle until they have arrived.
  static bool IsAnyPropellerAnimatorActive();
  static bool IsAnyRocketActive();
  static bool IsAnyPropellerProjectileActive();

 protected:
  using Steps = std::vector<std::function<void()>>;

  static void QueueObjectPools(Steps& steps);
  static void FillObjectPools();  // to the sizes that the coming levels need
  static void ReturnActiveObjects();
  static void ClearObjectPools();
};
