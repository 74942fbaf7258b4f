# Documents, databases, encryption, physics.
set(json_inline inline)
set(json_have_long_long 1)
set(json_have_localeconv 1)
set(json_have_atomic_builtins 1)
set(json_have_sync_builtins 1)
configure_file(${sources}/jansson/src/jansson_config.h.in ${settings}/jansson/jansson_config.h @ONLY)
file(WRITE ${settings}/jansson/jansson_private_config.h "")  # its settings are defined below
library(jansson jansson src/*.c INCLUDES src ${settings}/jansson DEFINES HAVE_STDINT_H HAVE_UNISTD_H HAVE_FCNTL_H
  HAVE_SYS_TIME_H HAVE_SYS_TYPES_H HAVE_SYS_STAT_H HAVE_GETPID HAVE_GETTIMEOFDAY HAVE_CLOSE HAVE_OPEN HAVE_READ
  HAVE_LOCALE_H HAVE_SETLOCALE HAVE_ATOMIC_BUILTINS USE_URANDOM INITIAL_HASHTABLE_ORDER=3)

library(pugixml pugixml src/pugixml.cpp INCLUDES src)

# The library's own build makes one large source file, which works on any system.
set(sqlite ${CMAKE_BINARY_DIR}/sqlite)
if(NOT EXISTS ${sqlite}/sqlite3.c)
  file(MAKE_DIRECTORY ${sqlite})
  execute_process(WORKING_DIRECTORY ${sqlite} COMMAND_ERROR_IS_FATAL ANY OUTPUT_QUIET
    COMMAND sh -c "CC=${CMAKE_C_COMPILER} ${sources}/sqlite3/configure --disable-readline && make sqlite3.c")
endif()
library(sqlite3 sqlite3 ${sqlite}/sqlite3.c INCLUDES ${sqlite} DEFINES SQLITE_THREADSAFE=0 SQLITE_OMIT_LOAD_EXTENSION
  SQLITE_ENABLE_COLUMN_METADATA SQLITE_ENABLE_FTS3 SQLITE_ENABLE_RTREE)
library(SQLiteCpp sqlitecpp src/*.cpp INCLUDES include USES sqlite3)

library(box2d box2d src/*/*.cpp INCLUDES include PRIVATE ${sources}/box2d/src)
library(fmt fmtlib src/format.cc INCLUDES include)

set(openssl ${CMAKE_BINARY_DIR}/openssl)
set(compiler "--target=${CMAKE_C_COMPILER_TARGET} --sysroot=${CMAKE_SYSROOT} ${CMAKE_C_FLAGS} -O2 -w")
file(MAKE_DIRECTORY ${openssl}/include)
add_custom_command(OUTPUT ${openssl}/libcrypto.a WORKING_DIRECTORY ${openssl} VERBATIM
  COMMAND ${CMAKE_COMMAND} -E env CC=${CMAKE_C_COMPILER} AR=${CMAKE_AR} RANLIB=${CMAKE_RANLIB} "CFLAGS=${compiler}"
    ${CMAKE_SOURCE_DIR}/openssl ${sources}/openssl)
add_custom_target(openssl ALL DEPENDS ${openssl}/libcrypto.a)
