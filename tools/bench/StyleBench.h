#pragma once

// One figure for each code that has sample rows. They are known only once the catalogue is open.
void RegisterStyleBenchmarks();
