// The tool that a document was last worked on with.
#pragma once

struct CZR_VyrnToolData {
  int tool = 0;  // the tool's number; 0: the selection tool
};
