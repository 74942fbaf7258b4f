#include "DigitSamples.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

namespace {

struct SamplePoint {
  float x, y;  // in a box of 100 by 150, y downwards
};
using Stroke = std::vector<SamplePoint>;
using Strokes = std::vector<Stroke>;

// Angles in degrees: 0 is right, 90 is down.
Stroke Arc(SamplePoint centre, float width, float height, float from, float to) {
  constexpr int pieces = 16;
  Stroke points;
  for (int i = 0; i <= pieces; ++i) {
    float angle = (from + (to - from) * i / pieces) * std::numbers::pi_v<float> / 180;
    points.push_back({centre.x + width / 2 * std::cos(angle), centre.y + height / 2 * std::sin(angle)});
  }
  return points;
}

Stroke operator+(Stroke first, const Stroke& second) {
  first.insert(first.end(), second.begin(), second.end());
  return first;
}

// The ways in which children write each digit. Each comes in all hands, or a slanted one passes for another digit.
const std::vector<std::vector<Strokes>> digitForms = {
    {{Arc({50, 75}, 84, 150, -90, -450)}, {Arc({50, 75}, 100, 140, -60, -430)}},
    {{{{50, 0}, {50, 150}}},
     {{{26, 30}, {50, 0}, {50, 150}}},
     {{{4, 100}, {50, 0}, {50, 150}}},
     {{{28, 24}, {50, 0}, {50, 150}}, {{24, 150}, {76, 150}}}},
    {{Arc({48, 42}, 84, 84, -170, 30) + Stroke{{8, 150}, {95, 150}}},
     {Arc({48, 40}, 80, 80, -150, 20) + Stroke{{60, 95}, {10, 148}, {40, 138}, {95, 150}}},
     {Arc({50, 30}, 76, 60, -170, 20) + Stroke{{70, 80}, {12, 148}, {90, 148}}},
     {{{10, 2}, {86, 2}, {12, 148}, {92, 148}}}},
    {{Arc({45, 38}, 76, 76, -150, 90) + Arc({45, 112}, 90, 76, -90, 150)},
     {Stroke{{12, 2}, {85, 2}, {42, 60}} + Arc({45, 105}, 88, 90, -90, 150)}},
    {{{{62, 0}, {6, 98}, {98, 98}}, {{68, 50}, {68, 150}}},
     {{{16, 0}, {8, 82}, {92, 82}}, {{74, 4}, {70, 150}}},
     {{{68, 150}, {68, 0}, {8, 98}, {94, 98}}}},
    {{Stroke{{22, 2}, {16, 62}} + Arc({44, 102}, 90, 94, -130, 140), {{22, 2}, {90, 2}}},
     {Stroke{{88, 2}, {22, 2}, {16, 62}} + Arc({44, 102}, 90, 94, -130, 140)},
     {Stroke{{30, 2}, {24, 60}} + Arc({44, 104}, 72, 90, -130, 140), {{30, 2}, {76, 2}}}},
    {{Stroke{{74, 0}, {36, 36}} + Arc({50, 108}, 84, 84, -170, -530)},
     {Arc({78, 84}, 140, 168, -100, -180) + Arc({48, 106}, 80, 86, 180, -150)}},
    {{{{8, 4}, {92, 4}, {40, 150}}}, {{{8, 4}, {92, 4}, {40, 150}}, {{28, 76}, {86, 76}}}},
    {{Arc({50, 36}, 72, 72, -40, -270) + Arc({50, 112}, 88, 78, -90, 270) + Arc({50, 36}, 72, 72, 90, -40)},
     {Arc({50, 36}, 70, 72, -90, -450), Arc({50, 112}, 86, 76, -90, -450)}},
    {{Arc({46, 44}, 80, 84, -20, -380) + Stroke{{86, 30}, {82, 150}}},
     {Arc({46, 42}, 78, 80, 0, -360) + Arc({30, 62}, 112, 170, -10, 80)},
     {Arc({46, 40}, 78, 78, -20, -360) + Stroke{{85, 110}} + Arc({48, 110}, 74, 80, 0, 150)}}};

struct Hand {
  float slant, width;
};
constexpr Hand hands[] = {{0, 1}, {0.12f, 0.85f}, {0.2f, 1}, {-0.08f, 1.15f}, {0.25f, 0.75f}, {0, 0.6f}};

std::string Write(int digit, const Strokes& strokes, Hand hand) {
  std::string text = fmt::format("<Gesture Name=\"{}\">\n", digit);
  for (size_t i = 0; i < strokes.size(); ++i) {
    text += fmt::format("  <Stroke index=\"{}\">", i + 1);
    for (auto [x, y] : strokes[i])
      text += fmt::format("<Point X=\"{:.0f}\" Y=\"{:.0f}\"/>", x * hand.width + (150 - y) * hand.slant, y);
    text += "</Stroke>\n";
  }
  return text + "</Gesture>\n";
}

}  // namespace

void PackDigitSamples(PackagePart& part) {
  for (int digit = 0; digit < 10; ++digit) {
    int number = 0;
    for (const Strokes& form : digitForms[digit])
      for (Hand hand : hands)
        part.Add("text", fmt::format("GestureSet/Numeric/{}-{}", digit, ++number), ".xml", Write(digit, form, hand));
  }
}
