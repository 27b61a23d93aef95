/*
 * Checks that the five pieces can be told apart by colour, also by players who lack one kind of
 * cone. Each drawing is rendered and reduced to one mean colour in linear light. That colour goes
 * through the matrix of each kind of eyes and then into L*a*b*, where the distance of two pieces
 * must reach the limit for those eyes.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>

#include "atlas/Picture.h"

namespace {

using Triple = std::array<double, 3>;
using Matrix = std::array<Triple, 3>;

Triple operator*(const Matrix& matrix, const Triple& v) {
  Triple result{};
  for (int i = 0; i < 3; ++i) result[i] = matrix[i][0] * v[0] + matrix[i][1] * v[1] + matrix[i][2] * v[2];
  return result;
}

// The mean colour of a drawing's opaque pixels, in linear light.
Triple LinearColorOf(const std::string& name) {
  const std::vector<Atlas::Drawing> drawings = Atlas::ReadArt(KNOTWELL_SOURCE "/assets/art", name);
  Triple sum{};
  int pixels = 0;
  for (const std::uint32_t pixel : Atlas::Render(drawings.at(0)).Pixels) {
    // Pixels at soft edges are partly transparent and would distort the mean.
    if (pixel >> 24 != 255) continue;
    ++pixels;
    for (int i = 0; i < 3; ++i) sum[i] += pixel >> (8 * i) & 255;  // 0xAABBGGRR
  }
  // The mean is taken of the stored values and decoded once, by the power part of the sRGB curve.
  // The lower bound of 1 avoids a division by zero for a drawing without opaque pixels, which
  // comes out almost black.
  for (double& part : sum) part = std::pow((part / 255 / std::max(pixels, 1) + 0.055) / 1.055, 2.4);
  return sum;
}

// CIE L*a*b*, in which a distance of about 2 can just be seen between two large areas.
Triple LabOf(Triple linear) {
  constexpr Matrix ToXyz{{{0.4124, 0.3576, 0.1805}, {0.2126, 0.7152, 0.0722}, {0.0193, 0.1192, 0.9505}}};
  constexpr Triple White{0.9505, 1, 1.089};
  // A matrix for missing cones can leave the range: full green alone gives 1.05 in the first part
  // for protanopia.
  for (double& part : linear) part = std::clamp(part, 0.0, 1.0);
  Triple f = ToXyz * linear;
  for (int i = 0; i < 3; ++i) {
    const double part = f[i] / White[i];
    // Near black a straight line replaces the cube root, which would be too steep there. White
    // gives 1 in each part and so 100, 0, 0 as the result.
    f[i] = part > 0.008856 ? std::cbrt(part) : 7.787 * part + 16.0 / 116;
  }
  return {116 * f[1] - 16, 500 * (f[0] - f[1]), 200 * (f[1] - f[2])};
}

// How a person sees linear colours without one kind of cone (Machado, Oliveira and Fernandes, 2009).
struct Eyes {
  const char* Name;
  Matrix Seen;
  double Least;  // distance of two pieces
};
// Each row adds up to about 1, so greys stay grey. The limit is halved where a cone is missing, as
// fewer differences remain.
constexpr Eyes AllEyes[] = {
    {"all three cones", {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}, 40},
    {"protanopia",
     {{{0.152286, 1.052583, -0.204868}, {0.114503, 0.786281, 0.099216}, {-0.003882, -0.048116, 1.051998}}},
     20},
    {"deuteranopia",
     {{{0.367322, 0.860646, -0.227968}, {0.280085, 0.672501, 0.047413}, {-0.01182, 0.04294, 0.968881}}},
     20},
    {"tritanopia",
     {{{1.255528, -0.076749, -0.178779}, {-0.078411, 0.930809, 0.147602}, {0.004733, 0.691367, 0.3039}}},
     20}};

TEST(PieceColorsTest, AreFarApartForColourBlindPlayers) {
  const std::array<std::string, 5> pieces{"red", "yellow", "green", "blue", "purple"};
  std::array<Triple, 5> colors;
  for (std::size_t i = 0; i < pieces.size(); ++i) colors[i] = LinearColorOf("pieces/" + pieces[i]);
  // Five pieces make ten pairs, so there are 40 comparisons in all.
  for (const Eyes& eyes : AllEyes)
    for (std::size_t i = 0; i < pieces.size(); ++i)
      for (std::size_t j = 0; j < i; ++j) {
        const Triple a = LabOf(eyes.Seen * colors[i]), b = LabOf(eyes.Seen * colors[j]);
        EXPECT_GE(std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]), eyes.Least)
            << pieces[i] << " and " << pieces[j] << " with " << eyes.Name;
      }
}

}  // namespace
