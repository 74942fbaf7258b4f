// Measures the time from starting ./run to the window, including the local services. Uses its own data and settings.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <cstdlib>
#include <stdexcept>

#include "tests/support/TemporaryFolder.h"

namespace {

// Waits for the message that there's no display, which the app prints when its off-screen window is open. Then ends
// everything that ./run has started.
void RunToTheWindow(const std::filesystem::path& checkout, const TemporaryFolder& home) {
  constexpr char script[] = R"(
    set -m
    export XDG_DATA_HOME=$HOME_OF_RUN XDG_CONFIG_HOME=$HOME_OF_RUN SERVICES_PORT=8097 SDL_VIDEODRIVER=offscreen
    coproc "$CHECKOUT/run" 2>&1
    group=$!
    grep -q "There is no display" <&"${COPROC[0]}" && kill -KILL -- "-$group")";
  setenv("CHECKOUT", checkout.c_str(), 1);
  setenv("HOME_OF_RUN", home.path.c_str(), 1);
  if (std::system(fmt::format("bash -c '{}' 2>/dev/null", script).c_str()) != 0)
    throw std::runtime_error("./run opens no window");
}

void RunWithNothingChanged(benchmark::State& state) {
  const TemporaryFolder home;
  RunToTheWindow(".", home);
  for (auto _ : state) RunToTheWindow(".", home);
}

// Nothing has been compiled or spoken yet. Only the packages are installed.
void FirstRunOfAFreshCheckout(benchmark::State& state) {
  const TemporaryFolder home;
  const std::filesystem::path checkout = home.path / "checkout";
  setenv("CHECKOUT", checkout.c_str(), 1);
  setenv("CCACHE_DIR", (home.path / "ccache").c_str(), 1);
  setenv("XDG_CACHE_HOME", home.path.c_str(), 1);
  if (std::system("git clone -q . \"$CHECKOUT\" 2>/dev/null") != 0)
    return state.SkipWithError("git can't clone the project");
  for (auto _ : state) RunToTheWindow(checkout, home);
}

BENCHMARK(RunWithNothingChanged)->Iterations(3);
BENCHMARK(FirstRunOfAFreshCheckout)->Iterations(1);

}  // namespace
