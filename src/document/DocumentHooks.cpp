#include "document/DocumentHooks.h"

DocumentHooks& ZR_DocumentHooks() {
  static DocumentHooks hooks;
  return hooks;
}
