# The Debian package: the target "package" leaves verolan_..._amd64.deb in the build folder.

# The program finds what belongs to it beside itself, and the database's tools find their files.
set(home lib/verolan)
install(TARGETS verolan DESTINATION ${home})
install(FILES ${REPORT_TEMPLATES} DESTINATION ${home}/Reports)
install(DIRECTORY database DESTINATION ${home} USE_SOURCE_PERMISSIONS
        PATTERN tests EXCLUDE PATTERN README.md EXCLUDE PATTERN __pycache__ EXCLUDE)
install(FILES CHANGELOG.md DESTINATION ${home})
install(FILES packaging/verolan.desktop DESTINATION share/applications)
install(FILES packaging/verolan.svg DESTINATION share/icons/hicolor/scalable/apps)
install(FILES README.md docs/administration.md CHANGELOG.md DESTINATION share/doc/verolan)

# Outside a checkout the sources of the database can't ask git for their version; an archive of git tells it in the same
# place.
install(CODE "
  set(root \"\$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}\")
  execute_process(COMMAND ${CMAKE_SOURCE_DIR}/database/version OUTPUT_VARIABLE version COMMAND_ERROR_IS_FATAL ANY)
  string(REGEX MATCH \"^[0-9]+\" version \"\${version}\")
  set(sources \"\${root}/${home}/database/loader/sources.py\")
  file(READ \"\${sources}\" text)
  string(REPLACE \"\$Format:%ct\$\" \"\${version}\" text \"\${text}\")
  file(WRITE \"\${sources}\" \"\${text}\")
  file(MAKE_DIRECTORY \"\${root}/bin\")
  foreach(command verolan=verolan verolan-load=database/load verolan-admin=database/admin)
    string(REPLACE \"=\" \";\" command \${command})
    list(GET command 0 name)
    list(GET command 1 file)
    file(CREATE_LINK \"../${home}/\${file}\" \"\${root}/bin/\${name}\" SYMBOLIC)
  endforeach()")

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_PACKAGE_CONTACT "VEROLAN <verolan@localhost>")
set(CPACK_PACKAGE_DESCRIPTION_SUMMARY "Runs a manufacturing company over one MariaDB database")
set(CPACK_STRIP_FILES ON)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION office)
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# What no library names: pictures, fonts and words of the desktop, and what the tools of the database run.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "libqt6svg6, qt6-translations-l10n, libqt6sql6-odbc, breeze-icon-theme, fonts-noto-core, \
python3, mariadb-client, openssl, ca-certificates")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "qt6-wayland, xdg-utils")
# Elsewhere than CMake expects it: its own target would first build all tests.
set(CPACK_OUTPUT_CONFIG_FILE ${CMAKE_BINARY_DIR}/package/CPackConfig.cmake)
include(CPack)
add_custom_target(package COMMAND ${CMAKE_CPACK_COMMAND} --config package/CPackConfig.cmake
                  WORKING_DIRECTORY ${CMAKE_BINARY_DIR} DEPENDS verolan VERBATIM USES_TERMINAL)
