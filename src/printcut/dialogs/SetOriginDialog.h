// The user drives the head to where cutting shall start, and the device keeps that as its origin.
#pragma once

#include "cutting/dialogs/CutSession.h"

Code ZR_RunSetOriginDialog(CutSession& session);  // kOk or kCancel, after which the head goes home
