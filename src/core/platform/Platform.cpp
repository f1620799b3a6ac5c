/*
 * Holds the one Platform, created at the first call with its members empty and shared by all
 * callers.
 */
#include "core/platform/Platform.h"

Platform& ZR_Platform() {
  static Platform platform;
  return platform;
}
