# Read by CPack each time it packs.

# Of two packages apt installs only the one that is newer by its version. The file keeps one name all the same.
string(TIMESTAMP packed "%Y%m%d%H%M%S" UTC)
set(CPACK_DEBIAN_PACKAGE_VERSION "${CPACK_PACKAGE_VERSION}+${packed}")
execute_process(COMMAND dpkg --print-architecture OUTPUT_VARIABLE architecture OUTPUT_STRIP_TRAILING_WHITESPACE
                COMMAND_ERROR_IS_FATAL ANY)
set(CPACK_DEBIAN_FILE_NAME "kelvaro_${CPACK_PACKAGE_VERSION}_${architecture}.deb")

# The packages that hold the programs' libraries. Its own search would first ask `file` about each of several
# thousand assets.
file(WRITE ${CPACK_BUILD_FOLDER}/debian/control "Source: kelvaro\n\nPackage: kelvaro\nArchitecture: any\n")
execute_process(COMMAND dpkg-shlibdeps -O kelvaro kelvaro_server libverovio.so WORKING_DIRECTORY ${CPACK_BUILD_FOLDER}
                OUTPUT_VARIABLE found OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "shlibs:Depends=" "" found "${found}")
set(CPACK_DEBIAN_PACKAGE_DEPENDS "${found}, ${CPACK_DEBIAN_PACKAGE_DEPENDS}")
