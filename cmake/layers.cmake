# Layers of the program: one static library per top-level folder, made of every source below it.
# A layer sees the headers of the layers it is linked with and no others.

cmake_path(GET CMAKE_CURRENT_LIST_DIR PARENT_PATH LAYERS_ROOT)

set(SOURCES_IN_UNIT 10 CACHE STRING "How many sources are compiled together")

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

# A precompiled header costs ten seconds and 200 MB: the layers share one, the tests another.
function(add_precompiled_header name header)
  add_library(${name} OBJECT ${LAYERS_ROOT}/cmake/pch.cpp)
  set_target_properties(${name} PROPERTIES AUTOMOC OFF)
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_precompile_headers(${name} PRIVATE ${header})
  # Its name for the compiler's cache, which otherwise reads all of it before each source. It is the same in every
  # build folder, so that they share what they compiled.
  file(SHA256 ${header} checksum)
  file(CONFIGURE OUTPUT ${CMAKE_CURRENT_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch.sum CONTENT
       "${name} ${checksum} ${CMAKE_CXX_COMPILER_VERSION} ${Qt6_VERSION} ${CMAKE_BUILD_TYPE} ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_RELWITHDEBINFO}\n")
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

# Gives a target the sources below a folder. Most of a compiler's time goes into what every source takes from Qt, so the
# sources of one subfolder are compiled together, in units small enough to be made again in seconds after an edit.
# Names that a source keeps to itself must therefore differ from those of its neighbours.
function(add_sources name folder)
  layer_sources(sources ${folder})
  target_sources(${name} PRIVATE ${sources})
  find_qt_classes(${name})
  if(SOURCES_IN_UNIT EQUAL 1)
    return()
  endif()
  list(FILTER sources INCLUDE REGEX "\\.cpp$")
  set_source_files_properties(${sources} PROPERTIES HEADER_FILE_ONLY ON)
  list(TRANSFORM sources REPLACE "/[^/]*$" "" OUTPUT_VARIABLE subfolders)
  list(REMOVE_DUPLICATES subfolders)
  foreach(subfolder ${subfolders})
    file(GLOB neighbours RELATIVE ${LAYERS_ROOT} ${subfolder}/*.cpp)
    add_units(${name} ${neighbours})
  endforeach()
endfunction()

function(add_units name)
  list(LENGTH ARGN count)
  math(EXPR last "(${count} - 1) / ${SOURCES_IN_UNIT}")
  math(EXPR size "(${count} + ${last}) / (${last} + 1)")
  cmake_path(GET ARGV1 PARENT_PATH subfolder)
  string(REPLACE "/" "_" stem ${subfolder})
  # By relative names, so that the compiler's cache serves every checkout.
  cmake_path(RELATIVE_PATH LAYERS_ROOT BASE_DIRECTORY ${CMAKE_BINARY_DIR}/units OUTPUT_VARIABLE root)
  foreach(number RANGE ${last})
    math(EXPR first "${number} * ${size}")
    list(SUBLIST ARGN ${first} ${size} lines)
    list(TRANSFORM lines REPLACE "(.+)" "#include \"${root}/\\1\"\n")
    list(JOIN lines "" text)
    set(unit ${CMAKE_BINARY_DIR}/units/${stem}_${number}.cpp)
    file(CONFIGURE OUTPUT ${unit} CONTENT "${text}")
    target_sources(${name} PRIVATE ${unit})
    set_source_files_properties(${unit} PROPERTIES SKIP_AUTOGEN ON)
  endforeach()
endfunction()

# Headers are included by their folder below the layer's top: "platform/data/TDecimal.h".
# Only linked layers can be found: each shows its own folder through a link in the build tree.
function(show_headers target folder)
  set(view ${CMAKE_BINARY_DIR}/include/${folder})
  file(MAKE_DIRECTORY ${view})
  file(CREATE_LINK ${LAYERS_ROOT}/${folder} ${view}/${folder} SYMBOLIC)
  target_include_directories(${target} PUBLIC ${view})
endfunction()

# A FAST layer runs for every row of a list or printout, and is worth more of the compiler's time.
function(add_layer name)
  cmake_parse_arguments(LAYER FAST "" "" ${ARGN})
  add_library(${name} STATIC)
  add_sources(${name} ${name})
  show_headers(${name} ${name})
  target_link_libraries(${name} ${LAYER_UNPARSED_ARGUMENTS})
  if(LAYER_FAST AND FAST_OPTIONS)
    # A precompiled header serves only the level that it was made for.
    add_precompiled_header(${name}_pch ${LAYERS_ROOT}/cmake/pch.h Qt6::Widgets)
    target_compile_options(${name}_pch PRIVATE ${FAST_OPTIONS})
    target_compile_options(${name} PRIVATE ${FAST_OPTIONS})
    target_precompile_headers(${name} REUSE_FROM ${name}_pch)
  else()
    target_precompile_headers(${name} REUSE_FROM pch)
  endif()
endfunction()

# The business areas stand one above the other: each sees the headers of those named before it, the first those of the
# layer below. "business" is all of them. Their modules and places register themselves, so nothing of them is left out
# for want of a caller.
function(add_business_areas below)
  add_library(business INTERFACE)
  foreach(area ${ARGN})
    add_library(${area} OBJECT)
    add_sources(${area} ${area})
    show_headers(${area} ${area})
    target_link_libraries(${area} PUBLIC ${below})
    target_precompile_headers(${area} REUSE_FROM pch)
    target_link_libraries(business INTERFACE ${area} $<TARGET_OBJECTS:${area}>)
    set(below ${area})
  endforeach()
  set(BUSINESS_AREAS ${ARGN} PARENT_SCOPE)
endfunction()

function(add_program name folder)
  add_executable(${name})
  add_sources(${name} ${folder})
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_precompile_headers(${name} REUSE_FROM pch)
endfunction()

# Printouts find their templates in a folder beside the program that makes them. It gathers every folder "templates" of
# an area or of one of its business objects.
function(add_report_templates folder)
  file(GLOB templates CONFIGURE_DEPENDS
       ${LAYERS_ROOT}/*/templates/* ${LAYERS_ROOT}/*/*/templates/* ${LAYERS_ROOT}/platform/reports/example/*)
  file(MAKE_DIRECTORY ${folder}/Reports)
  set(names "")
  foreach(template ${templates})
    cmake_path(GET template FILENAME name)
    if(name IN_LIST names)
      message(FATAL_ERROR "Another template has the name of ${template}")
    endif()
    list(APPEND names ${name})
    file(CREATE_LINK ${template} ${folder}/Reports/${name} SYMBOLIC)
  endforeach()
  set(REPORT_TEMPLATES ${templates} PARENT_SCOPE)
endfunction()
