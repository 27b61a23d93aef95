#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/canvas/ImageMesh.h"
#include "engine/draw/Sprite.h"

namespace Engine {

enum class ImageType : std::uint8_t { Simple, Sliced, Tiled, Filled };
BOOST_DESCRIBE_ENUM(ImageType, Simple, Sliced, Tiled, Filled)
enum class FillMethod : std::uint8_t { Straight, Radial };
BOOST_DESCRIBE_ENUM(FillMethod, Straight, Radial)

// The fields that an Image builds its mesh from. The image detects changes to them automatically.
struct ImageFields {
  Sprite sprite;  // without a sprite, a plain rectangle is drawn
  ImageType type = ImageType::Simple;
  float pixelsPerUnitMultiplier = 1;  // larger values make borders and tiles smaller
  bool fillsMiddle = true;            // for sliced and tiled images
  bool keepsAspect = false;           // for simple and filled images

  FillMethod fillMethod = FillMethod::Straight;
  float fillAmount = 1;
  float fillAngle = 0;  // straight: fill direction (0 = right, 90 = up); radial: start angle
  bool fillsClockwise = true;

  bool operator==(const ImageFields&) const = default;
};
BOOST_DESCRIBE_STRUCT(ImageFields, (),
                      (sprite, type, pixelsPerUnitMultiplier, fillsMiddle, keepsAspect, fillMethod, fillAmount,
                       fillAngle, fillsClockwise))

// A graphic that draws a sprite stretched, nine-sliced, tiled or partly filled.
class Image : public Graphic, public ImageFields {
 public:
  // The size of the sprite itself, in canvas units.
  Vec2 NaturalSize() const;
  float FillAmount() const { return fillAmount; }
  void SetFillAmount(float amount) { fillAmount = Clamp01(amount); }

  const Texture* GetTexture() const override { return sprite.GetTexture().get(); }
  float ContentWidth() override { return sprite ? NaturalSize().x : -1; }
  float ContentHeight() override { return sprite ? NaturalSize().y : -1; }

 protected:
  void BuildMesh(Mesh& mesh) override;
  bool HasChanged() override;

  // Subclasses override these to change the size of the whole picture, the rectangle it is drawn in, and how the sprite
  // is mapped onto that rectangle along x (axis 0) or y (axis 1).
  virtual Vec2 PictureSize() const { return sprite.Size(); }
  virtual Rect Place() const;
  virtual Spans SpansAlong(int axis, float from, float to) const;
  virtual float MultiplierAlong(int /*axis*/) const { return pixelsPerUnitMultiplier; }

 private:
  ImageFields _built;
  BOOST_DESCRIBE_CLASS(Image, (Graphic, ImageFields), (), (), ())
};

}  // namespace Engine
