#include "core/files/WriteResult.h"

#include <cerrno>
#include <system_error>

#include "core/MessageBox.h"
#include "core/files/Path.h"

namespace Text {
constexpr TextId kCannotWrite{10507}, kNoSuchFolder{10543}, kNotAllowedThere{10544}, kDiskIsFull{10545},
    kDiskHasNoRoom{10580}, kDiskIsProtected{10581}, kTooLargeForDisk{10582};
}  // namespace Text

const WriteResult WriteResult::kNotMade{ENOMEM};
const WriteResult WriteResult::kCancelled{ECANCELED};

static CZR_String SaySize(std::uintmax_t bytes) {
  return bytes < 1'000'000 ? ZR_FormatText("%d kB", bytes / 1000) : ZR_FormatText("%.1f MB", double(bytes) / 1e6);
}

CZR_String ZR_SayWhyNot(const WriteResult& result) {
  switch (result.error) {
    case ENOSPC:
    case EDQUOT:
      if (result.size <= result.free) return CZR_String(Text::kDiskIsFull);  // of the user's share, perhaps
      // SaySize rounds kilobytes down. The size is rounded up: "4 kB are needed, 4 kB are free" would make no sense.
      return ZR_FormatText(CZR_String(Text::kDiskHasNoRoom), SaySize(result.size + 999), SaySize(result.free));
    case EFBIG:
      return CZR_String(Text::kTooLargeForDisk);
    case ENOENT:
      return CZR_String(Text::kNoSuchFolder);
    case EACCES:
    case EPERM:
      return CZR_String(Text::kNotAllowedThere);
    case EROFS:
      return CZR_String(Text::kDiskIsProtected);
    default:
      return CZR_String(std::generic_category().message(result.error) + ".");
  }
}

void ZR_TellNotWritten(const CZR_Path& file, const WriteResult& result) {
  CZR_MessageBox{.flags = ZR_MB_OK | ZR_MB_ICONERROR,
                 .title = CZR_String(Text::kProduct),
                 .text = ZR_FormatText(CZR_String(Text::kCannotWrite), file.GetPath()) + "\n" + ZR_SayWhyNot(result)}
      .Show();
}
