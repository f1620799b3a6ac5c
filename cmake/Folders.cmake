# One folder under src/ is one target. A folder links only those named before it, so that a call in the wrong
# direction does not link: its test program links it whole, and nothing that comes after it.

# zr_folder(<folder> [FRONT] [FAST] [SHARES <library>...] [USES <library>...])
#   FRONT   its peers are in ui/qt. Such code mostly waits for the user and is optimised less, unless it is FAST.
#   SHARES  libraries that its headers include; USES: those that only its sources do.
macro(zr_folder folder)
  list(APPEND zr_folders ${folder})
  string(REPLACE "/" "_" zr_name ${folder})
  cmake_parse_arguments(zr_${zr_name} "FRONT;FAST" "" "SHARES;USES" ${ARGN})
endmacro()

# The sources of <top>/<folder>, without those of subfolders that are targets themselves.
function(zr_sources result top folder)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${top}/${folder}/*.cpp)
  foreach(other ${zr_folders})
    if(other MATCHES "^${folder}/")
      list(FILTER sources EXCLUDE REGEX "/${top}/${other}/")
    endif()
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# zr_precompiled(<name> <optimisation> HEADERS <header>... [USES <library>...])
# Only headers from outside: they never change, so that nothing is compiled again for their sake.
function(zr_precompiled name optimisation)
  cmake_parse_arguments(arg "" "" "HEADERS;USES" ${ARGN})
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/empty.cpp CONTENT "")
  add_library(${name} OBJECT EXCLUDE_FROM_ALL ${CMAKE_BINARY_DIR}/empty.cpp)
  target_link_libraries(${name} PRIVATE zr_core_libraries ${arg_USES})
  target_compile_options(${name} PRIVATE ${optimisation})
  list(TRANSFORM arg_HEADERS REPLACE "(.+)" "<\\1>")
  target_precompile_headers(${name} PRIVATE ${arg_HEADERS})
endfunction()

set(zr_standard_headers algorithm array atomic charconv chrono cmath cstdint cstring filesystem functional limits map
  memory mutex numbers numeric optional ranges set span string string_view unordered_map unordered_set utility variant
  vector)
if(CMAKE_DISABLE_PRECOMPILE_HEADERS)  # sources may lean on them unawares
  list(TRANSFORM zr_standard_headers PREPEND --include= OUTPUT_VARIABLE includes)
  add_compile_options(${includes})
endif()
set(zr_qt_headers QApplication QKeyEvent QPainter QPointer QTimer QWidget)

set(zr_lightly -O1 -Wno-maybe-uninitialized)  # at this level it suspects every std::optional

# The folders, the native side of the toolkit, and the program itself. Sets zr_targets.
function(zr_program)
  zr_precompiled(precompiled -O2 HEADERS ${zr_standard_headers})
  zr_precompiled(precompiled_qt -O1 HEADERS ${zr_standard_headers} ${zr_qt_headers} USES Qt6::Widgets)

  foreach(folder ${zr_folders})
    string(REPLACE "/" "_" name ${folder})
    zr_sources(sources src ${folder})
    list(FILTER sources EXCLUDE REGEX "/src/ui/qt/")
    if(NOT sources)
      continue()
    endif()
    add_library(${name} STATIC ${sources})
    target_link_libraries(${name} PUBLIC ${targets} ${zr_${name}_SHARES} PRIVATE ${zr_${name}_USES})
    target_precompile_headers(${name} REUSE_FROM precompiled)
    if(zr_${name}_FRONT AND NOT zr_${name}_FAST)
      target_compile_options(${name} PRIVATE ${zr_lightly})
    endif()
    list(PREPEND targets ${name})
  endforeach()
  set(zr_targets ${targets} PARENT_SCOPE)

  zr_sources(sources src ui/qt)
  set(radio ${CMAKE_SOURCE_DIR}/src/ui/qt/Radio.cpp)
  list(REMOVE_ITEM sources ${radio})
  add_library(ui_qt OBJECT ${sources})
  target_link_libraries(ui_qt PUBLIC ui Qt6::Widgets Qt6::UiTools)
  target_compile_options(ui_qt PRIVATE ${zr_lightly})
  target_precompile_headers(ui_qt REUSE_FROM precompiled_qt)

  add_executable(zandrel ${CMAKE_SOURCE_DIR}/src/main.cpp)
  target_link_libraries(zandrel PRIVATE ui_qt ${targets})

  # The program loads it when Bluetooth is first asked for; it calls nothing of the program.
  add_library(zandrel_radio MODULE ${radio})
  target_link_libraries(zandrel_radio PRIVATE zr_core_libraries Qt6::Bluetooth)
  target_link_options(zandrel_radio PRIVATE LINKER:--no-undefined)
  add_dependencies(zandrel zandrel_radio)
  set_target_properties(zandrel PROPERTIES INSTALL_RPATH "$ORIGIN/../lib/zandrel:$ORIGIN" BUILD_WITH_INSTALL_RPATH ON)
endfunction()
