# korvelt_folder(): makes the library of the folder that calls it, from all its sources. It can use
# every folder that was added before it, and no other.
macro(korvelt_folder)
  get_filename_component(folder ${CMAKE_CURRENT_SOURCE_DIR} NAME)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  add_library(korvelt_${folder} STATIC ${sources})
  target_include_directories(korvelt_${folder} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(korvelt_${folder} PUBLIC ${KORVELT_LIBRARIES})
  # The last library first, as the linker wants it.
  set(KORVELT_LIBRARIES korvelt_${folder} ${KORVELT_LIBRARIES} PARENT_SCOPE)
endmacro()
