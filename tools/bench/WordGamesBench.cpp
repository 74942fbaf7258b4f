// The games with words: how long until a scene stands, and until a new puzzle, grid or solved board is there.
#include <benchmark/benchmark.h>

#include "engine/assets/Catalogue.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "games/crossword/Crossword.h"
#include "games/muddle/Muddle.h"
#include "games/wordsearch/WordSearch.h"
#include "localisation/ILocalizationManager.h"

namespace {

struct WordGameOnScreen {
  std::unique_ptr<Application> app;

  explicit WordGameOnScreen(const std::string& scene) {
    Assets::Open("build/content");
    Layouts::SetFolder("src");
    ILocalizationManager::InitializeAsync();
    app = std::make_unique<Application>(Application::Options{"bench", 1280, 727, Window::Kind::Offscreen});
    Scenes::SetList({{"Game", "games/" + scene}});
    Open();
  }
  void Open() {
    Scenes::Load("Game");
    for (int i = 0; i < 3; i++) app->RunFrame(1 / 60.0);
  }
};

void OpenWordGame(benchmark::State& state, const char* scene) {
  WordGameOnScreen screen(scene);
  for (auto _ : state) screen.Open();
}

void NewCrossword(benchmark::State& state) {
  WordGameOnScreen screen("Crossword");
  const wordgames::WordTable words = Stage::Scene().GetBelow<Crossword>()->crosswordWords->words;
  for (auto _ : state) benchmark::DoNotOptimize(CrosswordPuzzle().Generate(words, 10));
}

void NewWordSearch(benchmark::State& state) {
  WordGameOnScreen screen("WordSearch");
  for (auto _ : state) {
    Stage::Scene().GetBelow<WordSearch>()->SetUpGame("Relaxed");
    screen.app->RunFrame(1 / 60.0);
  }
}

void NewMuddle(benchmark::State& state) {
  WordGameOnScreen screen("Muddle");
  Ref<Dictionaries> lists = Stage::Scene().GetBelow<Muddle>()->dictionaries;
  for (auto _ : state)
    benchmark::DoNotOptimize(MuddleBoard::Draw(lists->badWordsBeginningWith).SolveBoard(lists->wordsBeginningWith));
}

BENCHMARK_CAPTURE(OpenWordGame, crossword, "Crossword")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenWordGame, wordsearch, "WordSearch")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenWordGame, muddle, "Muddle")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OpenWordGame, spaceman, "Spaceman")->Unit(benchmark::kMillisecond);
BENCHMARK(NewCrossword)->Unit(benchmark::kMillisecond);
BENCHMARK(NewWordSearch)->Unit(benchmark::kMillisecond);
BENCHMARK(NewMuddle)->Unit(benchmark::kMillisecond);

}  // namespace
