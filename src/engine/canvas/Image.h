#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/canvas/ImageMesh.h"
#include "engine/draw/Sprite.h"

namespace Engine {

enum class ImageType : std::uint8_t { Simple, Sliced, Tiled, Filled };
BOOST_DESCRIBE_ENUM(ImageType, Simple, Sliced, Tiled, Filled)
enum class FillMethod : std::uint8_t { Straight, Radial };
BOOST_DESCRIBE_ENUM(FillMethod, Straight, Radial)

// What an image is built of. It notices by itself when a field was changed.
struct ImageFields {
  Sprite sprite;  // none: plain
  ImageType type = ImageType::Simple;
  float pixelsPerUnitMultiplier = 1;  // more makes borders and tiles smaller
  bool fillsMiddle = true;            // of a sliced one
  bool keepsAspect = false;           // of a simple or filled one

  FillMethod fillMethod = FillMethod::Straight;
  float fillAmount = 1;
  float fillAngle = 0;  // straight: the way it grows, 0 = to the right, 90 = up; radial: where it starts
  bool fillsClockwise = true;

  bool operator==(const ImageFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(ImageFields, (), (sprite, type, pixelsPerUnitMultiplier, fillsMiddle, keepsAspect, fillMethod,
                                        fillAmount, fillAngle, fillsClockwise))

class Image : public Graphic, public ImageFields {
 public:
  // The size of the sprite itself, in canvas units.
  Vec2 NaturalSize() const;
  void SetNaturalSize() { GetRect().SetSize(NaturalSize()); }
  float FillAmount() const { return fillAmount; }
  void SetFillAmount(float amount) { fillAmount = Clamp01(amount); }

  const Texture* GetTexture() const override { return sprite.GetTexture().get(); }
  float ContentWidth() override { return sprite ? NaturalSize().x : -1; }
  float ContentHeight() override { return sprite ? NaturalSize().y : -1; }

 protected:
  void BuildMesh(Mesh& mesh) override;
  bool HasChanged() override;

  // What kinds of images do in their own way: how large the whole picture is, where it is drawn, and how the sprite is
  // laid over that place along x (0) or y (1).
  virtual Vec2 PictureSize() const { return sprite.Size(); }
  virtual Rect Place() const;
  virtual Spans SpansAlong(int axis, float from, float to) const;
  virtual float MultiplierAlong(int /*axis*/) const { return pixelsPerUnitMultiplier; }

 private:
  ImageFields _built;
  BOOST_DESCRIBE_CLASS(Image, (Graphic, ImageFields), (), (), ())
};

}  // namespace Engine
