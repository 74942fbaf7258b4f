// Measures the games: how long a new puzzle, grid, solved board or sum takes, and a frame while all bombs go off.
#include "Measure.h"
#include "engine/objects/Stage.h"
#include "games/crossword/Crossword.h"
#include "games/explosion/ExplosionGame.h"
#include "games/muddle/Muddle.h"
#include "games/wordsearch/WordSearch.h"

namespace {

template <class Game>
Ref<Game> OpenGame(BenchedApp& app, const std::string& scene) {
  app.Open(scene);
  return Stage::Scene().GetInSubtree<Game>(true);
}

void NewCrossword(benchmark::State& state) {
  BenchedApp app("english");
  const wordgames::WordTable words = OpenGame<Crossword>(app, "Crossword")->crosswordWords->words;
  MeasureLongest(state, [&] { benchmark::DoNotOptimize(CrosswordPuzzle().Generate(words, 10)); });
}

void NewWordSearch(benchmark::State& state) {
  BenchedApp app("english");
  const auto game = OpenGame<WordSearch>(app, "WordSearch");
  MeasureLongest(state, [&] {
    game->SetUpGame("Relaxed");
    app.Frame();
  });
}

void NewMuddle(benchmark::State& state) {
  BenchedApp app("spell");
  const Ref<Dictionaries> lists = OpenGame<Muddle>(app, "Muddle")->dictionaries;
  MeasureLongest(state, [&] {
    benchmark::DoNotOptimize(MuddleBoard::Draw(lists->badWordsBeginningWith).SolveBoard(lists->wordsBeginningWith));
  });
}

void NewSum(benchmark::State& state) {
  BenchedApp app;
  const auto game = OpenGame<ExplosionGame>(app, "MathsExplosion");
  MeasureLongest(state, [&] {
    game->StartGame();
    app.Frame();
  });
}

void AllBombsGoOff(benchmark::State& state) {
  BenchedApp app;
  const auto game = OpenGame<ExplosionGame>(app, "MathsExplosion");
  game->StartGame();
  app.Wait(1);
  game->TimeOutAnswer();
  MeasureFrames(state, app, [](int) {});
}

BENCHMARK(NewCrossword)->Iterations(50);
BENCHMARK(NewWordSearch)->Iterations(20);
BENCHMARK(NewMuddle)->Iterations(50);
BENCHMARK(NewSum)->Iterations(20);
BENCHMARK(AllBombsGoOff)->Iterations(120);

}  // namespace
