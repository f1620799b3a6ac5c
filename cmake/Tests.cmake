# tests/<folder> becomes test_<folder>, and bench/<folder> bench_<folder>, which is built only when asked for.
# Both run in the checkout's top folder, and know no path outside it: their objects serve every checkout.
# Tests are not optimised, which halves the time to compile them; what they test is.
find_package(Qt6 REQUIRED COMPONENTS Test)
set(test_headers ${zr_standard_headers} fstream random gmock/gmock.h gtest/gtest.h)
zr_precompiled(precompiled_tests -O0 HEADERS ${test_headers} USES GTest::gmock)
zr_precompiled(precompiled_qt_tests -O0 HEADERS ${test_headers} ${zr_qt_headers} USES GTest::gmock Qt6::Widgets)

function(zr_test_code target precompiled)
  target_include_directories(${target} PRIVATE ${CMAKE_SOURCE_DIR})
  target_compile_options(${target} PRIVATE -O0)
  target_precompile_headers(${target} REUSE_FROM ${precompiled})
endfunction()

# The main function of those front tests that bring none, and what all of them use.
add_library(front_main STATIC ${CMAKE_SOURCE_DIR}/tests/FrontMain.cpp ${CMAKE_SOURCE_DIR}/tests/KeptSettings.cpp)
target_link_libraries(front_main PRIVATE ui Qt6::Widgets GTest::gmock)
zr_test_code(front_main precompiled_qt_tests)

foreach(folder ${zr_folders})
  string(REPLACE "/" "_" name ${folder})
  if(NOT TARGET ${name})
    continue()
  endif()
  set(fixtures ZR_FIXTURES="/proc/self/cwd/tests/${folder}/fixtures")

  zr_sources(sources tests ${folder})
  if(sources)
    add_executable(test_${name} ${sources})
    target_compile_definitions(test_${name} PRIVATE ${fixtures})
    if(zr_${name}_FRONT)
      zr_test_code(test_${name} precompiled_qt_tests)
      target_link_libraries(test_${name} PRIVATE ui_qt front_main)
    else()
      zr_test_code(test_${name} precompiled_tests)
      set_property(TARGET test_${name} PROPERTY LINK_LIBRARY_OVERRIDE WHOLE_ARCHIVE,${name})
      target_link_libraries(test_${name} PRIVATE GTest::gtest_main)
    endif()
    target_link_libraries(test_${name} PRIVATE ${name} ${zr_${name}_USES} GTest::gmock GTest::gtest)
    add_test(NAME ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMAND tests/isolated $<TARGET_FILE:test_${name}>)
  endif()

  zr_sources(sources bench ${folder})
  if(sources)
    add_executable(bench_${name} EXCLUDE_FROM_ALL ${sources})
    target_include_directories(bench_${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(bench_${name} PRIVATE ${fixtures})
    if(zr_${name}_FRONT)  # they measure in the tests' windows
      target_link_libraries(bench_${name} PRIVATE ui_qt)
    endif()
    target_link_libraries(bench_${name} PRIVATE ${name} ${zr_${name}_USES} PkgConfig::cairo benchmark::benchmark
      benchmark::benchmark_main)
  endif()
endforeach()

target_link_libraries(test_app PRIVATE Qt6::Test)  # clicks in open menus

add_executable(bare_qt EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/bench/BareQt.cpp)
target_include_directories(bare_qt PRIVATE ${CMAKE_SOURCE_DIR})
target_link_libraries(bare_qt PRIVATE zr_warnings Qt6::Widgets)
add_dependencies(bench_app bare_qt)

# The program, steered by scripts: tests/driver/<name>.txt must print what <name>.out has.
zr_sources(sources tests driver)
list(FILTER sources EXCLUDE REGEX "/main.cpp$")
add_library(driving STATIC ${sources})
zr_test_code(driving precompiled_qt_tests)
target_link_libraries(driving PUBLIC Qt6::Widgets Qt6::Test ${zr_targets} GTest::gmock)
add_executable(driver ${CMAKE_SOURCE_DIR}/tests/driver/main.cpp)
zr_test_code(driver precompiled_qt_tests)
target_link_libraries(driver PRIVATE ui_qt driving)
file(GLOB scripts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/driver/*.txt)
foreach(script ${scripts})
  get_filename_component(name ${script} NAME_WE)
  add_test(NAME driver_${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/tests/driver
    COMMAND ../isolated sh -c "$<TARGET_FILE:driver> ${name}.txt > ${CMAKE_BINARY_DIR}/driver_${name}.out; result=$?
      diff ${name}.out ${CMAKE_BINARY_DIR}/driver_${name}.out && exit $result")
endforeach()

# What holds for every command and dialog of the program: these tests go by its tables.
zr_sources(sources tests every)
add_executable(test_every ${sources})
zr_test_code(test_every precompiled_qt_tests)
target_link_libraries(test_every PRIVATE ui_qt driving front_main GTest::gtest)
set(every_parts 7)
add_test(NAME every_command WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMAND tests/isolated $<TARGET_FILE:test_every> --gtest_filter=EveryCommand.*)
foreach(part RANGE 1 ${every_parts})  # GoogleTest deals the tests out to them
  math(EXPR index "${part} - 1")
  add_test(NAME every_${part} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    COMMAND tests/isolated $<TARGET_FILE:test_every> --gtest_filter=-EveryCommand.*:SmallScreen.*)
  set_tests_properties(every_${part} PROPERTIES COST 500
    ENVIRONMENT "GTEST_TOTAL_SHARDS=${every_parts};GTEST_SHARD_INDEX=${index}")
endforeach()
add_test(NAME every_small_screen WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMAND tests/isolated env QT_QPA_PLATFORM=offscreen:configfile=tests/every/small-screen.json
    $<TARGET_FILE:test_every> --gtest_filter=SmallScreen.*)
set_tests_properties(every_command PROPERTIES COST 1000)  # the longest start first
target_link_libraries(test_sweep PRIVATE ${clipper})  # its judge

# What needs a real window, mouse and keys.
add_executable(test_desktop ${CMAKE_SOURCE_DIR}/tests/desktop/RealInputTest.cpp)
zr_test_code(test_desktop precompiled_qt_tests)
target_compile_definitions(test_desktop PRIVATE ZR_FIXTURES="/proc/self/cwd/tests/ui/fixtures")
target_link_libraries(test_desktop PRIVATE ui_qt front_main GTest::gmock GTest::gtest)
add_test(NAME desktop WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
  COMMAND tests/isolated tests/desktop/run $<TARGET_FILE:test_desktop>)

add_test(NAME installed WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMAND tests/isolated tests/installed ${CMAKE_BINARY_DIR})
