# The program with its resources, a menu entry, an icon, the type of its projects and access to cutters.
install(TARGETS zandrel DESTINATION bin)
install(TARGETS zandrel_radio DESTINATION lib/zandrel)
install(DIRECTORY res/ DESTINATION share/zandrel PATTERN desktop EXCLUDE PATTERN *.roff EXCLUDE)
install(FILES res/desktop/zandrel.xml DESTINATION share/mime/packages)
install(FILES res/icons/zandrel.svg DESTINATION share/icons/hicolor/scalable/apps)
# The desktop's PATH need not lead to the program.
install(CODE "set(entry \"${CMAKE_SOURCE_DIR}/res/desktop/zandrel.desktop\")")
install(CODE [[
  get_filename_component(program "${CMAKE_INSTALL_PREFIX}/bin/zandrel" ABSOLUTE)
  file(READ "${entry}" text)
  string(REPLACE "Exec=zandrel" "Exec=\"${program}\"" text "${text}")
  set(written "${CMAKE_INSTALL_PREFIX}/share/applications/zandrel.desktop")
  file(WRITE "$ENV{DESTDIR}${written}" "${text}")
  list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${written}")]])

# Whoever sits at the machine may use the cutters of the catalogue. udev reads this under /usr and /usr/local.
add_executable(udev_rules cmake/UdevRules.cpp)
target_link_libraries(udev_rules PRIVATE cutting_models)
target_precompile_headers(udev_rules REUSE_FROM precompiled)
install(CODE [[
  set(written "${CMAKE_INSTALL_PREFIX}/lib/udev/rules.d/70-zandrel.rules")
  execute_process(COMMAND "$<TARGET_FILE:udev_rules>" OUTPUT_VARIABLE text COMMAND_ERROR_IS_FATAL ANY)
  file(WRITE "$ENV{DESTDIR}${written}" "${text}")
  list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${written}")]])

# A package does this when it is unpacked.
install(CODE [[
  if(NOT DEFINED ENV{DESTDIR})
    execute_process(COMMAND update-mime-database "${CMAKE_INSTALL_PREFIX}/share/mime" ERROR_QUIET)
    execute_process(COMMAND update-desktop-database "${CMAKE_INSTALL_PREFIX}/share/applications" ERROR_QUIET)
  endif()]])
