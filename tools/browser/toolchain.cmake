# clang 19 for WebAssembly, with emscripten's C library and linker. Debian's emscripten has a compiler and a C++ library
# that are too old for this code, so we use those of LLVM 19. `libraries` builds the C++ library.
set(CMAKE_SYSTEM_NAME Generic)
set(CMAKE_SYSTEM_PROCESSOR wasm32)
set(BROWSER ON)
get_filename_component(browser_libraries ${CMAKE_CURRENT_LIST_DIR}/../../build/browser-libraries ABSOLUTE)
set(system /usr/share/emscripten/cache/sysroot)

set(CMAKE_C_COMPILER clang-19)
set(CMAKE_CXX_COMPILER clang++-19)
set(CMAKE_C_COMPILER_TARGET wasm32-unknown-emscripten)
set(CMAKE_CXX_COMPILER_TARGET wasm32-unknown-emscripten)
set(CMAKE_SYSROOT ${system})
set(CMAKE_AR /usr/bin/llvm-ar-19)
set(CMAKE_RANLIB /usr/bin/llvm-ranlib-19)
set(CMAKE_TRY_COMPILE_TARGET_TYPE STATIC_LIBRARY)  # nothing can be linked before the C++ library is built

# The flags that emcc would give the compiler. We don't use emcc, because each call takes half a second.
string(JOIN " " flags -D__EMSCRIPTEN__ -Dunix -D__unix -D__unix__
  -fvisibility=default -fwasm-exceptions -mllvm -wasm-enable-sjlj -mbulk-memory)
set(CMAKE_C_FLAGS_INIT ${flags})
string(JOIN " " CMAKE_CXX_FLAGS_INIT ${flags} -nostdinc++ -isystem ${browser_libraries}/include/c++
  -isystem ${system}/include/compat -fno-threadsafe-statics)

set(CMAKE_CXX_LINK_EXECUTABLE "${CMAKE_CURRENT_LIST_DIR}/link <LINK_FLAGS> <OBJECTS> -o <TARGET> <LINK_LIBRARIES>")
