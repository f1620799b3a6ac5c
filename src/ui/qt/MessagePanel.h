// Shows message boxes.
#pragma once

#include "core/MessageBox.h"

Code ZR_ShowMessageBox(const CZR_MessageBox& box);  // main thread
