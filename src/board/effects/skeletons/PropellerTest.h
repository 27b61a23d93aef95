#pragma once
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// For developers: shows two propellers taking off from a cell.
class PropellerTest : public Component {
 public:
  Vec2Int startPosition;

  void Test();

  BOOST_DESCRIBE_CLASS(PropellerTest, (Component), (startPosition, Test), (), ())
};
