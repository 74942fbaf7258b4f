// clang 19 names a main with arguments so; emscripten 3.1.6 calls "main".
int __main_argc_argv(int, char**);
int called(int count, char** words) __asm__("main");
int called(int count, char** words) { return __main_argc_argv(count, words); }
