// Any text is refused or becomes a level that can be prepared for play, and that stays the same when it is written.
#include "board/level/Level.h"

#include "board/items/MetaManager.h"
#include "board/level/LevelJson.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/frame/Loop.h"

namespace {

template <class Meta, class Type>
Shared<Meta> Make(Type Meta::*member, Type type) {
  auto meta = std::make_shared<Meta>();
  meta.get()->*member = type;
  return meta;
}

// One of each kind that has details in the text.
void MakeMetas() {
  using enum ObstacleType;
  MetaManager::ObstacleMetasDict = {{3001, Make<BoxObstacleMeta>(&ObstacleMeta::obstacleType, Box)},
                                    {3013, Make<CageObstacleMeta>(&ObstacleMeta::obstacleType, Cage)},
                                    {3015, Make<RoadBlockObstacleMeta>(&ObstacleMeta::obstacleType, RoadBlock)},
                                    {3016, Make<BottleHolderObstacleMeta>(&ObstacleMeta::obstacleType, BottleHolder)},
                                    {3019, Make<SoilObstacleMeta>(&ObstacleMeta::obstacleType, Soil)},
                                    {3020, Make<TntBoxObstacleMeta>(&ObstacleMeta::obstacleType, TntBox)},
                                    {3022, Make<LightPanelObstacleMeta>(&ObstacleMeta::obstacleType, LightPanel)}};
  MetaManager::PieceMetasDict = {{1001, Make<GenericPieceMeta>(&PieceMeta::pieceType, PieceType::Green)}};
  MetaManager::ShieldMetasDict = {{2001, Make<ShieldMeta>(&ShieldMeta::shieldType, ShieldType::Bubble)},
                                  {2005, Make<ShieldMeta>(&ShieldMeta::shieldType, ShieldType::Curtain)}};
}

LevelJson WriteAndRead(const LevelJson& json, std::string& text) {
  const auto level = LevelJson::DeserializeLevelFromLevelJson(json);
  text = Engine::WriteJson(LevelJson::SerializeLevelToLevelJson(*level, BoardCellCompressDirection::Vertical));
  LevelJson same;
  std::string error;
  if (!Engine::ReadJson(text, same, error)) std::terminate();
  return same;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  static Engine::Loop loop;
  if (MetaManager::PieceMetasDict.empty()) MakeMetas();
  Log::SetConsole(false);
  LevelJson json;
  std::string error;
  if (!Engine::ReadJson({reinterpret_cast<const char*>(data), size}, json, error)) return -1;
  std::shared_ptr<Level> level;
  try {
    level = LevelJson::DeserializeLevelFromLevelJson(json);
  } catch (const std::exception&) {
    return -1;
  }
  std::string first, second, third;  // the first may still give up what counts for nothing
  WriteAndRead(WriteAndRead(WriteAndRead(json, first), second), third);
  if (second != third) std::terminate();
  level->ResetLevel("1");
  for (int column = 0; column < level->boardSize.x; ++column)
    level->RandomPieceGenerated(level->GetRandomPieceIdWithWeights(column));
  return 0;
}
