# Layers of the program: one static library per top-level folder, made of every source below it.
# A layer sees the headers of the layers it is linked with and no others.

cmake_path(SET LAYERS_ROOT NORMALIZE ${CMAKE_CURRENT_LIST_DIR}/..)

# Layers are compiled side by side: no header that one generates is read by another.
set(CMAKE_AUTOGEN_ORIGIN_DEPENDS OFF)

# Qt's moc finds the same in a class without the headers of Qt and the system, a hundred times as fast.
get_target_property(moc Qt6::moc IMPORTED_LOCATION)
file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/moc @ONLY CONTENT [[#!/bin/sh
for argument; do
    shift
    case $argument in -I/usr/*) ;; *) set -- "$@" "$argument" ;; esac
done
exec @moc@ "$@"
]])
file(CHMOD ${CMAKE_BINARY_DIR}/moc PERMISSIONS OWNER_READ OWNER_WRITE OWNER_EXECUTE)

# A precompiled header costs a quarter of a minute and 300 MB: the layers share one, the tests another.
function(add_precompiled_header name header)
  add_library(${name} OBJECT ${LAYERS_ROOT}/cmake/pch.cpp)
  set_target_properties(${name} PROPERTIES AUTOMOC OFF)
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_precompile_headers(${name} PRIVATE ${header})
  # Its name for the compiler's cache, which otherwise reads all of it before each source. It is the same in every
  # build folder, so that they share what they compiled.
  file(SHA256 ${header} checksum)
  file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch.sum CONTENT
       "${checksum} ${CMAKE_CXX_COMPILER_VERSION} ${Qt6_VERSION} ${CMAKE_BUILD_TYPE} ${CMAKE_CXX_FLAGS}\n")
endfunction()

add_precompiled_header(pch ${LAYERS_ROOT}/cmake/pch.h Qt6::Widgets)

function(find_qt_classes name)
  set_target_properties(${name} PROPERTIES AUTOMOC_EXECUTABLE ${CMAKE_BINARY_DIR}/moc)
  # The search runs again when a known file changes, not when a new one comes: tell it.
  get_target_property(sources ${name} SOURCES)
  list(FILTER sources INCLUDE REGEX "\\.h$")
  set(known ${CMAKE_CURRENT_BINARY_DIR}/${name}.headers)
  set(before "")
  if(EXISTS ${known})
    file(READ ${known} before)
  endif()
  if(NOT before STREQUAL "${sources}")
    file(WRITE ${known} "${sources}")
    file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${name}_autogen/timestamp)
  endif()
endfunction()

function(layer_sources result folder)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${LAYERS_ROOT}/${folder}/*.cpp ${LAYERS_ROOT}/${folder}/*.h)
  set(${result} ${found} PARENT_SCOPE)
endfunction()

function(add_layer name)
  layer_sources(sources ${name})
  list(FILTER sources INCLUDE REGEX "\\.cpp$")
  if(NOT sources)
    # A layer without code yet still passes on what it is linked with.
    add_library(${name} INTERFACE)
    cmake_parse_arguments(LINK "" "" "PUBLIC;PRIVATE" ${ARGN})
    target_link_libraries(${name} INTERFACE ${LINK_PUBLIC})
    return()
  endif()
  layer_sources(sources ${name})
  add_library(${name} STATIC ${sources})
  find_qt_classes(${name})
  # Headers are included by their folder below the layer's top: "platform/data/TDecimal.h".
  # Only linked layers can be found: each shows its own folder through a link in the build tree.
  set(view ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${view})
  file(CREATE_LINK ${LAYERS_ROOT}/${name} ${view}/${name} SYMBOLIC)
  target_include_directories(${name} PUBLIC ${view})
  target_link_libraries(${name} ${ARGN})
  target_precompile_headers(${name} REUSE_FROM pch)
endfunction()

function(add_program name folder)
  layer_sources(sources ${folder})
  add_executable(${name} ${sources})
  find_qt_classes(${name})
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_precompile_headers(${name} REUSE_FROM pch)
endfunction()

# Printouts find their templates in a folder beside the program that makes them.
function(add_report_templates folder)
  file(GLOB templates CONFIGURE_DEPENDS ${LAYERS_ROOT}/reports/templates/* ${LAYERS_ROOT}/platform/reports/example/*)
  file(MAKE_DIRECTORY ${folder}/Reports)
  foreach(template ${templates})
    cmake_path(GET template FILENAME name)
    file(CREATE_LINK ${template} ${folder}/Reports/${name} SYMBOLIC)
  endforeach()
endfunction()
