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

// The ways in which people write each digit. How a hand leans and stretches them needs no samples of its own.
const std::vector<std::vector<Strokes>> digitForms = {
    {{Arc({50, 75}, 68, 182, -90, -450)}, {Stroke{{94, 8}, {52, 2}} + Arc({50, 86}, 116, 144, -80, -430)}},
    {{{{50, 0}, {50, 150}}},
     {{{26, 46}, {50, 8}, {66, 150}}},
     {{{12, 108}, {66, 16}, {50, 150}}},
     {{{20, 32}, {58, 0}, {42, 150}}, {{24, 150}, {68, 142}}},
     {{{50, -8}, {42, 142}}, {{14, 166}, {54, 134}}},
     {Arc({90, 75}, 48, 176, -130, -230)}},
    {{Arc({40, 42}, 84, 84, -170, 10) + Stroke{{-8, 158}, {95, 150}}},
     {Arc({48, 40}, 88, 80, -150, 20) + Stroke{{76, 104}, {18, 148}, {56, 130}, {88, 142}}},
     {{{2, -6}, {86, 10}, {4, 148}, {100, 164}}},
     {Arc({50, 36}, 84, 80, -120, 30) + Arc({14, 114}, 64, 46, 0, 310) + Stroke{{118, 148}}},
     {Arc({42, 42}, 98, 100, -160, 20) + Arc({48, 116}, 56, 52, 80, 270) + Stroke{{108, 142}}},
     {Arc({46, 52}, 60, 72, -150, 40) + Stroke{{48, 116}, {12, 144}, {42, 116}, {124, 132}}},
     {{{8, 16}, {52, 30}, {24, 120}}, {{4, 112}, {128, 100}}},
     {Arc({36, 64}, 88, 96, -130, -10) + Stroke{{86, 102}} + Arc({36, 122}, 60, 48, 30, 310) + Stroke{{110, 96}}},
     {{{6, 2}, {52, 2}, {8, 148}, {56, 148}}}},
    {{Arc({46, 30}, 76, 68, -90, 50) + Arc({54, 104}, 98, 84, -70, 150)},
     {Stroke{{12, 2}, {78, 18}, {50, 52}} + Arc({54, 114}, 96, 90, -70, 130)},
     {Arc({46, 28}, 62, 68, -170, 40) + Stroke{{36, 78}} + Arc({46, 100}, 72, 72, -40, 100)},
     {Arc({34, 42}, 76, 60, -150, 30) + Stroke{{38, 86}} + Arc({48, 118}, 96, 80, -70, 170)},
     {Stroke{{10, 10}, {72, 2}, {76, 42}, {28, 72}} + Arc({52, 100}, 88, 68, -100, 140)},
     {Arc({58, 28}, 58, 32, -150, 10) + Stroke{{68, 70}} + Arc({62, 116}, 52, 52, -40, 110)}},
    {{{{70, 0}, {-2, 98}, {98, 98}}, {{76, 42}, {76, 150}}},
     {{{24, 0}, {0, 82}, {92, 74}}, {{58, 4}, {54, 150}}},
     {{{92, 166}, {84, 16}, {8, 82}, {102, 106}}},
     {{{22, 32}, {6, 96}, {96, 84}}, {{84, -8}, {58, 134}}},
     {Stroke{{24, -2}} + Arc({46, 50}, 82, 70, 190, 30), {{92, 0}, {68, 150}}},
     {{{6, 32}, {8, 80}, {70, 86}}, {{84, -8}, {60, 150}}},
     {{{30, -2}, {24, 66}, {84, 82}}, {{92, 30}, {60, 158}}},
     {{{42, 150}, {42, 0}, {6, 98}, {56, 98}}}},
    {{Stroke{{80, 10}, {22, 2}, {8, 62}} + Arc({44, 102}, 90, 94, -130, 140)},
     {Stroke{{102, 0}, {40, 22}, {32, 36}} + Arc({54, 106}, 84, 76, -90, 140)},
     {Stroke{{46, 12}, {14, 46}} + Arc({52, 100}, 72, 70, -100, 120), {{26, 4}, {120, -6}}},
     {Stroke{{120, 8}, {40, 20}, {32, 58}} + Arc({54, 104}, 96, 92, -130, 170)}},
    {{Arc({94, 60}, 140, 192, -100, -160) + Arc({56, 114}, 80, 78, 180, -190)},
     {Stroke{{24, 8}, {24, 120}} + Arc({64, 110}, 82, 60, 150, -190)},
     {Stroke{{24, 8}} + Arc({48, 86}, 88, 116, 190, 70) + Arc({78, 104}, 52, 56, 50, -280)},
     {Stroke{{52, -8}} + Arc({68, 74}, 84, 112, 200, 150) + Stroke{{88, 112}, {76, 112}}},
     {Arc({58, 75}, 110, 158, -30, -300) + Arc({78, 112}, 42, 52, 80, -200)}},
    {{{{0, 12}, {108, 12}, {24, 158}}},
     {{{24, -4}, {92, 4}, {40, 150}}, {{28, 76}, {86, 68}}},
     {{{-4, 44}, {10, 0}, {96, 4}, {60, 150}}},
     {{{22, 48}, {72, 6}, {80, 2}, {78, 150}}},
     {Stroke{{-4, 4}, {80, 14}} + Arc({50, 42}, 98, 80, -50, 60) + Stroke{{42, 150}}}},
    {{Arc({34, 36}, 80, 80, -40, -290) + Arc({58, 120}, 80, 78, -90, 270) + Arc({50, 36}, 80, 80, 90, -40)},
     {Stroke{{86, 24}} + Arc({52, 36}, 58, 64, -90, -250) + Arc({50, 122}, 52, 72, -60, 210) + Stroke{{90, 16}}},
     {Arc({26, 20}, 68, 72, -70, -250) + Arc({42, 128}, 42, 60, -50, 270) + Arc({58, 36}, 52, 72, 90, -70)},
     {Arc({50, 36}, 60, 72, -90, -270) + Arc({50, 112}, 66, 76, -90, 270) + Arc({50, 36}, 60, 72, 90, -90)}},
    {{Arc({46, 60}, 88, 100, -40, -340) + Stroke{{78, 30}, {114, 158}}},
     {Arc({46, 34}, 86, 80, -40, -360) + Arc({22, 78}, 112, 170, -10, 80)},
     {Arc({46, 48}, 86, 78, -40, -380) + Stroke{{85, 94}} + Arc({48, 110}, 66, 80, 0, 150)},
     {Arc({22, 32}, 86, 62, -10, -350) + Stroke{{78, 166}}},
     {Arc({30, 36}, 82, 72, -20, -290) + Stroke{{72, 56}, {92, 126}}}}};

std::string Write(int digit, const Strokes& strokes) {
  std::string text = fmt::format("<Gesture Name=\"{}\">\n", digit);
  for (size_t i = 0; i < strokes.size(); ++i) {
    text += fmt::format("  <Stroke index=\"{}\">", i + 1);
    for (auto [x, y] : strokes[i]) text += fmt::format("<Point X=\"{:.0f}\" Y=\"{:.0f}\"/>", x, y);
    text += "</Stroke>\n";
  }
  return text + "</Gesture>\n";
}

}  // namespace

void PackDigitSamples(PackagePart& part) {
  for (int digit = 0; digit < 10; ++digit) {
    int number = 0;
    for (const Strokes& form : digitForms[digit])
      part.Add("text", fmt::format("GestureSet/Numeric/{}-{}", digit, ++number), ".xml", Write(digit, form));
  }
}
