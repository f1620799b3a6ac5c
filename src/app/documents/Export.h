// The current page goes out in another format.
#pragma once

#include <functional>
#include <vector>

#include "core/files/Path.h"

class CZR_VyrnPage;
class CZR_VyrnWorkspaceDialog;

struct Exporter {
  CZR_String ending{};
  // Asks for its options first, where it has some. False: it could not be written; cancelled counts as written.
  std::function<bool(const CZR_VyrnPage& page, const CZR_Path& file)> write{};
};
std::vector<Exporter>& ZR_Exporters();  // as the panel offers them; whoever starts the program fills it in

bool ZR_ExportTo(CZR_VyrnWorkspaceDialog& window, const CZR_Path& path);  // by its ending; false: the user was told
void ZR_ShowExportDialog(CZR_VyrnWorkspaceDialog& window);
