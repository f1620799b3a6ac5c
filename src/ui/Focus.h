// The way of the keyboard into a pane.
#pragma once

class CZR_Dialog;

bool ZR_FocusFirstControl(CZR_Dialog& pane);  // false: no control of the pane takes keys
