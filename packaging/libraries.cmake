# Read by CPack: the packages that hold the programs' libraries. Its own search would first ask `file` about each
# of several thousand assets.
file(WRITE ${CPACK_BUILD_FOLDER}/debian/control "Source: kelvaro\n\nPackage: kelvaro\nArchitecture: any\n")
execute_process(COMMAND dpkg-shlibdeps -O kelvaro kelvaro_server libverovio.so WORKING_DIRECTORY ${CPACK_BUILD_FOLDER}
                OUTPUT_VARIABLE found OUTPUT_STRIP_TRAILING_WHITESPACE COMMAND_ERROR_IS_FATAL ANY)
string(REPLACE "shlibs:Depends=" "" found "${found}")
set(CPACK_DEBIAN_PACKAGE_DEPENDS "${found}, ${CPACK_DEBIAN_PACKAGE_DEPENDS}")
