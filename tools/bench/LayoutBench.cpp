// Measures the layout of a list of 300 rows with a picture, a label and a button each.
#include <benchmark/benchmark.h>

#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/Layout.h"

namespace {

Ref<SceneObject> MakeThreeHundredRows() {
  Layouts::SetSource([](const std::string&) {
    return std::optional<std::string>(
        R"(<column anchor="top wide" gap="8"><repeat count="300"><row anchor="wide" margin="8" gap="8">
        <shape size="40 40"/><text anchor="wide" text="A text in a row"/><shape size="80 40"/></row></repeat></column>)");
  });
  auto list = Instantiate({"List"}, &Stage::Scene());
  RunLayouts();
  return list;
}

void LayOutThreeHundredRowsForAnotherWidth(benchmark::State& state) {
  auto list = MakeThreeHundredRows();
  bool isNarrow = false;
  for (auto _ : state) {
    isNarrow = !isNarrow;
    list->SetWidth(isNarrow ? 1000 : 1200);
    RunLayouts();
  }
  Stage::Clear();
}

void LayOutThreeHundredRowsAfterOneText(benchmark::State& state) {
  auto list = MakeThreeHundredRows();
  auto text = list->GetInSubtree<Text>();
  int number = 0;
  for (auto _ : state) {
    text->SetText(std::to_string(++number));
    RunLayouts();
  }
  Stage::Clear();
}

BENCHMARK(LayOutThreeHundredRowsForAnotherWidth);
BENCHMARK(LayOutThreeHundredRowsAfterOneText);

}  // namespace
