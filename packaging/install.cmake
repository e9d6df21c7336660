# What `cmake --install` puts where, and the Debian package made of it (`./run package`).

install(TARGETS kelvaro kelvaro_server RUNTIME DESTINATION bin)
install(FILES ${engraver} DESTINATION lib/kelvaro)
install(DIRECTORY assets DESTINATION share/kelvaro PATTERN KelvaroCloud.json EXCLUDE)
install(FILES packaging/kelvaro.desktop DESTINATION share/applications)
install(FILES assets/pictures/ui/app-icon.svg DESTINATION share/icons/hicolor/scalable/apps
        RENAME kelvaro.svg)
install(FILES packaging/kelvaro-server.service packaging/kelvaro-backup.service packaging/kelvaro-backup.timer
        DESTINATION lib/systemd/system)

# A school's server is named in /etc, where a new version of the package keeps it.
install(FILES assets/Settings/KelvaroCloud.json DESTINATION ../etc/kelvaro)
file(CREATE_LINK ../../../../../etc/kelvaro/KelvaroCloud.json ${CMAKE_BINARY_DIR}/KelvaroCloud.json SYMBOLIC)
install(FILES ${CMAKE_BINARY_DIR}/KelvaroCloud.json DESTINATION share/kelvaro/assets/Settings)

# The licences lie beside what they are for; the libraries are those of which only headers are used.
string(REGEX REPLACE ".*/verovio-([0-9.]+)-.*" "\\1" engraver_version ${engraver})
configure_file(packaging/copyright.in copyright @ONLY)
function(add_licence title file)
  string(REGEX REPLACE "." "-" line ${title})
  file(READ ${file} text)
  file(APPEND ${CMAKE_BINARY_DIR}/copyright "\n\n${title}\n${line}\n\n${text}")
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${file})
endfunction()
add_licence("The pictures" assets/pictures/licences.txt)
add_licence("The letters of the word mark" assets/pictures/ofl-1.1.txt)
add_licence("Sounds and tunes" assets/sounds/licences.txt)
add_licence("Speech" assets/speech/licences.txt)
add_licence("Engraved music" assets/songs/LICENSE-glyphs.txt)
foreach(library libfmt-dev libglm-dev libspdlog-dev nlohmann-json3-dev)
  add_licence("Compiled into the programs: ${library}" /usr/share/doc/${library}/copyright)
endforeach()
install(FILES ${CMAKE_BINARY_DIR}/copyright DESTINATION share/doc/kelvaro)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_CONTACT "The makers of Kelvaro <makers@kelvaro.example>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "learning games for young children")
set(CPACK_PACKAGE_DESCRIPTION
"A world of small games for learning to read and to make music. Every word and
every instruction is spoken, so a child who can't read yet plays alone.

It also holds kelvaro_server, with which a school or a family keeps accounts
and progress for several devices.")
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_COMPRESSION_TYPE xz)
set(CPACK_DEBIAN_PACKAGE_SECTION education)
set(CPACK_DEBIAN_PACKAGE_CONTROL_EXTRA
    ${CMAKE_SOURCE_DIR}/packaging/conffiles ${CMAKE_SOURCE_DIR}/packaging/postinst)
set(CPACK_PROJECT_CONFIG_FILE ${CMAKE_SOURCE_DIR}/packaging/packing.cmake)
set(CPACK_BUILD_FOLDER ${CMAKE_BINARY_DIR})
# What is opened while the app runs, which the programs' own lists don't tell: libraries for films, the web and
# sign-in, drawing, fonts and the instruments.
set(CPACK_DEBIAN_PACKAGE_DEPENDS
    "libavformat59, libswscale6, libcurl3-gnutls, ca-certificates, libjose0, libegl1, libgl1, libgl1-mesa-dri, \
fonts-sil-andika, fonts-noto-core, fonts-noto-cjk, fonts-symbola, fluidr3mono-gm-soundfont, xdg-utils")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "desktop-file-utils")
set(CMAKE_SKIP_INSTALL_ALL_DEPENDENCY ON)  # the tests aren't needed for it
include(CPack)
