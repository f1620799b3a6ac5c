/*
 * Reads and writes the clipboard through the ClipboardAccess that the platform provides. Without
 * one, reads give nothing and writes return false. GetText and GetImage first ask IsOffered, which
 * also checks that pointer for them. Each call asks anew, and nothing read is kept here.
 */
#include "core/platform/Clipboard.h"

#include <utf8.h>

#include <algorithm>

#include "core/platform/Platform.h"

CZR_Clipboard& ZR_Clipboard() {
  static CZR_Clipboard clipboard;
  return clipboard;
}

static bool IsOffered(std::string_view wanted) {
  return ZR_Platform().clipboard && std::ranges::any_of(ZR_Platform().clipboard->GetTypes(),
                                                        [&](const CZR_String& type) { return type == wanted; });
}

CZR_Clipboard::Content CZR_Clipboard::GetContent() const {
  if (!ZR_Platform().clipboard) return Content::None;
  if (!GetFiles().empty()) return Content::Files;  // asked first, as the files' names are offered as text, too
  // The first known type decides, and unknown ones are passed over: text/html, image/png,
  // text/plain gives Image.
  for (const CZR_String& type : ZR_Platform().clipboard->GetTypes()) {
    if (type == ClipboardAccess::kText) return Content::Text;
    if (type == ClipboardAccess::kImage) return Content::Image;
    if (type == ClipboardAccess::kOwn) return Content::Own;
  }
  return Content::None;
}

bool CZR_Clipboard::SetText(std::string_view text) {
  // Text that is not valid UTF-8 is refused before Write, so it does not replace what is there.
  return ZR_Platform().clipboard && utf8::is_valid(text.begin(), text.end()) &&
         ZR_Platform().clipboard->Write(ClipboardAccess::kText, text);
}

std::optional<CZR_String> CZR_Clipboard::GetText() const {
  if (!IsOffered(ClipboardAccess::kText)) return {};
  const Bytes bytes = ZR_Platform().clipboard->Read(ClipboardAccess::kText);
  // The text ends before the first zero byte; without one, find returns the end and all is taken.
  return CZR_String(std::string(bytes.begin(), std::ranges::find(bytes, 0)));
}

std::optional<CZR_Path> CZR_Clipboard::GetImage() const {
  static int number = 0;
  if (!IsOffered(ClipboardAccess::kImage)) return {};
  const Bytes picture = ZR_Platform().clipboard->Read(ClipboardAccess::kImage);
  // The number rises with each picture, so a later one in the same run does not overwrite cb1.png,
  // whose path a caller may still hold.
  const CZR_Path path = CZR_Path().SetInTemporaryFolder(ZR_FormatText("cb%d.png", ++number));
  return !picture.empty() && path.WriteWholeFile(ZR_AsText(picture)) ? std::optional(path) : std::nullopt;
}

CZR_PathList CZR_Clipboard::GetFiles() const {
  return ZR_Platform().clipboard ? ZR_Platform().clipboard->GetFiles() : CZR_PathList{};
}

bool CZR_Clipboard::SetOwn() {
  // The length is given because the mark contains zero bytes, at the first of which the view would
  // otherwise end.
  constexpr std::string_view kMark("\xd2\x04\0\0\0\0\0\0", 8);
  return ZR_Platform().clipboard && ZR_Platform().clipboard->Write(ClipboardAccess::kOwn, kMark);
}
