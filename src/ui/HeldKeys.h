// The keyboard as it is now, also before there is a window. Its body is in ui/qt/.
#pragma once

bool ZR_IsOptionKeyHeld();  // Alt: whoever holds it while the program starts gets a log of it
