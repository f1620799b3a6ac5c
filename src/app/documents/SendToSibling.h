// Hands a page's design to a running Zandrel 2: as a file in an agreed folder, and a signal on the session's bus.
#pragma once

class CZR_VyrnPage;

bool ZR_SendToVyrn2Program(const CZR_VyrnPage& page);  // false: the user was told why
