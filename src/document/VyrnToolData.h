// The tool that a document was last worked on with.
#pragma once

struct CZR_VyrnToolData {
  int tool = 0;  // its number; 0: the arrow
};
