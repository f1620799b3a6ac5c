# One folder under src/ is one target. A folder links only those named before it, so that a call in the wrong
# direction does not link: its test program links it whole, and nothing that comes after it.
# Only this file knows where res/ lies: the others' objects serve every checkout.
set_source_files_properties(src/core/resources/Resources.cpp PROPERTIES
  COMPILE_DEFINITIONS ZR_RESOURCE_FOLDER="${CMAKE_SOURCE_DIR}/res")
define_property(GLOBAL PROPERTY ZR_FOLDERS BRIEF_DOCS "targets so far, in their order")
define_property(GLOBAL PROPERTY ZR_FRONT_FOLDERS BRIEF_DOCS "those whose peers are in ui/qt")

# zr_folder(<folder> [FRONT] [USES <library>...])
function(zr_folder folder)
  cmake_parse_arguments(arg "FRONT" "" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/src/ui/qt/")
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" name ${folder})
  add_library(${name} STATIC ${sources})
  get_property(before GLOBAL PROPERTY ZR_FOLDERS)
  target_link_libraries(${name} PUBLIC ${before} ${arg_USES})
  set_property(GLOBAL APPEND PROPERTY ZR_FOLDERS ${name})
  if(arg_FRONT)
    set_property(GLOBAL APPEND PROPERTY ZR_FRONT_FOLDERS ${name})
  endif()
endfunction()

# The native side of the toolkit, and the program itself.
function(zr_program)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/src/ui/qt/*.cpp)
  add_library(ui_qt OBJECT ${sources})
  target_link_libraries(ui_qt PUBLIC ui Qt6::Widgets Qt6::UiTools)
  get_property(folders GLOBAL PROPERTY ZR_FOLDERS)
  add_executable(zandrel ${CMAKE_SOURCE_DIR}/src/main.cpp)
  target_link_libraries(zandrel PRIVATE ui_qt ${folders})
endfunction()

# tests/<folder>/*.cpp become test_<folder>, one program a folder.
function(zr_tests)
  get_property(folders GLOBAL PROPERTY ZR_FOLDERS)
  get_property(front GLOBAL PROPERTY ZR_FRONT_FOLDERS)
  foreach(name ${folders})
    string(REPLACE "_" "/" folder ${name})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
    if(NOT sources)
      continue()
    endif()
    add_executable(test_${name} ${sources})
    target_include_directories(test_${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_options(test_${name} PRIVATE -O0)  # half the time to compile; what they test is optimised
    target_compile_definitions(test_${name} PRIVATE
      ZR_FIXTURES="${CMAKE_SOURCE_DIR}/tests/${folder}/fixtures")
    if(name IN_LIST front)
      target_link_libraries(test_${name} PRIVATE ui_qt)
    else()
      set_property(TARGET test_${name} PROPERTY LINK_LIBRARY_OVERRIDE WHOLE_ARCHIVE,${name})
    endif()
    target_link_libraries(test_${name} PRIVATE ${name} GTest::gmock GTest::gtest)
    if(NOT name IN_LIST front)
      target_link_libraries(test_${name} PRIVATE GTest::gtest_main)
    endif()
    # What one leaves for recovery, another one that runs beside it must not find.
    add_test(NAME ${name} COMMAND sh -c
      "XDG_STATE_HOME=\${XDG_STATE_HOME:-/tmp/zandrel-tests}/${name} exec $<TARGET_FILE:test_${name}>")
  endforeach()
endfunction()

# bench/<folder>/*.cpp become bench_<folder>; built only when asked for.
function(zr_benches)
  get_property(folders GLOBAL PROPERTY ZR_FOLDERS)
  get_property(front GLOBAL PROPERTY ZR_FRONT_FOLDERS)
  foreach(name ${folders})
    string(REPLACE "_" "/" folder ${name})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/bench/${folder}/*.cpp)
    if(NOT sources)
      continue()
    endif()
    add_executable(bench_${name} EXCLUDE_FROM_ALL ${sources})
    if(name IN_LIST front)  # they measure in the tests' windows
      target_include_directories(bench_${name} PRIVATE ${CMAKE_SOURCE_DIR})
      target_compile_definitions(bench_${name} PRIVATE ZR_FIXTURES="${CMAKE_SOURCE_DIR}/tests/${folder}/fixtures")
      target_link_libraries(bench_${name} PRIVATE ui_qt)
    endif()
    target_link_libraries(bench_${name} PRIVATE ${name} PkgConfig::cairo benchmark::benchmark benchmark::benchmark_main)
  endforeach()
endfunction()

# The program, steered by scripts: tests/driver/<name>.txt must print what <name>.out has.
function(zr_driver)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/driver/*.cpp)
  get_property(folders GLOBAL PROPERTY ZR_FOLDERS)
  add_executable(driver ${sources})
  target_include_directories(driver PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_options(driver PRIVATE -O0)
  target_link_libraries(driver PRIVATE ui_qt Qt6::Test ${folders})
  file(GLOB scripts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/driver/*.txt)
  foreach(script ${scripts})
    get_filename_component(name ${script} NAME_WE)
    add_test(NAME driver_${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/tests/driver
      COMMAND sh -c "$<TARGET_FILE:driver> ${name}.txt > ${CMAKE_BINARY_DIR}/driver_${name}.out; result=$?
        diff ${name}.out ${CMAKE_BINARY_DIR}/driver_${name}.out && exit $result")
  endforeach()
endfunction()
