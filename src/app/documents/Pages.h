// Pages of a document that come, go and are copied, and the mat below them, each as an edit.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "core/color/Color.h"

class CZR_VyrnDocument;
class CZR_VyrnPage;
class CZR_VyrnWorkspaceDialog;

std::unique_ptr<CZR_VyrnPage> ZR_MakePage(CZR_VyrnDocument& document);  // blank; with guide lines as the settings say
void ZR_AddPage(CZR_VyrnDocument& document, std::string_view name, const CZR_Color& color);  // at the end; it is shown
void ZR_DeletePage(CZR_VyrnDocument& document);  // the current page; if it was the last, an empty one takes its place
void ZR_DuplicatePage(CZR_VyrnDocument& document);
void ZR_CopyPageToNewDocument(CZR_VyrnWorkspaceDialog& window);  // the current page, which also stays where it is
void ZR_EditPage(CZR_VyrnDocument& document, std::string_view name, const CZR_Color& color);  // the current page
void ZR_MovePage(CZR_VyrnDocument& document, std::size_t from, std::size_t to);  // `to` counts the places as they are
void ZR_EditMat(CZR_VyrnDocument& document, std::string_view undoName,
                const std::function<void(CZR_VyrnDocument&)>& change);
