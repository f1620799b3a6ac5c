// Opens the windows of the store. If the settings have no address for it, each says so, and nothing is sent.
#pragma once

#include <memory>

#include "core/Unit.h"
#include "online/VyrnOnlineAccount.h"
#include "workspace/Command.h"

class OptionsPane;

Commands ZR_StoreCommands();

bool ZR_HasStore();    // the settings name one
bool ZR_NeedStore();   // false: there is no store, which the user was told
bool ZR_NeedSignIn();  // asks the user to sign in, if that is needed; false: the user is not signed in
void ZR_SignInOrOut();
CZR_String ZR_GetSignInTitle();  // of the menu item that does that

void ZR_ShowMissingDesigns(unsigned scope);  // the kinds that the store is asked for
void ZR_ShowDownloadManager();
void ZR_Download(const Order& order);  // in that window
bool ZR_OpenOrderFile(const CZR_Path& file);
void ZR_ShowShareProjectWindow(CZR_VyrnWorkspaceUI& workspace);

bool ZR_IsStoreWindowShown();
void ZR_ToggleStoreWindow();
void ZR_CloseStoreWindow();  // before the main window goes

std::unique_ptr<OptionsPane> ZR_MakeStorePane(Unit unit);  // all panes of the options get the unit of lengths
