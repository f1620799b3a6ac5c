#include "document/Neighbours.h"

Neighbours& ZR_Neighbours() {
  static Neighbours neighbours;
  return neighbours;
}
