# Adds what the app's build needs for the browser: the libraries that `prepare` has built, and the linking.
include(${CMAKE_SOURCE_DIR}/build/browser-libraries/libraries.cmake)
target_link_libraries(flags INTERFACE browser_libraries)
target_compile_options(flags INTERFACE "SHELL:-Xclang -fno-pch-timestamp")

# add_page(NAME main.cpp folders…): builds NAME.js and NAME.wasm, with the engine's scripts in src/engine/browser
function(add_page name main)
  file(GLOB scripts CONFIGURE_DEPENDS src/engine/browser/*.js)
  add_executable(${name} ${main} tools/browser/names.c)
  target_include_directories(${name} PRIVATE tools)
  target_link_libraries(${name} PRIVATE ${ARGN})
  foreach(script ${scripts})
    target_link_options(${name} PRIVATE "SHELL:--js-library ${script}")
  endforeach()
  set_target_properties(${name} PROPERTIES SUFFIX .js LINK_DEPENDS "${scripts};${CMAKE_SOURCE_DIR}/tools/browser/link")

  # Optimise the app itself for size. It doesn't need the speed, and becomes half as large. Besides, clang 19 crashes on
  # a co_await inside a try block if it optimises more.
  file(WRITE ${CMAKE_BINARY_DIR}/headers.cpp "")
  add_library(common_headers OBJECT ${CMAKE_BINARY_DIR}/headers.cpp)
  target_link_libraries(common_headers PRIVATE flags)
  target_compile_options(common_headers PRIVATE -Oz)
  target_precompile_headers(common_headers PRIVATE ${CMAKE_SOURCE_DIR}/tools/browser/common.h)
  foreach(folder ${ARGN})
    if(NOT folder MATCHES "^objects_src_engine")
      target_compile_options(${folder} PRIVATE -Oz)
      target_precompile_headers(${folder} REUSE_FROM common_headers)
    endif()
  endforeach()
endfunction()
