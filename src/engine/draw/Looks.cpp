#include "engine/base/Format.h"
#include "engine/draw/Look.h"
#include "engine/draw/Material.h"

namespace Engine {

// Every shader sets `result`, with premultiplied alpha. It can use uv, place, color (vertex colour times tint), Picture
// (the texture), Painted() (the texture in that colour), Behind() (the blurred screen behind this pixel), Lit() (adds a
// highlight that sweeps over the screen) and Time in seconds.
const std::vector<Look>& Look::All() {
  constexpr Look::Property Tint{"_Color", {1, 1, 1, 1}};
  static const std::vector<Look> looks = {
      {"Sprite", "result = Painted();", {Tint}},
      {"Additive", "result = Painted(); result.a = 0.0;", {Tint}},
      {"Mask", "if (texture(Picture, uv).a < 0.5) discard; result = vec4(0.0);", {Tint}},
      // With less smoothing, translucent parts erase fully too.
      {"Erase",
       "result = vec4(0.0, 0.0, 0.0, min(Painted().a / P[1].x, 1.0));",
       {Tint, {"_Smoothing", {1, 0, 0, 0}}},
       {},
       false,
       true},

      // Glows while the colour blaster charges.
      {"Highlight",
       R"(
  result = Painted();
  float sweep = sin(6.0 * Time - 5.0 * (place.x + place.y));
  result.rgb = mix(result.rgb, vec3(result.a), 0.38 + 0.22 * sweep);)",
       {Tint},
       {},
       true},

      {"Glow",
       R"(
  result = Painted() * (0.8 + 0.2 * sin(4.0 * Time));)",
       {Tint}},

      {"Shine",
       R"(
  result = Painted();
  result.rgb = mix(result.rgb, vec3(result.a), 0.9 * P[1].x);)",
       {Tint, {"_ShineAmount", {}}}},

      {"Light", "result = Lit(Painted(), P[1]);", {Tint, {"_Light", {}}}},

      // Reveals the sprite from one side to the other, with a glowing ragged edge.
      {"Dissolve",
       R"(
  bool across = Keyword(0) || (!Keyword(1) && (Keyword(2) || Keyword(3)));
  float along = across ? place.x : place.y;
  float beside = across ? place.y : place.x;
  if (across ? Keyword(3) : Keyword(5)) along = 1.0 - along;
  float ragged = 0.05 * sin(19.0 * beside) + 0.035 * sin(47.0 * beside + 1.7);
  float front = P[1].x * 1.3 - 0.15 + ragged - along;
  float glow = 1.0 - smoothstep(0.0, 0.12, front);
  result = Painted() * smoothstep(-0.02, 0.02, front);
  result.rgb = mix(result.rgb, vec3(1.0, 0.95, 0.75) * result.a, glow * step(P[1].x, 0.995));)",
       {Tint, {"_InvadeAmount", {}}},
       {"_AXIS_HORIZONTAL", "_AXIS_VERTICAL", "_HORIZONTALDIRECTION_RIGHT", "_HORIZONTALDIRECTION_LEFT",
        "_VERTICALDIRECTION_UP", "_VERTICALDIRECTION_DOWN"},
       true},

      // The red channel of the colour is the water level.
      {"Water",
       R"(
  float wave = 0.012 * sin(14.0 * place.x + 2.2 * Time) + 0.007 * sin(31.0 * place.x - 3.1 * Time);
  float depth = color.r - place.y + wave * smoothstep(0.0, 0.04, color.r) * smoothstep(1.0, 0.96, color.r);
  result = texture(Picture, uv) * color.a * smoothstep(-0.004, 0.004, depth);
  float foam = (1.0 - smoothstep(0.01, 0.025, depth)) * step(color.r, 0.995);
  result.rgb = mix(result.rgb, vec3(result.a), 0.7 * foam);)",
       {Tint},
       {},
       true},

      // The red channel of the colour is the phase of the flicker.
      {"Fire",
       R"(
  float flicker = sin(9.0 * Time + 40.0 * color.r) * sin(5.3 * Time + 23.0 * color.r);
  result = texture(Picture, uv) * color.a * (1.0 - smoothstep(0.7, 1.0, place.y + 0.18 * flicker));
  result.rgb *= 0.92 + 0.08 * flicker;)",
       {Tint},
       {},
       true},

      {"Translucent",
       R"(
  float shape = texture(Picture, uv).a * color.a;
  result = vec4(Behind() * color.rgb, 1.0) * shape;)",
       {Tint}},

      // Signed distance field text. Lengths are fractions of the font size, and the vertex colour is the face colour. A
      // text is drawn in layers so that no outline covers a neighbouring glyph; floor(uv.x / 2) selects the layer: 0
      // faces, 1 outlines, 2 shadows, 3 faces that keep their own colour. Outlines and shadows are hollow under the
      // face, so that a text fades evenly.
      {"Font",
       Format(R"(
  const float Em = {0}.0, Range = {1}.0;
  float layer = floor(uv.x * 0.5);
  vec2 at = vec2(uv.x - 2.0 * layer, uv.y);
  vec2 texels = vec2(textureSize(Picture, 0));
  float pixel = max(0.7 * length(fwidth(uv * texels)), 0.001);
  float inside = (texture(Picture, at).r - 0.5) * Range + P[6].x * Em;
  if (layer == 1.0) {
    float edge = clamp((inside + P[2].x * Em) / pixel + 0.5, 0.0, 1.0);
    result = vec4(P[1].rgb, 1.0) * (P[1].a * edge * (1.0 - clamp(inside / pixel - 0.5, 0.0, 1.0)));
  } else if (layer == 2.0) {
    float behind = (texture(Picture, at - P[4].xy * vec2(Em, -Em) / texels).r - 0.5) * Range + P[6].x * Em;
    float shadow = clamp((behind + P[2].x * Em) / (pixel + P[4].z * Em) + 0.5, 0.0, 1.0);
    float front = clamp((inside + P[2].x * Em) / pixel - 0.5, 0.0, 1.0);
    result = vec4(P[3].rgb, 1.0) * (P[3].a * shadow * (1.0 - front));
  } else {
    vec4 ink = layer == 0.0 ? vec4(color.rgb, 1.0) * P[5] : vec4(color.rgb, 1.0);
    result = Lit(vec4(ink.rgb, 1.0) * (ink.a * clamp(inside / pixel + 0.5, 0.0, 1.0)), P[7]);
  }
  result *= color.a;)",
              LetterPage::Em, LetterPage::Range),
       {Tint,
        {"_OutlineColor", {0, 0, 0, 1}},
        {"_OutlineWidth", {}},
        {"_ShadowColor", {}},
        {"_Shadow", {0, -0.05f, 0, 0}},  // x, y, softness
        {"_FaceColor", {1, 1, 1, 1}},
        {"_Weight", {}},
        {"_Light", {}}}},
  };
  return looks;
}

const Look* Look::Find(std::string_view name) {
  for (const Look& look : All())
    if (look.Name == name) return &look;
  return nullptr;
}

}  // namespace Engine
