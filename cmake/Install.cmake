# The program with its resources, a menu entry, an icon and the type of its projects.
install(TARGETS zandrel DESTINATION bin)
install(TARGETS zandrel_radio DESTINATION lib/zandrel)
install(DIRECTORY res/ DESTINATION share/zandrel PATTERN desktop EXCLUDE)
install(FILES res/desktop/zandrel.desktop DESTINATION share/applications)
install(FILES res/desktop/zandrel.xml DESTINATION share/mime/packages)
install(FILES res/icons/zandrel.svg DESTINATION share/icons/hicolor/scalable/apps)
# A package does this when it is unpacked.
install(CODE [[
  if(NOT DEFINED ENV{DESTDIR})
    execute_process(COMMAND update-mime-database "${CMAKE_INSTALL_PREFIX}/share/mime" ERROR_QUIET)
    execute_process(COMMAND update-desktop-database "${CMAKE_INSTALL_PREFIX}/share/applications" ERROR_QUIET)
  endif()]])
