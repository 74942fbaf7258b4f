# The C++ library of LLVM 19, instead of emscripten's. Its headers come first, because everything else includes them.
set(llvm ${sources}/llvm-toolchain-19)
set(headers ${CMAKE_BINARY_DIR}/../include/c++)

set(_LIBCPP_ABI_VERSION 2)
set(_LIBCPP_ABI_NAMESPACE __2)
set(_LIBCPP_HAS_MUSL_LIBC 1)
set(_LIBCPP_HAS_NO_VENDOR_AVAILABILITY_ANNOTATIONS 1)
set(_LIBCPP_HAS_THREAD_API_PTHREAD 1)
set(_LIBCPP_HAS_NO_TIME_ZONE_DATABASE 1)
set(_LIBCPP_PSTL_BACKEND_SERIAL 1)
set(_LIBCPP_HARDENING_MODE_DEFAULT 2)
file(COPY ${llvm}/libcxx/include/ ${llvm}/libcxxabi/include/ DESTINATION ${headers}
  PATTERN "*.in" EXCLUDE PATTERN "include/charconv" EXCLUDE PATTERN "include/cxxabi.h" EXCLUDE)
configure_file(${llvm}/libcxx/include/__config_site.in ${headers}/__config_site)
configure_file(${llvm}/libcxx/vendor/llvm/default_assertion_handler.in ${headers}/__assertion_handler COPYONLY)

# Adds what two headers lack, but the app needs: from_chars for floating-point types, and type information about base
# classes.
function(add_header header folder addition)
  file(READ ${folder}/${header} text)
  get_filename_component(name ${addition} NAME)
  file(COPY ${addition} DESTINATION ${headers})
  file(CONFIGURE OUTPUT ${headers}/${header} CONTENT "${text}\n#include <${name}>\n" @ONLY)
endfunction()
add_header(charconv ${llvm}/libcxx/include ${CMAKE_SOURCE_DIR}/from_chars.h)
add_header(cxxabi.h ${llvm}/libcxxabi/include ${llvm}/libcxxabi/src/private_typeinfo.h)

file(GLOB files ${llvm}/libcxx/src/*.cpp ${llvm}/libcxx/src/filesystem/*.cpp ${llvm}/libcxx/src/ryu/*.cpp
  ${llvm}/libcxxabi/src/*.cpp)
list(FILTER files EXCLUDE REGEX "int128_builtins|cxa_noexception|tzdb|time_zone|experimental")
add_library(c++ STATIC ${files} ${llvm}/libunwind/src/Unwind-wasm.c)
set_target_properties(c++ PROPERTIES CXX_STANDARD 23)
target_include_directories(c++ PRIVATE ${llvm}/libcxx/src ${llvm}/libcxxabi/include ${llvm}/libcxxabi/src
  ${llvm}/libunwind/include)
target_compile_definitions(c++ PRIVATE __USING_WASM_EXCEPTIONS__ _LIBCPP_BUILDING_LIBRARY LIBCXX_BUILDING_LIBCXXABI
  _LIBCXXABI_BUILDING_LIBRARY _LIBCPP_LINK_PTHREAD_LIB)
target_compile_options(c++ PRIVATE $<$<COMPILE_LANGUAGE:C>:-fdeclspec>)
