# The libraries that the folders are built on.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(THREADS_PREFER_PTHREAD_FLAG ON)
string(REPLACE "-O3" "-O2" CMAKE_CXX_FLAGS_RELEASE "${CMAKE_CXX_FLAGS_RELEASE}")

# Several checkouts share the compiler's cache; it must not see where they lie.
set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ccache)
add_link_options(-fuse-ld=mold)

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(ZLIB REQUIRED)
find_package(PNG REQUIRED)
find_package(EXPAT REQUIRED)
find_package(LibXml2 REQUIRED)
find_package(fmt REQUIRED)
find_package(spdlog REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(Qt6 REQUIRED COMPONENTS Widgets UiTools Test)
pkg_check_modules(cairo REQUIRED IMPORTED_TARGET cairo)
pkg_check_modules(text REQUIRED IMPORTED_TARGET freetype2 fontconfig harfbuzz)
pkg_check_modules(minizip REQUIRED IMPORTED_TARGET minizip)
# Static ones: only what is used of them is loaded at each start.
find_library(cryptopp libcryptopp.a REQUIRED)
find_library(sqlite libsqlite3.a REQUIRED)

add_library(zr_warnings INTERFACE)
target_compile_options(zr_warnings INTERFACE -Wall -Wextra -Wshadow -Werror)
target_include_directories(zr_warnings INTERFACE ${CMAKE_SOURCE_DIR}/src)

add_library(zr_core_libraries INTERFACE)
target_link_libraries(zr_core_libraries INTERFACE zr_warnings Threads::Threads ZLIB::ZLIB EXPAT::EXPAT
  LibXml2::LibXml2 fmt::fmt spdlog::spdlog PkgConfig::minizip ${cryptopp})
add_library(zr_draw_libraries INTERFACE)
target_link_libraries(zr_draw_libraries INTERFACE PkgConfig::cairo PkgConfig::text PNG::PNG)
