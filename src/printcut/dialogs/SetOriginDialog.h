// The user drives the head to where cutting shall start.
#pragma once

#include "cutting/dialogs/CutSession.h"

Code ZR_RunSetOriginDialog(CutSession& session);
