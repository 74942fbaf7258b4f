# Fonts, letters and languages.

# FreeType has a copy of zlib's decompression code, which is all that libpng needs for the colour emoji.
set(zlib ${sources}/freetype/src/gzip)
library(z freetype src/gzip/zutil.c src/gzip/inffast.c src/gzip/inflate.c src/gzip/inftrees.c src/gzip/adler32.c
  src/gzip/crc32.c DEFINES ft_memcpy=memcpy ft_memset=memset)
target_compile_options(z PRIVATE -include string.h)
set_target_properties(z PROPERTIES UNITY_BUILD ON)  # like FreeType, because some functions are static since Debian 13

configure_file(${sources}/libpng1.6/scripts/pnglibconf.h.prebuilt ${settings}/png/pnglibconf.h COPYONLY)
set(files png pngerror pngget pngmem pngpread pngread pngrio pngrtran pngrutil pngset pngtrans)
list(TRANSFORM files APPEND .c)
library(png libpng1.6 ${files} INCLUDES . PRIVATE ${settings}/png ${zlib} USES z
  DEFINES PNG_ARM_NEON_OPT=0 PNG_INTEL_SSE_OPT=0)
target_include_directories(png SYSTEM PUBLIC ${settings}/png)

# Only support the font formats that the app uses.
file(STRINGS ${sources}/freetype/include/freetype/config/ftmodule.h modules
  REGEX "autofit|tt_driver|cff_driver|psaux|psnames|pshinter|sfnt|smooth|raster1")
list(JOIN modules "\n" modules)
file(CONFIGURE OUTPUT ${settings}/freetype/freetype/config/ftmodule.h CONTENT "${modules}\n")
set(files base/ftsystem base/ftinit base/ftdebug base/ftbase base/ftbbox base/ftglyph base/ftbitmap base/ftstroke
  base/ftsynth base/ftmm base/ftgasp base/ftfstype sfnt/sfnt truetype/truetype cff/cff smooth/smooth raster/raster
  autofit/autofit psnames/psnames psaux/psaux pshinter/pshinter gzip/ftgzip)
list(TRANSFORM files REPLACE "(.+)" "src/\\1.c")
library(freetype freetype ${files} INCLUDES include USES png z PRIVATE ${zlib}
  DEFINES FT2_BUILD_LIBRARY FT_CONFIG_OPTION_USE_PNG FT_CONFIG_OPTION_SYSTEM_ZLIB)
target_include_directories(freetype BEFORE PRIVATE ${settings}/freetype)

library(harfbuzz harfbuzz src/harfbuzz.cc INCLUDES src DEFINES HB_NO_MT)

foreach(part common i18n)
  file(STRINGS ${sources}/icu/source/${part}/sources.txt ${part}_files)
  list(TRANSFORM ${part}_files PREPEND source/${part}/)
endforeach()
set(icu_settings U_STATIC_IMPLEMENTATION U_HAVE_MMAP=0 U_HAVE_TIMEZONE=0)
library(icuuc icu ${common_files} source/stubdata/stubdata.cpp INCLUDES source/common
  DEFINES ${icu_settings} U_COMMON_IMPLEMENTATION)
library(icui18n icu ${i18n_files} INCLUDES source/i18n USES icuuc DEFINES ${icu_settings} U_I18N_IMPLEMENTATION)
target_compile_definitions(icuuc INTERFACE U_STATIC_IMPLEMENTATION)

configure_file(${sources}/pcre2/src/config.h.generic ${settings}/pcre2/config.h COPYONLY)
configure_file(${sources}/pcre2/src/pcre2.h.generic ${settings}/pcre2/pcre2.h COPYONLY)
configure_file(${sources}/pcre2/src/pcre2_chartables.c.dist ${sources}/pcre2/src/pcre2_chartables.c COPYONLY)
set(files auto_possess ch* compile* config context convert dfa_match error extuni find_bracket jit_compile
  maketables match match_data newline ord2utf pattern_info script_run serialize string_utils study substitute substring
  tables ucd valid_utf xclass)
list(TRANSFORM files REPLACE "(.+)" "src/pcre2_\\1.c")
library(pcre2-8 pcre2 ${files} INCLUDES ${settings}/pcre2 PRIVATE ${sources}/pcre2/src
  DEFINES HAVE_CONFIG_H SUPPORT_UNICODE PCRE2_CODE_UNIT_WIDTH=8 NEWLINE_DEFAULT=2)
target_compile_definitions(pcre2-8 PUBLIC PCRE2_STATIC)
