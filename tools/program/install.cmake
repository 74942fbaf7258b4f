# For `cmake --install build/release --prefix FOLDER`, which `./run install FOLDER` calls after building everything.
set(home lib/kelvra)
install(TARGETS kelvra services DESTINATION ${home}/bin)
# Clips are named after their content, so those of the last version would stay for good.
install(CODE "file(REMOVE_RECURSE \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${home}/content/speech\")")
# Leaves out files with "new" in their names, because `run` is still writing them in the background.
install(DIRECTORY ${CMAKE_BINARY_DIR}/../content DESTINATION ${home} PATTERN fonts EXCLUDE PATTERN "*.new*" EXCLUDE)
# The catalogue only has links to this machine's fonts, so this copies the fonts under the links' names, which the app
# uses. Earlier versions installed the links. CMake wouldn't replace those by equal files, so the old folder goes first.
install(CODE "
  set(fonts \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/${home}/content/fonts\")
  file(REMOVE_RECURSE \"\${fonts}\")
  file(MAKE_DIRECTORY \"\${fonts}\")
  file(GLOB links \"${CMAKE_BINARY_DIR}/../content/fonts/*.tt?\")
  foreach(link IN LISTS links)
    cmake_path(GET link FILENAME name)
    file(COPY_FILE \"\${link}\" \"\${fonts}/\${name}\")
  endforeach()")
install(PROGRAMS tools/program/launcher DESTINATION ${home})
install(FILES tools/program/prepare.sh DESTINATION ${home})

# The licences that must come with the fonts, voices, words and instruments. They are missing on minimal systems.
foreach(package fonts-sil-andika fonts-quicksand fonts-noto-color-emoji fonts-noto-cjk fonts-lxgw-wenkai
    fonts-dejavu-core libflite1 espeak-ng wbritish musescore-general-soundfont-small)
  install(FILES /usr/share/doc/${package}/copyright DESTINATION share/doc/kelvra RENAME ${package}.txt OPTIONAL)
endforeach()
install(FILES docs/credits.md DESTINATION share/doc/kelvra)

set(products maths english tables spell)
set(titles Maths English "Times Tables" Spelling)
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/launchers)
foreach(product title IN ZIP_LISTS products titles)
  set(name kelvra${product})
  file(CREATE_LINK kelvra ${CMAKE_BINARY_DIR}/${name} SYMBOLIC)
  file(CREATE_LINK ../${home}/launcher ${CMAKE_BINARY_DIR}/launchers/${name} SYMBOLIC)
  install(FILES ${CMAKE_BINARY_DIR}/${name} DESTINATION ${home}/bin)
  install(FILES ${CMAKE_BINARY_DIR}/launchers/${name} DESTINATION bin)
  # Use full paths in the desktop file, because desktops only look for plain names in the system's folders. A % in a
  # path must be written as %%, but some desktops don't read that in the name of the program itself, so the program is
  # `env`.
  install(CODE "
    set(product ${product})
    set(title \"${title}\")
    set(folder \"\${CMAKE_INSTALL_PREFIX}\")
    string(REPLACE % %% folder_in_command \"\${folder}\")
    configure_file(\"${CMAKE_SOURCE_DIR}/tools/program/product.desktop\"
      \"\$ENV{DESTDIR}\${folder}/share/applications/${name}.desktop\" @ONLY NO_SOURCE_PERMISSIONS)")
  install(FILES ${CMAKE_BINARY_DIR}/../content/pictures/characters/${product}.svg DESTINATION share/icons/hicolor/scalable/apps
    RENAME ${name}.svg)
endforeach()
