// Functions that clang 19 calls, but emscripten 3.1.6 doesn't have. First, those for setjmp and longjmp.
#include <stdint.h>

struct Jump {
  void* call;
  uint32_t label;
  struct {
    void* env;
    int value;
  } thrown;
};

void __wasm_setjmp(void* env, uint32_t label, void* call) {
  struct Jump* jump = env;
  jump->call = call;
  jump->label = label;
}

uint32_t __wasm_setjmp_test(void* env, void* call) {
  struct Jump* jump = env;
  return jump->call == call ? jump->label : 0;
}

void __wasm_longjmp(void* env, int value) {
  struct Jump* jump = env;
  jump->thrown.env = env;
  jump->thrown.value = value ? value : 1;
  __builtin_wasm_throw(1, &jump->thrown);
}

// clang gives this name to a main function with arguments, but emscripten calls "main".
int __main_argc_argv(int, char**);
int called(int count, char** words) __asm__("main");
int called(int count, char** words) { return __main_argc_argv(count, words); }
